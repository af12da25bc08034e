/*
 * Shows a message and reports the choice through the NotificationCenter. Layer() reads the box,
 * stores the notification name, sets the text and starts the "open" timeline. Closing plays a
 * timeline before the box goes, while OK removes it at once. Without a name, neither button posts
 * anything and OK costs no life.
 */
#include "Classes/Game/PromptBox/MAlertBox.h"

#include "Classes/Game/Model/MPlayerData.h"
#include "Classes/Game/PromptBox/PromptBoxController.h"
#include "Classes/Game/ScreenKit.h"
#include "Classes/Scene/MNorUIScene.h"
#include "engine/base/NotificationCenter.h"
#include "engine/text/Label.h"

using namespace engine;

namespace {

void postAnswer(const std::string& notification, const std::string& returnType) {
    NotificationCenter::getInstance()->post(notification, {.value = ValueMap{{"returnType", returnType}}});
}

} // namespace

MAlertBox::MAlertBox() {
    bindMember("lbText", _text);
    // Bound to this class's own member, since the one in Dialog is private and onLoaded() needs
    // the node to centre it.
    bindMember("m_pLyWrapper", _wrapper);
    bindControl("onCloseClick", &MAlertBox::playCloseAnim);
    bindControl("onOKClick", &MAlertBox::onOKClick);
}

void MAlertBox::Show(MAlertType type, const char* text) {
    if (!screen::frontScene() || (screen::gameScene() && type > kRetry))
        return;
    if (MAlertBox* box = Layer(type, text, nullptr))
        screen::frontScene()->addChild(box, PromptBoxController::kBoxZ);
}

MAlertBox* MAlertBox::Layer(MAlertType type, const char* text, const char* notification) {
    auto* box = SceneFile("MAlertBox").read<MAlertBox>();
    if (box) {
        box->addNotify(notification);
        box->setContent(type, text);
    }
    return box;
}

void MAlertBox::onLoaded() {
    setKeyboardEnabled(false);
    MNorUIScene::adjustCenterNodePosition(_wrapper, 0.5f, 0.5f);
}

void MAlertBox::setContent(MAlertType type, const char* text) {
    _type = type;
    if (text)
        screen::setText(_text, text);
    screen::play(this, "open");
}

void MAlertBox::addNotify(const char* notification) {
    // Appending a null pointer to a std::string is undefined, so a missing name has to be skipped.
    if (notification)
        _notification += notification;
}

void MAlertBox::playCloseAnim() {
    closeWith("close", [this] { screen::remove(this); });
    // Taking the name out empties it, so the answer is given once: an OK tapped while "close"
    // plays finds no name and costs no life.
    if (const std::string notification = std::exchange(_notification, {}); !notification.empty())
        postAnswer(notification, "m_notify_close");
}

void MAlertBox::onOKClick() {
    screen::remove(this);
    if (const std::string notification = std::exchange(_notification, {}); !notification.empty()) {
        // The roles are swapped here. For a name "X", closing posts "X" with the value
        // "m_notify_close", while OK posts "m_notify_retryGame" with the value "X".
        postAnswer("m_notify_retryGame", notification);
        MPlayerData::getInstance()->subLife(1);
    }
}
