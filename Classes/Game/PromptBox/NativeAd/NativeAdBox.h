#pragma once

#include "Classes/Game/PromptBox/Dialog.h"
#include "Classes/Game/PromptBox/NativeAd/AdChoices.h"
#include "Classes/Game/PromptBox/NativeAd/NativeAdEvent.h"

#include <optional>

/// A dialog that shows the native ad of a placement, which the Java side has loaded, and reports what becomes of it.
class NativeAdBox : public Dialog {
public:
    ~NativeAdBox() override;

    /// The scale of a picture of the ad in its holder: as large as fits.
    virtual float scaleForNode(const engine::Node* image, const engine::Node* holder) const;

protected:
    /// The index goes with the report of the box's end.
    explicit NativeAdBox(int endIndex = 0);

    template <class Box>
    static Box* read(const std::string& file, const std::string& placement) {
        Box* box = SceneFile(file).with<AdChoices>("AdChoices").read<Box>();
        if (box)
            box->setPlacement(placement);
        return box;
    }

    void report(NativeAdEvent event) const { reportNativeAd(event, *_placement); }
    /// Reports the box and fills it with the placement's ad.
    void showAd();
    /// Fills the box from a JSON text. What the text lacks keeps the scene file's placeholder.
    void showContent(const std::string& content);

    void onLoaded() override;
    virtual void onAdClicked() { report(NativeAdEvent::Click); }
    engine::Node* closeButton() const { return _closeButton; }

private:
    struct Picture {
        engine::WeakPtr<engine::Node> holder;
        engine::WeakPtr<engine::Node> placeholder;
    };

    void setPlacement(const std::string& placement);
    void showPicture(const Picture& picture, const std::string& file) const;
    void makeClickable(engine::Node* node);

    Picture _icon;
    Picture _cover;
    engine::WeakPtr<engine::Node> _touchArea;
    engine::WeakPtr<engine::Node> _closeButton;
    engine::WeakPtr<engine::Label> _title;
    engine::WeakPtr<engine::Label> _body;
    engine::WeakPtr<engine::Label> _action;
    engine::WeakPtr<AdChoices> _badge;
    std::optional<std::string> _placement;
    int _endIndex;
};
