#include "map/tiles/KvMapLayerTarget.h"

#include "map/CCKvMapSceneManager.h"
#include "renderer/textures/Texture2D.h"
#include "sprites/Sprite.h"

namespace engine {

KvMapLayerTarget::KvMapLayerTarget(Texture2D* texture) {
    const CCKvMapSceneManager* manager = CCKvMapSceneManager::getInstance();
    addChild(Sprite::createWithTexture(texture));
    texture->setTextureType(Texture2D::TextureType::CUSTOM_1);
    setGlobalZOrderRecursive(manager->getMapGlobalZOrder());
    setCameraMask(static_cast<unsigned short>(manager->getMapCameraMask()));
}

void KvMapLayerTarget::setNearView(bool near) {
    // The map may have moved while visits passed it by.
    if (near && !_nearView) markTransformDirty();
    _nearView = near;
}

void KvMapLayerTarget::visit(Renderer* renderer, const Mat4& parentTransform, uint32_t parentFlags) {
    if (_nearView) Node::visit(renderer, parentTransform, parentFlags);
}

}  // namespace engine
