#pragma once

#include "Classes/Tool/QCoreLayer.h"

/// A scene-file layer that is a button as a whole. It takes one click and stays closed until `ResetButton`.
class QCoreBtn : public QCoreLayer {
public:
    QCoreBtn();

    void setButtonCallback(nimbrel::ControlHandler callback) { _buttonCallback = std::move(callback); }
    /// How long an accepted click waits before it reaches the callback.
    void setClickDelay(float seconds) { _clickDelay = seconds; }

    virtual void ResetButton() { _clickable = true; }
    virtual void clScheduOnce(float delay);
    virtual void OnClickSBXButton(engine::Ref* sender, engine::ControlEvent event);

    void onNodeLoaded(engine::Node*, nimbrel::NodeLoader*) override { _clickable = true; }

    // For callers outside this repository.
    virtual void resetParticle(const std::string& name);
    virtual void ingroPlayEffect() {}
    virtual void clickBtnSechel(float) {}
    static QCoreBtn* Layer(const std::string& name);

private:
    void deliverClick();

    nimbrel::ControlHandler _buttonCallback;
    float _clickDelay = 0;
    bool _clickable = false;
    engine::WeakPtr<engine::Ref> _sender;
    engine::ControlEvent _event{};
};

using QCoreBtnLoader = LoaderOf<QCoreBtn>;
