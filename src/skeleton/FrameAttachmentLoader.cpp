#include "skeleton/FrameAttachmentLoader.h"

#include <cmath>
#include <span>

#include "base/log.h"
#include "sprites/SpriteFrameCache.h"
#include "sprites/effects/ShaderSprite.h"

namespace engine::spine {

Sprite* FrameAttachmentLoader::createSprite(const std::string& frameName, const std::string& loggedName) {
    Sprite* sprite = extension::ShaderSprite::createWithSpriteFrameName(frameName);
    if (!sprite) logError("ERROR:Can not create region ShaderSprite by name %s!", loggedName.c_str());
    return sprite;
}

Sprite* FrameAttachmentLoader::createSprite(const Attachment& attachment) const {
    return createSprite(attachment.path + ".png", attachment.path);
}

static void fitRegion(const Attachment& region, const SpriteFrame& frame, AttachmentPicture& picture) {
    Sprite& sprite = *picture.sprite;
    // Every draw overwrites the vertices: they are made anew first.
    if (frame.hasPolygonInfo()) {
        sprite.setPolygonInfo(frame.getPolygonInfo());
    } else {
        sprite.setTextureRect(sprite.getTextureRect(), sprite.isTextureRectRotated(), sprite.getContentSize(),
                              frame.isLowRes());
    }
    const Size whole = frame.getOriginalSize();
    const Vec2 shift = region.region->offset - Vec2(whole.width, whole.height) * 0.5f;
    const Triangles& triangles = sprite.getPolygonInfo().triangles;
    picture.offsets.clear();
    for (const TexturedVertex& vertex : std::span(triangles.verts, triangles.vertCount)) {
        picture.offsets.push_back(region.toBoneSpace(Vec2(vertex.position.x, vertex.position.y) + shift));
    }
}

/// For each vertex the x and y of its point in the frame's texture.
static std::vector<int> pointsInTexture(const Attachment& mesh, const SpriteFrame& frame) {
    const Rect rect = frame.getRect();
    const Size whole = frame.getOriginalSize(), &original = mesh.region->originalSize;
    const Vec2 offset = frame.getOffset();
    const Vec2 margin((whole.width - rect.size.width) / 2, (whole.height - rect.size.height) / 2);
    const float left = std::trunc(margin.x + offset.x);
    const float top = std::trunc(margin.y - offset.y), down = std::trunc(margin.y + offset.y);
    std::vector<int> points;
    for (const Vec2& uv : mesh.geometry->uvs) {
        const float x = uv.x * original.width, y = uv.y * original.height;
        const Vec2 point =
            rect.origin + (frame.isRotated() ? Vec2(original.height - y - down, x - left) : Vec2(x - left, y - top));
        for (const float value : {point.x, point.y}) {
            points.push_back(std::fabs(value) < 1e9f ? static_cast<int>(value) : 0);
        }
    }
    return points;
}

static bool fitMesh(const Attachment& mesh, const SpriteFrame& frame, Sprite& sprite) {
    const Texture2D& texture = *frame.getTexture();
    const Size stored = texture.getContentSize();
    const float enlarged = frame.isLowRes() ? 2 : 1;
    const std::vector<int> points = pointsInTexture(mesh, frame);
    const std::vector<int> triangles(mesh.geometry->triangles.begin(), mesh.geometry->triangles.end());
    // The positions are of no account: every draw writes its own.
    return SpriteFrameCache::initializePolygonInfo({stored.width * enlarged, stored.height * enlarged},
                                                   frame.getOriginalSize(), points, points, triangles,
                                                   sprite.getPolygonInfo(), texture.isFromETC());
}

bool FrameAttachmentLoader::configureAttachment(const Attachment& attachment, AttachmentPicture& picture) const {
    picture.sprite->ignoreAnchorPointForPosition(true);
    const SpriteFrame* frame = picture.sprite->getSpriteFrame();
    if (!frame || !frame->getTexture()) return false;
    if (attachment.type == Attachment::Type::MESH) return fitMesh(attachment, *frame, *picture.sprite);
    fitRegion(attachment, *frame, picture);
    return true;
}

}  // namespace engine::spine
