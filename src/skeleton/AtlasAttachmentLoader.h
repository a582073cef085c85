#pragma once

#include "renderer/textures/Texture2D.h"
#include "skeleton/AttachmentLoader.h"

namespace engine::spine {

/// Takes the pictures from the pages of the atlas.
class AtlasAttachmentLoader : public AttachmentLoader {
public:
    bool loadPages(const Atlas& atlas, const std::string& atlasFile) override;
    Sprite* createSprite(const Attachment& attachment) const override;
    bool configureAttachment(const Attachment& attachment, AttachmentPicture& picture) const override;

private:
    /// Of a point of the region's upright, untrimmed picture, y counting downwards.
    Vec2 texCoordsOf(const AtlasRegion& region, const Vec2& point) const;

    std::vector<RefPtr<Texture2D>> _pages;
};

}  // namespace engine::spine
