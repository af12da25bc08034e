#pragma once

#include "nimbrel/timeline/KIVAnimationManager.h"

namespace nimbrel {

/// The timeline player of the older layer files. Its sound keyframes go straight to the audio engine, and it only
/// points to its delegate, which is usually the view that holds it.
class SBXAnimationManager : public KIVAnimationManager {
public:
    // For callers outside this repository.
    const std::string& getSBXFileName() const { return getKIVFileName(); }
    void setSBXFileName(const std::string& name) { setKIVFileName(name); }

protected:
    bool retainsDelegate() const override { return false; }
    engine::Action* actionForSound(const std::string& file) const override;
};

} // namespace nimbrel
