/*
 * Builds a label from two layers and passes each change on to them. Setters for shared properties
 * go through changeBoth, which updates the back, then the front, and then refits the node. Font
 * setters touch one layer but refit as well, since another font can change the size of the text.
 * The layers are made in init, and the other methods use them unchecked, so init has to come
 * first.
 */
#include "nimbrel/nodes/KivLabel.h"

using namespace engine;

namespace {

constexpr int kBackZ = 1;
constexpr int kFrontZ = 2;

} // namespace

bool KivLabel::init() {
    _back = addLayer(kBackZ);
    _front = addLayer(kFrontZ);
    return true;
}

Label* KivLabel::addLayer(int z) {
    auto* layer = engine::create<Label>();
    layer->setIgnoreAnchorPointForPosition(true);
    addChild(layer, z);
    return layer;
}

template <class Method, class... Args>
void KivLabel::changeBoth(Method method, const Args&... args) {
    // The arguments come as const references and are not moved, so the front layer gets the same
    // values as the back.
    std::invoke(method, *_back, args...);
    std::invoke(method, *_front, args...);
    fitToLayers();
}

void KivLabel::fitToLayers() {
    // Width and height are chosen separately: a back layer of 120 x 30 and a front layer of 100 x
    // 34 give a node of 120 x 34.
    const Size back = _back->getContentSize();
    const Size front = _front->getContentSize();
    setContentSize({std::max(back.width, front.width), std::max(back.height, front.height)});
}

void KivLabel::setString(const std::string& text) {
    changeBoth(&Label::setString, text);
}

void KivLabel::setLocalizationString(const std::string& key) {
    changeBoth(&Label::setLocalizationString, key);
}

void KivLabel::updatePlaceHolderContent(const std::string& v1, const std::string& v2, const std::string& v3,
                                        const std::string& v4) {
    _back->updatePlaceHolderContent(v1, v2, v3, v4);
    _front->updatePlaceHolderContent(v1, v2, v3, v4);
}

void KivLabel::setLocalizationModelV2(const LocalizationModelV2& model) {
    changeBoth(&Label::setLocalizationModelV2, model);
}

void KivLabel::setDimensions(float width, float height) {
    changeBoth(&Label::setDimensions, width, height);
}

void KivLabel::setHorizontalAlignment(TextHAlignment alignment) {
    changeBoth(&Label::setHorizontalAlignment, alignment);
}

void KivLabel::setVerticalAlignment(TextVAlignment alignment) {
    changeBoth(&Label::setVerticalAlignment, alignment);
}

void KivLabel::enableWrap(bool wrap) {
    changeBoth(&Label::enableWrap, wrap);
}

void KivLabel::setLineSpacing(float points) {
    changeBoth(&Label::setLineSpacing, points);
}

void KivLabel::setBlendFunc(const BlendFunc& blendFunc) {
    changeBoth(&Label::setBlendFunc, blendFunc);
}

void KivLabel::setFrontBMFontFilePath(const std::string& file) {
    // Goes around changeBoth because the other layer keeps its own font.
    _front->setDefaultFont(file);
    fitToLayers();
}

void KivLabel::setBackBMFontFilePath(const std::string& file) {
    _back->setDefaultFont(file);
    fitToLayers();
}

void KivLabel::setFrontLocalizationFonts(const LocalizationFonts& fonts) {
    _front->setLocalizationFonts(fonts);
    fitToLayers();
}

void KivLabel::setBackLocalizationFonts(const LocalizationFonts& fonts) {
    _back->setLocalizationFonts(fonts);
    fitToLayers();
}
