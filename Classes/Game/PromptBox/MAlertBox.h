#pragma once

#include "Classes/Game/PromptBox/Dialog.h"

namespace engine {
class Label;
}

/// A message with a close and an OK button, which places itself. With a notification name it reports the answer, and
/// its OK costs a life.
class MAlertBox : public Dialog {
public:
    /// Only the first two are shown during a level.
    enum MAlertType { kMessage = 0, kRetry = 1, kMapMessage = 2 };

    MAlertBox();

    static void Show(MAlertType type, const char* text);
    /// Text and notification name may be null.
    static MAlertBox* Layer(MAlertType type, const char* text, const char* notification);
    void setContent(MAlertType type, const char* text);
    void addNotify(const char* notification);
    MAlertType getType() const { return _type; }

    void playCloseAnim() override;
    void onOKClick();

private:
    void onLoaded() override;

    engine::WeakPtr<engine::Label> _text;
    engine::WeakPtr<engine::Node> _wrapper;
    std::string _notification;
    MAlertType _type = kMessage;
};

using MAlertBoxLoader = LoaderOf<MAlertBox>;
