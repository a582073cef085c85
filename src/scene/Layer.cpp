#include "scene/Layer.h"

#include "scene/Director.h"

namespace engine {

Layer::Layer() {
    _ignoreAnchorPointForPosition = true;
    Node::setAnchorPoint({0.5f, 0.5f});
}

Layer* Layer::create() {
    auto* layer = new Layer;
    layer->autorelease();
    return layer->init() ? layer : nullptr;
}

bool Layer::init() {
    setContentSize(_director->getWinSize());
    return true;
}

std::string Layer::getDescription() const {
    return "<Layer | Tag = " + std::to_string(_tag) + ">";
}

}  // namespace engine
