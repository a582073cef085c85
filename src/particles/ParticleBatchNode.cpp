#include "particles/ParticleBatchNode.h"

#include "base/autoreleased.h"
#include "base/log.h"
#include "particles/ParticleSystemQuad.h"
#include "renderer/textures/TextureCache.h"

namespace engine {

ParticleBatchNode* ParticleBatchNode::create(Texture2D* texture) {
    auto* node = autoreleased(new ParticleBatchNode);
    node->setTexture(texture);
    return node;
}

ParticleBatchNode* ParticleBatchNode::create(const std::string& imageFile) {
    Texture2D* texture = TextureCache::getInstance()->addImage(imageFile);
    return texture ? create(texture) : nullptr;
}

void ParticleBatchNode::setTexture(Texture2D* texture) {
    _texture = texture;
    if (texture && !texture->hasPremultipliedAlpha() && _blend == BlendFunc::ALPHA_PREMULTIPLIED) {
        _blend = BlendFunc::ALPHA_NON_PREMULTIPLIED;
    }
}

void ParticleBatchNode::addChildHelper(Node* child, int localZOrder, int tag, const std::string& name, bool setTag) {
    const auto* effect = dynamic_cast<ParticleSystemQuad*>(child);
    if (!effect) {
        log("Warning: a particle batch node takes only particle effects as children");
        return;
    }
    if (_children.empty()) _blend = effect->getBlendFunc();
    Node::addChildHelper(child, localZOrder, tag, name, setTag);
}

}  // namespace engine
