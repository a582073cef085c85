#include "skeleton/AtlasAttachmentLoader.h"

#include "base/log.h"
#include "files/folderOf.h"
#include "renderer/textures/TextureCache.h"

namespace engine::spine {

bool AtlasAttachmentLoader::loadPages(const Atlas& atlas, const std::string& atlasFile) {
    const std::string folder = folderOf(atlasFile);
    for (const AtlasPage& page : atlas.getPages()) {
        Texture2D* texture = TextureCache::getInstance()->addImage(folder + page.picture);
        if (!texture) {
            logError("Spine: Can not load the picture %s of the atlas %s", page.picture.c_str(), atlasFile.c_str());
            return false;
        }
        page.nearest ? texture->setAliasTexParameters() : texture->setAntiAliasTexParameters();
        _pages.emplace_back(texture);
    }
    return true;
}

Sprite* AtlasAttachmentLoader::createSprite(const Attachment& attachment) const {
    return Sprite::createWithTexture(_pages[attachment.region->page]);
}

Vec2 AtlasAttachmentLoader::texCoordsOf(const AtlasRegion& region, const Vec2& point) const {
    const Texture2D& page = *_pages[region.page];
    const Vec2 pixel = region.toPage(point);
    return {pixel.x / static_cast<float>(page.getPixelsWide()), pixel.y / static_cast<float>(page.getPixelsHigh())};
}

bool AtlasAttachmentLoader::configureAttachment(const Attachment& attachment, AttachmentPicture& picture) const {
    const AtlasRegion& region = *attachment.region;
    const Size& whole = region.originalSize;
    PolygonInfo& polygon = picture.sprite->getPolygonInfo();
    if (attachment.type == Attachment::Type::MESH) {
        std::vector<TexturedVertex> vertices;
        for (const Vec2& uv : attachment.geometry->uvs) {
            vertices.emplace_back().texCoords = texCoordsOf(region, {uv.x * whole.width, uv.y * whole.height});
        }
        return polygon.setMesh(std::move(vertices), attachment.geometry->triangles);
    }
    picture.offsets.clear();
    // In the order of a quad's vertices.
    for (const float x : {region.offset.x, region.offset.x + region.size.width}) {
        for (const float y : {region.offset.y + region.size.height, region.offset.y}) {
            polygon.triangles.verts[picture.offsets.size()].texCoords = texCoordsOf(region, {x, whole.height - y});
            picture.offsets.push_back(attachment.toBoneSpace({x - whole.width / 2, y - whole.height / 2}));
        }
    }
    return true;
}

}  // namespace engine::spine
