/*
 * Works out a node's displayed opacity and colour by multiplying its own values with those shown
 * by its parent. A setter stores the own value and recomputes the displayed one, and the update
 * goes on down the draw order while the cascade flag of the node it has reached is on. When a
 * parent is gained or its cascade flag flips, inheritLook brings the child up to date.
 */
#include "engine/render/ProgramState.h"
#include "engine/scene/Node.h"
#include "engine/scene/NodeExtras.h"

namespace engine {
namespace {

// 255 stands for one, so modulate(200, 255) stays 200, while modulate(128, 128) gives 16384 / 255
// = 64, rounded down. The product is an int and cannot overflow.
uint8_t modulate(uint8_t own, uint8_t inherited) {
    return static_cast<uint8_t>(own * inherited / 255);
}

} // namespace

void Node::setVisible(bool visible) {
    // The parent may have moved while this node was not visited.
    _transformDirty |= visible != _visible;
    _visible = visible;
}

bool Node::hasHiddenAncestor() const {
    return _parent && !_parent->isShown();
}

void Node::setOpacity(uint8_t opacity) {
    _opacity = opacity;
    updateDisplayedOpacity(inheritedOpacity());
}

void Node::updateDisplayedOpacity(uint8_t parentOpacity) {
    _displayedOpacity = modulate(_opacity, parentOpacity);
    updateColor();
    // A removed child leaves a null entry in the draw order until the next sort, hence the test in
    // the loop.
    if (_cascadeOpacity)
        for (size_t i = 0; i < _drawOrder.size(); ++i)
            if (Node* child = _drawOrder[i])
                child->updateDisplayedOpacity(_displayedOpacity);
}

void Node::setCascadeOpacityEnabled(bool enabled) {
    // The exchange yields the old flag, so setting the same value again costs no walk over the
    // children.
    if (std::exchange(_cascadeOpacity, enabled) != enabled)
        forEachChild([](Node* child) { child->inheritLook(); });
}

void Node::setColor(const Color3B& color) {
    _color = color;
    updateDisplayedColor(inheritedColor());
}

void Node::updateDisplayedColor(const Color3B& parentColor) {
    _displayedColor = {modulate(_color.r, parentColor.r), modulate(_color.g, parentColor.g),
                       modulate(_color.b, parentColor.b)};
    updateColor();
    if (_cascadeColor)
        for (size_t i = 0; i < _drawOrder.size(); ++i)
            if (Node* child = _drawOrder[i])
                child->updateDisplayedColor(_displayedColor);
}

void Node::setCascadeColorEnabled(bool enabled) {
    if (std::exchange(_cascadeColor, enabled) != enabled)
        forEachChild([](Node* child) { child->inheritLook(); });
}

void Node::inheritLook() {
    // The second test matters after a cascade was switched off: the inherited value is 255 again,
    // but the displayed one still carries the old factor.
    if (const uint8_t opacity = inheritedOpacity(); opacity != 255 || _displayedOpacity != _opacity)
        updateDisplayedOpacity(opacity);
    if (const Color3B color = inheritedColor(); color != Color3B::white() || _displayedColor != _color)
        updateDisplayedColor(color);
}

uint8_t Node::inheritedOpacity() const {
    return _parent && _parent->_cascadeOpacity ? _parent->_displayedOpacity : 255;
}

Color3B Node::inheritedColor() const {
    return _parent && _parent->_cascadeColor ? _parent->_displayedColor : Color3B::white();
}

void Node::setProgramState(ProgramState* state) {
    _programState = state;
}

} // namespace engine
