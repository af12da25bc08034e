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
    void closeWarnLayer() { close(_warning); }
    void closeWarnLayerFinish() { _warning.remove(); }
    bool isWarnLayer() const { return _warning.isOpen(); }

    void OpenExitWarnBlock();
    /// What an exit button does: an interstitial, and then the same question.
    void askToExitAfterAd();
    void closeExitWarnBlock() { close(_exitQuestion); }
    void closeExitWarnBlockFinish() { _exitQuestion.remove(); }
    bool isExitWarnBlock() const { return _exitQuestion.isOpen(); }

    /// The offer of more shots. The level waits for its answer, so an offer that cannot be built counts as declined.
    void openAdd5BubbleLayer();
    void closeAdd5BubbleLayer() { close(_shotOffer); }
    void closeAdd5BubbleLayerFinish() { _shotOffer.remove(); }
    bool isAdd5BubbleLayer() const { return _shotOffer.isOpen(); }

    void openHeartAdsTest2();
    void closeHeartAdsTest2() { close(_heartAd); }
    void closeHeartAdsTest2Finish() { _heartAd.remove(); }
    bool isHeartAdsTest2() const { return _heartAd.isOpen(); }

    /// The native ad at launch, with the content that the Java side handed over.
    void openAdsLayer(const std::string& content);
    void closeAdsLayer() { close(_launchAd); }
    void closeAdsLayerFinish() { _launchAd.remove(); }
    bool isAdsLayer() const { return _launchAd.isOpen(); }
    void resetAdsLayer() { _launchAd.forget(); }

    /// The native ad on return from the background.
    void openLoadingAdsLayer();
    void closeLoadingAdsLayer() { close(_returnAd); }
    void closeLoadingAdsLayerFinish() { _returnAd.remove(); }
    bool isLoadingAdsLayer() const { return _returnAd.isOpen(); }

    void openGameExitAdsLayer();
    void closeGameExitAdsLayer() { close(_exitAd); }
    void closeGameExitAdsLayerFinish() { _exitAd.remove(); }
    bool isGameExitAdsLayer() const { return _exitAd.isOpen(); }

    void openFbGameOverAds(const std::string& placement);
    void closeFbGameOverAds() { close(_gameOverAd); }
    void closeFbGameOverAdsFinish() { _gameOverAd.remove(); }
    bool isFbGameOverAds() const { return _gameOverAd.isOpen(); }

    // The pace of the launch ad. Plays count only in the later levels.
    bool isAdsLayerShow() const;
    bool getIsAdsLayerShow() const { return _launchAdWanted; }
    void setIsIsAdsLayerShow(bool wanted) { _launchAdWanted = wanted; }
    void setIsFirstShow(bool shown) { _launchAdShown = shown; }
    int getPlayTimes() const { return _plays; }
    void setPlayTimes(int plays);
    void addPlayTimes() { setPlayTimes(_plays + 1); }
    void subPlayTimes() { setPlayTimes(std::max(_plays - 1, 0)); }

    // The game-over ads, of which a run has three.
    /// Answers whether one will open after the delay.
    bool playFbAd(float delay);
    void playFbAdDelay();
    int getFbGameOverCount() const { return _gameOverAdsUsed; }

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
