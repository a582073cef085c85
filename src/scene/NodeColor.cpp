#include "scene/Node.h"

namespace engine {

// Colour and opacity: the displayed values are the own ones times the parent's, where the parent cascades.

static uint8_t scaled(uint8_t value, uint8_t by) {
    return static_cast<uint8_t>(value * by / 255.0);
}

void Node::setOpacity(uint8_t opacity) {
    _realOpacity = _displayedOpacity = opacity;
    updateCascadeOpacity();
}

void Node::updateDisplayedOpacity(uint8_t parentOpacity) {
    _displayedOpacity = scaled(_realOpacity, parentOpacity);
    updateColor();
    if (!_cascadeOpacityEnabled) return;
    for (Node* child : _children) child->updateDisplayedOpacity(_displayedOpacity);
}

void Node::setCascadeOpacityEnabled(bool enabled) {
    if (_cascadeOpacityEnabled == enabled) return;
    _cascadeOpacityEnabled = enabled;
    if (enabled) {
        updateCascadeOpacity();
    } else {
        disableCascadeOpacity();
    }
}

void Node::updateCascadeOpacity() {
    const bool cascades = _parent && _parent->isCascadeOpacityEnabled();
    updateDisplayedOpacity(cascades ? _parent->getDisplayedOpacity() : 255);
}

void Node::disableCascadeOpacity() {
    _displayedOpacity = _realOpacity;
    for (Node* child : _children) child->updateDisplayedOpacity(255);
}

void Node::setColor(const Color3B& color) {
    _realColor = _displayedColor = color;
    updateCascadeColor();
}

void Node::updateDisplayedColor(const Color3B& parentColor) {
    _displayedColor = {scaled(_realColor.r, parentColor.r), scaled(_realColor.g, parentColor.g),
                       scaled(_realColor.b, parentColor.b)};
    updateColor();
    if (!_cascadeColorEnabled) return;
    for (Node* child : _children) child->updateDisplayedColor(_displayedColor);
}

void Node::setCascadeColorEnabled(bool enabled) {
    if (_cascadeColorEnabled == enabled) return;
    _cascadeColorEnabled = enabled;
    if (enabled) {
        updateCascadeColor();
    } else {
        disableCascadeColor();
    }
}

void Node::updateCascadeColor() {
    const bool cascades = _parent && _parent->isCascadeColorEnabled();
    updateDisplayedColor(cascades ? _parent->getDisplayedColor() : Color3B{255, 255, 255});
}

void Node::disableCascadeColor() {
    for (Node* child : _children) child->updateDisplayedColor({255, 255, 255});
}

}  // namespace engine
