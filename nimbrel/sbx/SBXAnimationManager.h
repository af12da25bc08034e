#pragma once

#include "nimbrel/timeline/KIVAnimationManager.h"

namespace nimbrel {

/// The timeline player of the older layer files. Its sound keyframes go straight to the audio engine.
class SBXAnimationManager : public KIVAnimationManager {
public:
    const std::string& getSBXFileName() const { return getKIVFileName(); }
    void setSBXFileName(const std::string& name) { setKIVFileName(name); }

protected:
    engine::Action* actionForSound(const std::string& file) const override;
};

} // namespace nimbrel
