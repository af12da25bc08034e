/*
 * Shows the sign-in prompt and gives its callback at most one run. show loads the panel and wires
 * the buttons; a press, the keys and a failed load all end in answer, which closes the prompt and
 * then calls back. The panel pointer doubles as the sign that the prompt is open, so presses
 * during the exit animation do nothing.
 */
#include "Classes/CloudSave/SaveProgressUI.h"

#include "Classes/CloudSave/SaveProgressModule.h"
#include "Classes/Game/ScreenKit.h"
#include "engine/ui/ControlButton.h"

using namespace engine;

void SaveProgressUI::show(const std::function<void(bool)>& callback) {
    _resultCallback = callback;
    _loginPanel = QCoreLayer::Layer("保存进度_登录");
    if (!_loginPanel)
        return answer();
    addChild(_loginPanel);
    const bool signedIn = SaveProgressModule::getInstance()->isLoginGoogle();
    screen::setVisible({_loginPanel->getSbxVarByName("whySignIn"), _loginPanel->getSbxVarByName("btnsign")}, !signedIn);
    screen::setVisible(_loginPanel->getSbxVarByName("progressSafe"), signedIn);
    screen::play(_loginPanel, "进入");

    const auto bind = [this](const char* name, auto handler) {
        // A button that the panel lacks is simply not wired.
        if (auto* button = _loginPanel->getSbxVarByName<ControlButton>(name))
            button->addTarget(this, std::bind_front(handler, this));
    };
    bind("btnClose", &SaveProgressUI::onCloseClick);
    bind("btnsign", &SaveProgressUI::onSignClick);
    screen::closeByKeys(this, [this] { onCloseClick(nullptr, ControlEvent::TouchUpInside); });
}

void SaveProgressUI::onCloseClick(Ref* sender, ControlEvent) {
    screen::setEnabled(sender, false);
    if (_loginPanel)
        answer();
}

void SaveProgressUI::onSignClick(Ref*, ControlEvent) {
    if (!_loginPanel)
        return;
    SaveProgressModule::getInstance()->loginGoogle();
    answer();
}

void SaveProgressUI::answer() {
    // Taken out first, because close clears the member.
    const auto callback = std::exchange(_resultCallback, nullptr);
    close();
    if (callback)
        callback(false);
}

void SaveProgressUI::close() {
    _resultCallback = nullptr;
    // The exchange empties the pointer before the exit animation starts, and the prompt removes
    // itself only after that.
    screen::playAndRemove(std::exchange(_loginPanel, nullptr), "退出",
                          whileAlive(this, [this] { screen::remove(this); }));
}
