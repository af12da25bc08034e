#pragma once

#include "Classes/Tool/QCoreLayer.h"

/// The cloud save's sign-in prompt, which tells who has signed in that the progress is safe. It removes itself once it
/// is answered.
class SaveProgressUI : public engine::Node {
public:
    static SaveProgressUI* create() { return engine::create<SaveProgressUI>(); }

    /// The callback, which may be empty, runs once for either button. Nobody has signed in by then: it hears false.
    void show(const std::function<void(bool signedIn)>& callback);
    /// Without the callback.
    void close();

    void onCloseClick(engine::Ref* sender, engine::ControlEvent event);
    void onSignClick(engine::Ref* sender, engine::ControlEvent event);

private:
    void answer();

    engine::WeakPtr<QCoreLayer> _loginPanel; ///< Null from the moment that it begins to leave.
    std::function<void(bool)> _resultCallback;
};
