#include "model/Sprite3DData.h"

#include "base/log.h"
#include "model/files/modelLoading.h"
#include "renderer/image/Image.h"
#include "renderer/textures/TextureCache.h"

namespace engine {

static Texture2D* makeTexture(const PictureData& picture, PixelFormat format) {
    TextureCache* cache = TextureCache::getInstance();
    // Sprites want another texture of the same file, with its colours multiplied by alpha.
    const std::string key = picture.filename + "#model";
    Texture2D* texture = cache->getTextureForKey(key);
    if (!texture) {
        const RefPtr<Image> image = picture.image ? picture.image : decodePicture(picture, format);
        texture = cache->addImage(image, key, format);
    }
    if (!texture) {
        logError("ERROR: can't load the model's picture %s", picture.filename.c_str());
        return nullptr;
    }
    texture->setTextureType(Texture2D::TextureType::SPRITE_3D);
    const bool isCompressed = getPixelFormatInfo(texture->getPixelFormat())->compressed;
    if (picture.hasMipmaps && !texture->hasMipmaps() && !isCompressed) texture->generateMipmap();
    return texture;
}

RefPtr<Sprite3DData> Sprite3DData::create(ModelFile file, PixelFormat format) {
    return RefPtr<Sprite3DData>::adopt(new Sprite3DData(std::move(file), format));
}

Sprite3DData::Sprite3DData(ModelFile file, PixelFormat format) : _file(std::move(file)) {
    for (const MeshData& mesh : _file.meshes) _geometries.emplace_back(mesh);
    for (PictureData& picture : _file.pictures) {
        _textures.emplace_back(makeTexture(picture, format));
        picture.image = nullptr;
        std::string().swap(picture.embedded);
    }
}

}  // namespace engine
