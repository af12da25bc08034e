/*
 * Replaces three Java methods with handlers that log the call and show a notice over the running
 * scene.
 */
#include "desktop/Notices.h"

#include "Classes/Tool/QCoreLayer.h"
#include "engine/base/Log.h"
#include "engine/scene/Director.h"
#include "engine/scene/Scene.h"
#include "java/standin/JavaClasses.h"

using namespace engine;

namespace desktop {
namespace {

constexpr int kOverDialogsZ = 20000;
constexpr int kNoticeTag = 0x6e6f74;

void showNotice(const std::string& topic) {
    Scene* scene = Director::getInstance()->getRunningScene();
    // Without a running scene, or when the layer cannot be had, the call ends in the log alone.
    QCoreLayer* notice = scene ? QCoreLayer::Layer("DesktopNotice") : nullptr;
    if (!notice)
        return;
    // The tag finds a notice that is still showing, so a second press replaces it instead of
    // stacking another.
    scene->removeChildByTag(kNoticeTag);
    scene->addChild(notice, kOverDialogsZ, kNoticeTag);
    notice->playAnimN(topic, [](Node* shown) { shown->removeFromParent(); });
}

} // namespace

void answerWithNotices() {
    for (const auto& [method, topic] :
         {std::pair{"ShowOtherShare", "Share"}, {"ShowEvaluateGame", "Rate"}, {"ShowAdDeclare", "Ads"}}) {
        // The captured pointers lead to string literals, so they stay valid after the loop.
        java::MethodTable::getInstance()->replace(method, java::standin::does([method, topic](const java::Arguments&) {
                                                      log::info("A phone would answer %s", method);
                                                      showNotice(topic);
                                                  }));
    }
}

} // namespace desktop
