#include "sprites/SpriteBatchNode.h"

#include "base/autoreleased.h"
#include "base/log.h"
#include "renderer/programs/GLProgramState.h"
#include "renderer/textures/TextureCache.h"
#include "sprites/Sprite.h"

namespace engine {

SpriteBatchNode* SpriteBatchNode::create(const std::string& file, ssize_t capacity) {
    return createWithTexture(TextureCache::getInstance()->addImage(file), capacity);
}

SpriteBatchNode* SpriteBatchNode::createWithTexture(Texture2D* texture, ssize_t) {
    return autoreleased(new SpriteBatchNode, &SpriteBatchNode::initWithTexture, texture);
}

bool SpriteBatchNode::initWithTexture(Texture2D* texture) {
    if (!texture) return false;
    setTexture(texture);
    return true;
}

SpriteBatchNode::~SpriteBatchNode() {
    // Scripts may hold the sprites longer, or have given them to another parent already.
    for (Node* child : _children) {
        if (child->getParent() == this) static_cast<Sprite*>(child)->setBatchNode(nullptr);
    }
}

std::string SpriteBatchNode::getDescription() const {
    return "<SpriteBatchNode | tag = " + std::to_string(_tag) + ">";
}

void SpriteBatchNode::setTexture(Texture2D* texture) {
    if (!texture) return;
    _texture = texture;
    _waitsForTexture = !isReady(texture);
    _blend = BlendFunc::ofPicture(texture->hasPremultipliedAlpha());
    setGLProgramState(GLProgramState::getOrCreateForPictures(texture->isFromETC()));
    for (Node* child : _children) static_cast<Sprite*>(child)->setBatchNode(this);
}

void SpriteBatchNode::visit(Renderer* renderer, const Mat4& parentTransform, uint32_t parentFlags) {
    if (_waitsForTexture && isReady(_texture)) {
        setTexture(_texture);
        _transformUpdated = true;  // Sprites that drew nothing didn't look whether they are in view.
    }
    Node::visit(renderer, parentTransform, parentFlags);
}

void SpriteBatchNode::addChildHelper(Node* child, int localZOrder, int tag, const std::string& name, bool setTag) {
    if (!dynamic_cast<Sprite*>(child)) {
        log("Warning: a sprite batch node takes only sprites as children");
        return;
    }
    Node::addChildHelper(child, localZOrder, tag, name, setTag);
}

}  // namespace engine
