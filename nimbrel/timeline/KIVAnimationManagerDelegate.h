#pragma once

#include <string>

namespace nimbrel {

/// Hears how the sequences of a timeline player end. Any report may play, stop or remove the scene it comes from.
class KIVAnimationManagerDelegate {
public:
    virtual ~KIVAnimationManagerDelegate() = default;

    virtual void completedAnimationSequenceNamed(const std::string& name, int sequenceId, int tag) = 0;
    /// Comes just before `completedAnimationSequenceNamed` when a chained sequence is about to follow.
    virtual void completedAnimationAndPlayNextSequenceNamed(const std::string& /*name*/, int /*sequenceId*/,
                                                            int /*tag*/) {}
    virtual void stopAnimationSequenceNamed(const std::string& /*name*/, int /*sequenceId*/, int /*tag*/) {}
    /// Tells a one-shot listener that the player died before it had anything to report.
    virtual void animManagerReleased() {}
};

} // namespace nimbrel
