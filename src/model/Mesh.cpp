#include "model/Mesh.h"

#include <algorithm>

#include "model/lights/GlobalEffectManager.h"
#include "model/looks/Sprite3DMaterial.h"

namespace engine {

static const TextureData* findTexture(const MaterialData& material, TextureData::Usage usage) {
    const auto found = std::ranges::find(material.textures, usage, &TextureData::usage);
    return found == material.textures.end() ? nullptr : &*found;
}

Mesh::Mesh(Sprite3DData* data, const ModelData& part, std::shared_ptr<const MeshSkin> skin)
    : _data(data), _part(part), _skin(std::move(skin)) {
    const MaterialData& material = getMaterialData();
    look.color = material.color;
    look.transparent = material.transparent;
    look.alphaTest = material.alphaTest;
    look.alphaCutoff = material.alphaCutoff;
    look.cullFace = !material.doubleSided;
    if (const TextureData* diffuse = findTexture(material, TextureData::DIFFUSE)) {
        look.texture = data->getTexture(*diffuse);
        look.sampling = diffuse->sampling;
    }
    look.emission.color = material.emission;
    if (const TextureData* emission = findTexture(material, TextureData::EMISSION)) {
        look.emission.texture = data->getTexture(*emission);
        look.emission.sampling = emission->sampling;
    }
}

Mesh::~Mesh() {
    setReceiveShadow(false, 0);
}

RefPtr<Mesh> Mesh::clone() const {
    auto copy = RefPtr<Mesh>::adopt(new Mesh(_data, _part, _skin));
    copy->look = look;
    copy->skinId = skinId;
    copy->_normalMap = _normalMap;
    copy->setReceiveShadow(_receivesShadow, _shadowLightMask);
    return copy;
}

const MaterialData& Mesh::getMaterialData() const {
    static const MaterialData plain;
    return _part.material < 0 ? plain : _data->getFile().materials[_part.material];
}

Texture2D* Mesh::getFileTexture(TextureData::Usage usage) const {
    if (usage == TextureData::NORMAL && _normalMap) return _normalMap;
    const TextureData* texture = findTexture(getMaterialData(), usage);
    return texture ? _data->getTexture(*texture) : nullptr;
}

void Mesh::setReceiveShadow(bool receive, uint32_t lightMask) {
    _shadowLightMask = lightMask;
    if (receive == _receivesShadow) return;
    _receivesShadow = receive;
    GlobalEffectManager* effects = GlobalEffectManager::getInstance();
    receive ? effects->addShadowReceiver(this) : effects->removeShadowReceiver(this);
}

Sprite3DMaterial& Mesh::getMaterial(MeshPass pass) {
    if (!_materials[pass]) _materials[pass] = RefPtr<Sprite3DMaterial>::adopt(new Sprite3DMaterial(getGeometry()));
    return *_materials[pass];
}

GLProgramState* Mesh::getGLProgramState() {
    if (look.customEffect) return look.customEffect;
    Sprite3DMaterial& material = getMaterial(PASS_COLOR);
    // It must know the uniforms of new shader code at once. The next draw chooses the variant that it needs.
    if (!material.getGLProgramState() || material.getCode() != look.shaderCode) {
        material.select(MeshShader::of(*this, PASS_COLOR), look.shaderCode);
    }
    return material.getGLProgramState();
}

}  // namespace engine
