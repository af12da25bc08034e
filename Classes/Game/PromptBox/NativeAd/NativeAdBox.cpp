/*
 * Fills a dialog with an ad's pictures and texts and reports its building, clicks and end under
 * its placement. The placement is set by read() right after the scene file is built, and report()
 * and showAd() need it. A box then calls showAd(), or showContent() with JSON of its own. Touches
 * on the icon, the cover and the touch area all end in the virtual onAdClicked().
 */
#include "Classes/Game/PromptBox/NativeAd/NativeAdBox.h"

#include "Classes/Game/ScreenKit.h"
#include "Classes/Tool/CoreFunc.h"
#include "engine/base/Json.h"
#include "engine/draw/Sprite.h"
#include "engine/files/FileUtils.h"
#include "engine/input/EventListener.h"
#include "engine/text/Label.h"

using namespace engine;

NativeAdBox::NativeAdBox(int endIndex) : _endIndex(endIndex) {
    bindMember("mIconNode", _icon.holder);
    bindMember("controlSp2", _icon.placeholder);
    bindMember("mTopNode", _cover.holder);
    bindMember("controlSp1", _cover.placeholder);
    bindMember("nodeTouch", _touchArea);
    bindMember("closeBtn", _closeButton);
    bindMember("titleTxt", _title);
    bindMember("descTxt", _body);
    bindMember("lbDec", _action);
    bindMember("sbxAdChoices", _badge);
    bindControl("onCloseClick", &NativeAdBox::playCloseAnim);
    bindControl("onDownLoadClick", &NativeAdBox::onAdClicked);
}

NativeAdBox::~NativeAdBox() {
    // Empty until setPlacement() has run, so a box dropped before that reports no end.
    if (_placement)
        reportNativeAd(NativeAdEvent::Destroyed, *_placement, _endIndex);
}

void NativeAdBox::onLoaded() {
    setKeyboardEnabled(false);
    for (const char* group : {"controlNode1", "controlNode2"})
        CoreFunc::SmartScaleHeightNoContentSize(getSbxVarByName(group));
    for (Node* node : {_icon.holder, _cover.holder, _touchArea})
        makeClickable(node);
}

void NativeAdBox::setPlacement(const std::string& placement) {
    _placement = placement;
    if (_badge)
        _badge->initWithAdPos(placement);
}

void NativeAdBox::showAd() {
    report(NativeAdEvent::Built);
    // Built is reported even for an empty placement, but no content is fetched for one.
    if (!_placement->empty())
        showContent(getFacebookGameAdContent(*_placement));
}

void NativeAdBox::showContent(const std::string& content) {
    const Json ad = Json::parse(content);
    showPicture(_icon, ad["iconFile"].asString());
    showPicture(_cover, ad["coverFile"].asString());
    for (const auto& [label, field] : {std::pair{_title, "title"}, {_body, "body"}, {_action, "action"}}) {
        if (const std::string& text = ad[field].asString(); !text.empty())
            screen::setText(label, text);
    }
}

void NativeAdBox::showPicture(const Picture& picture, const std::string& file) const {
    // For a missing file the engine would hand out its stand-in picture.
    if (!picture.holder || file.empty() || !FileUtils::getInstance()->fileExists(file))
        return;
    auto* image = engine::create<Sprite>(file);
    if (!image)
        return;
    // The call is virtual, so a derived box can choose another fit.
    image->setScale(scaleForNode(image, picture.holder));
    image->setPosition(picture.holder->getContentSize().center());
    picture.holder->addChild(image);
    // Hidden only once the picture is in place; each early return above leaves the placeholder
    // visible.
    screen::setVisible(picture.placeholder, false);
}

float NativeAdBox::scaleForNode(const Node* image, const Node* holder) const {
    const Size size = image->getContentSize();
    const Size room = holder->getContentSize();
    // The smaller ratio keeps both sides inside: 200 by 100 in 100 by 80 gives min(0.5, 0.8) =
    // 0.5.
    return std::min(room.width / size.width, room.height / size.height);
}

void NativeAdBox::makeClickable(Node* node) {
    if (!node)
        return;
    TouchListener* listener = TouchListener::createBlocker();
    listener->onBegan = [this, node](Touch* touch) {
        // A listener can be called for a hidden node too, hence the check for visibility.
        const bool hit = node->isShown() && CoreFunc::IsTouch(touch, node);
        if (hit)
            onAdClicked();
        // The click counts when the touch begins, and a miss leaves the touch unclaimed.
        return hit;
    };
    node->addListener(listener);
}
