#pragma once

namespace kiv {

/// Asked for when a tree begins or its wait ends, since it then runs at once. This bounds how many trees do so in one
/// frame, whatever sets them off; the others wait for their host's next update.
class ExtraTurn {
public:
    static constexpr int kMostInFrame = 500;
    /// Of turns inside turns, which use up the stack.
    static constexpr int kDeepest = 64;

    ExtraTurn();
    ~ExtraTurn();
    ExtraTurn(const ExtraTurn&) = delete;

    bool isGranted() const { return _granted; }

private:
    bool _granted;
};

} // namespace kiv
