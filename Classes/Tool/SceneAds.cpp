#include "Classes/Tool/SceneAds.h"

#include "engine/base/MainThread.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdUtils.h"

#include <utility>

using kivprotocol::AdCallback;

void SceneAds::show(const std::string& placement, const AdCallback& onClosed) {
    ad::AdUtils::shared()->getInterstitialUtils()->show(placement, onClosed);
}

bool SceneAds::hasVideo(const std::string& placement) {
    return ad::AdUtils::shared()->getVideoUtils()->canShowVideo(placement);
}

void SceneAds::showVideo(const std::string& placement, const AdCallback& onRewarded, const AdCallback& onNotRewarded) {
    // A video that has rewarded closes too; whichever comes first is the answer.
    const auto answer = [isAnswered = std::make_shared<bool>()](const AdCallback& callback) {
        return [=] {
            if (!std::exchange(*isAnswered, true) && callback)
                callback();
        };
    };
    ad::AdUtilsVideo* videos = ad::AdUtils::shared()->getVideoUtils();
    if (videos->isShowing())
        answer(onNotRewarded)();
    else
        // A network may report the close first, and the reward in the same breath.
        videos->showVideo(placement, answer(onRewarded),
                          [close = answer(onNotRewarded)] { engine::postToMainThread(close); });
}
