#pragma once

#include "Classes/Game/PromptBox/Dialog.h"

class QCoreBtnScale;

/// The offer of more shots for a rewarded video, when the shots have run out. It ends in exactly one way: with the
/// shots, or with the level lost.
class Add5BubbleLayer : public Dialog {
public:
    Add5BubbleLayer();

    static Add5BubbleLayer* Layer();
    /// Declines.
    void playCloseAnim() override;

    /// The end of the countdown declines too, unless a video is showing.
    void completedAnimationSequenceNamed(const std::string& name, int sequenceId, int tag) override;

    // For callers outside this repository.
    /// Has the video button answer; the offer does so by itself.
    void setContent();
    void playCloseAnim(bool) { playCloseAnim(); }

private:
    void onLoaded() override;
    void onVideoClick();
    void onReward();
    void onVideoClosed();

    engine::WeakPtr<QCoreBtnScale> _videoButton;
    bool _videoShowing = false;
    bool _granted = false;
};

using Add5BubbleLayerLoader = LoaderOf<Add5BubbleLayer>;
