/*
 * Draws sample ads and a consent dialog over the current scene and turns taps on them into calls
 * to AdNetwork, which holds the state of what is shown. Each update advances the video clock,
 * compares a short text of that state with the one last drawn, and builds the layer anew when they
 * differ. Tap handlers change only the network, so their effect shows at a later update. _parts
 * holds raw pointers to the layer's children and is renewed with it.
 */
#include "desktop/services/SampleAdScreen.h"

#include "engine/draw/LayerColor.h"
#include "engine/input/EventDispatcher.h"
#include "engine/scene/Director.h"
#include "engine/scene/Scene.h"
#include "engine/text/Label.h"
#include "java/standin/AdNetwork.h"

#include <ranges>

using namespace engine;
using java::AdNetwork;

namespace desktop {
namespace {

constexpr int kAboveTheGame = INT_MAX;
constexpr int kBeforeTheGame = INT_MIN;
constexpr float kVideoSeconds = 5;
constexpr float kBannerHeight = 64;
constexpr float kMargin = 40;
constexpr float kButtonHeight = 88;

// Flat and sober, so that nobody takes these for the game's own.
constexpr Color4B kShade{0, 0, 0, 170};
constexpr Color4B kSlate{38, 44, 58, 255};
constexpr Color4B kCard{62, 72, 94, 255};
constexpr Color4B kAccent{52, 120, 220, 255};
constexpr Color4B kAmber{255, 190, 60, 255};

AdNetwork& network() {
    return *AdNetwork::getInstance();
}

Rect screen() {
    return {{}, Director::getInstance()->getWinSize()};
}

/// `height` is a share of the parent's.
void addText(Node* parent, const std::string& text, float size, float height) {
    const Size room = parent->getContentSize();
    auto* label = create<Label>(text, "fonts/default.font", size);
    label->setDimensions(room.width - kMargin, 0);
    label->setHorizontalAlignment(TextHAlignment::Center);
    label->setPosition({room.width / 2, room.height * height});
    parent->addChild(label);
}

// A consent dialog over a watched ad a1 with banner b1 gives "consent/a1!_b1". The "!" makes the
// end of a video count as a change, so that the close button gets its new label.
std::string whatIsShown() {
    const auto& ad = network().fullScreenAd();
    const auto banner = network().banner();
    return (network().showsConsentDialog() ? "consent" : "") + (ad ? '/' + ad->id + (ad->watched ? "!" : "") : "") +
           (banner ? '_' + banner->id : "");
}

/// On a phone, the game hears no key while something covers it.
void keepFromGame(KeyEvent& event) {
    if (network().showsConsentDialog() || network().fullScreenAd())
        event.stopPropagation();
}

} // namespace

SampleAdScreen::SampleAdScreen() : _touches(TouchListener::create()), _keys(KeyListener::create()) {
    _touches->swallowsTouches = true;
    // A part without onTap claims the touch as well, which is how a backdrop keeps touches from
    // the game; a touch beside all parts is not claimed.
    _touches->onBegan = [this](Touch* touch) { return partAt(touch->getLocation()) != nullptr; };
    _touches->onEnded = [this](Touch* touch) {
        const Part* part = partAt(touch->getLocation());
        // A tap counts only if it ends on the part where it began. Both points are looked up now,
        // so no pointer is kept across a rebuild.
        if (part && part->onTap && part == partAt(touch->getStartLocation()))
            part->onTap();
    };
    _keys->onPressed = keepFromGame;
    _keys->onReleased = [](KeyEvent& event) {
        // Comes before close, which may end the ad that this test looks for; the game would then
        // hear the release.
        keepFromGame(event);
        if (event.code == KeyCode::Back && !network().showsConsentDialog())
            network().close();
    };
    EventDispatcher::getInstance()->addListener(_touches, kBeforeTheGame);
    EventDispatcher::getInstance()->addListener(_keys, kBeforeTheGame);
}

SampleAdScreen::~SampleAdScreen() {
    _touches->remove();
    _keys->remove();
}

void SampleAdScreen::update(float dt) {
    // Comes first, as watchToEnd can change the text compared next, and the new label then appears
    // in the same frame.
    runVideo(dt);
    if (const std::string shown = whatIsShown(); std::exchange(_shown, shown) != shown)
        rebuild();
    // At 2 of 5 seconds the bar has 0.4 of its width; the clock runs on after the end, hence the
    // limit of 1.
    if (_videoBar)
        _videoBar->setScaleX(std::min(_videoSeconds / kVideoSeconds, 1.0f));

    const Director* director = Director::getInstance();
    // The next scene is preferred, so the layer moves over as soon as a change is due. This also
    // attaches a layer just built, which has no parent yet.
    Scene* scene = director->getNextScene() ? director->getNextScene() : director->getRunningScene();
    if (_layer && scene && _layer->getParent() != scene) {
        _layer->removeFromParent();
        scene->addChild(_layer, kAboveTheGame);
    }
}

void SampleAdScreen::runVideo(float dt) {
    const auto& ad = network().fullScreenAd();
    // Any frame without a video sets the clock back, so the next one starts from 0.
    _videoSeconds = ad && ad->kind == AdNetwork::Kind::Video ? _videoSeconds + dt : 0;
    if (_videoSeconds >= kVideoSeconds)
        network().watchToEnd();
}

void SampleAdScreen::rebuild() {
    if (_layer)
        _layer->removeFromParent();
    _layer = makeRef<Node>();
    _parts.clear();
    _videoBar = nullptr;
    // What is added later lies on top and is found first by partAt, so the dialog covers the ad
    // and the ad covers the banner.
    if (const auto banner = network().banner())
        addBanner(banner->id);
    if (const auto& ad = network().fullScreenAd())
        addFullScreenAd(ad->id, ad->kind == AdNetwork::Kind::Video);
    if (network().showsConsentDialog())
        addConsentDialog();
}

void SampleAdScreen::addBanner(const std::string& id) {
    const Rect place({}, {screen().size.width, kBannerHeight});
    Node* strip = addPart("SampleBanner", place, kSlate, [] { network().clickBanner(); });
    addText(strip, "SAMPLE BANNER", 26, 0.68f);
    addText(strip, id, 18, 0.24f);
}

void SampleAdScreen::addFullScreenAd(const std::string& id, bool isVideo) {
    const auto [width, height] = screen().size;
    const float inner = width - 2 * kMargin;
    addPart(isVideo ? "SampleVideo" : "SampleInterstitial", screen(), kSlate, {});
    Node* card =
        addPart("SampleAdCard", {{kMargin, height * 0.3f}, {inner, height * 0.45f}}, kCard, [] { network().click(); });
    addText(card, isVideo ? "SAMPLE VIDEO" : "SAMPLE AD", 60, 0.7f);
    addText(card, "On a phone, an ad network would fill this screen.", 28, 0.42f);
    addText(card, id, 22, 0.15f);
    if (isVideo)
        _videoBar = addPart("SampleVideoBar", {{kMargin, height * 0.3f - 16}, {inner, 16}}, kAmber, {});

    const char* label = !isVideo                            ? "Close"
                        : network().fullScreenAd()->watched ? "Take the reward"
                                                            : "Skip, without reward";
    addButton("btnCloseAd", label, {{kMargin, height * 0.14f}, {inner, kButtonHeight}}, [] { network().close(); });
}

void SampleAdScreen::addConsentDialog() {
    constexpr float kHeight = 520;
    const float inner = screen().size.width - 2 * kMargin;
    const Vec2 corner{kMargin, (screen().size.height - kHeight) / 2};
    addPart("SampleConsent", screen(), kShade, {});
    Node* card = addPart("SampleConsentCard", {corner, {inner, kHeight}}, kSlate, {});
    addText(card, "SAMPLE CONSENT", 44, 0.85f);
    addText(card,
            "On a phone, the ad networks would ask here whether they may use your data. The game only learns "
            "that you have answered.",
            28, 0.53f);
    // Three margins: left, between and right. On a screen 640 wide, inner is 560 and each button
    // 220; No spans 40 to 260 in the card, Yes 300 to 520.
    const Size button{(inner - 3 * kMargin) / 2, kButtonHeight};
    const auto answer = [] { network().answerConsent(); };
    addButton("btnRefuse", "No", {corner + Vec2{kMargin, kMargin}, button}, answer);
    addButton("btnConsent", "Yes", {corner + Vec2{2 * kMargin + button.width, kMargin}, button}, answer);
}

Node* SampleAdScreen::addPart(const std::string& name, Rect place, Color4B color, std::function<void()> onTap) {
    auto* node = create<LayerColor>(color, place.size.width, place.size.height);
    node->setName(name);
    // Anchors the node at its corner, so that place.origin is its position and the video bar grows
    // from one side.
    node->setAnchorPoint({});
    node->setPosition(place.origin);
    _layer->addChild(node);
    _parts.push_back({node, std::move(onTap)});
    return node;
}

void SampleAdScreen::addButton(const std::string& name, const std::string& text, Rect place,
                               std::function<void()> onTap) {
    addText(addPart(name, place, kAccent, std::move(onTap)), text, 32, 0.5f);
}

const SampleAdScreen::Part* SampleAdScreen::partAt(Vec2 point) const {
    // Boxes are in the layer's coordinates but compared with screen points, so parts must be its
    // direct children and the layer must not be moved. The result holds until the next rebuild.
    for (const Part& part : _parts | std::views::reverse)
        if (part.node->getBoundingBox().contains(point))
            return &part;
    return nullptr;
}

} // namespace desktop
