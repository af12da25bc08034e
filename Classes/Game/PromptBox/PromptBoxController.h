#pragma once

#include "Classes/Game/PromptBox/DialogSlot.h"

class Dialog;

/// The owner of the prompt boxes and native-ad boxes: at most one of each kind, above everything else on its scene.
/// `close…` lets a box play its closing timeline, at whose end the box calls `close…Finish`.
class PromptBoxController : public engine::Ref {
public:
    static constexpr int kBoxZ = 10001;

    static PromptBoxController* getController();

    void openWarnLayer(const std::string& text);
    void closeWarnLayerFinish() { _warning.remove(); }

    void OpenExitWarnBlock();
    /// What an exit button does: an interstitial, and then the same question.
    void askToExitAfterAd();
    void closeExitWarnBlockFinish() { _exitQuestion.remove(); }

    /// The offer of more shots. The level waits for its answer, so an offer that cannot be built counts as declined.
    void openAdd5BubbleLayer();
    void closeAdd5BubbleLayerFinish() { _shotOffer.remove(); }

    void openHeartAdsTest2();
    void closeHeartAdsTest2Finish() { _heartAd.remove(); }

    /// The native ad at launch, with the content that the Java side handed over.
    void openAdsLayer(const std::string& content);
    void closeAdsLayerFinish() { _launchAd.remove(); }

    /// The native ad on return from the background.
    void openLoadingAdsLayer();
    void closeLoadingAdsLayerFinish() { _returnAd.remove(); }

    void closeGameExitAdsLayerFinish() { _exitAd.remove(); }

    void openFbGameOverAds(const std::string& placement);
    void closeFbGameOverAdsFinish() { _gameOverAd.remove(); }

    // The pace of the launch ad. Plays count only in the later levels.
    void setIsIsAdsLayerShow(bool wanted) { _launchAdWanted = wanted; }
    void setPlayTimes(int plays);
    void addPlayTimes() { setPlayTimes(_plays + 1); }
    void subPlayTimes() { setPlayTimes(std::max(_plays - 1, 0)); }

    // The game-over ads, of which a run has three.
    void playFbAdDelay();
    int getFbGameOverCount() const { return _gameOverAdsUsed; }

    // For callers outside this repository.
    void onExit() {}
    void closeWarnLayer() { close(_warning); }
    bool isWarnLayer() const { return _warning.isOpen(); }
    void closeExitWarnBlock() { close(_exitQuestion); }
    bool isExitWarnBlock() const { return _exitQuestion.isOpen(); }
    void closeAdd5BubbleLayer() { close(_shotOffer); }
    bool isAdd5BubbleLayer() const { return _shotOffer.isOpen(); }
    void closeHeartAdsTest2() { close(_heartAd); }
    bool isHeartAdsTest2() const { return _heartAd.isOpen(); }
    void closeAdsLayer() { close(_launchAd); }
    bool isAdsLayer() const { return _launchAd.isOpen(); }
    void resetAdsLayer() { _launchAd.forget(); }
    void closeLoadingAdsLayer() { close(_returnAd); }
    bool isLoadingAdsLayer() const { return _returnAd.isOpen(); }
    void openGameExitAdsLayer();
    void closeGameExitAdsLayer() { close(_exitAd); }
    bool isGameExitAdsLayer() const { return _exitAd.isOpen(); }
    void closeFbGameOverAds() { close(_gameOverAd); }
    bool isFbGameOverAds() const { return _gameOverAd.isOpen(); }
    bool isAdsLayerShow() const;
    bool getIsAdsLayerShow() const { return _launchAdWanted; }
    void setIsFirstShow(bool shown) { _launchAdShown = shown; }
    int getPlayTimes() const { return _plays; }
    /// Answers whether one will open after the delay.
    bool playFbAd(float delay);

private:
    using Slot = DialogSlot<Dialog>;

    PromptBoxController() = default;

    static void close(const Slot& slot);

    Slot _warning;
    Slot _exitQuestion;
    Slot _shotOffer;
    Slot _heartAd;
    Slot _launchAd;
    Slot _returnAd;
    Slot _exitAd;
    Slot _gameOverAd;
    int _plays = 0;
    int _gameOverAdsUsed = 0;
    bool _launchAdWanted = true;
    bool _launchAdShown = false;
};
