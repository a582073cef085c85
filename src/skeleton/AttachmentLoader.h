#pragma once

#include <string>
#include <vector>

#include "base/RefPtr.h"
#include "skeleton/runtime/Attachment.h"
#include "sprites/Sprite.h"

namespace engine::spine {

/// What a region or a mesh is drawn with. The sprite is nobody's child: the skeleton's node moves its vertices.
struct AttachmentPicture {
    RefPtr<Sprite> sprite;
    /// Of a region: where each vertex of the sprite lies in the space of the bone.
    std::vector<Vec2> offsets;
};

/// Where the pictures of a skeleton's attachments come from.
class AttachmentLoader {
public:
    virtual ~AttachmentLoader() = default;

    /// Called first. False, with a log line, when the skeleton can't be shown.
    virtual bool loadPages(const Atlas&, const std::string& /*atlasFile*/) { return true; }
    /// For a region or a mesh. Null leaves the attachment out.
    virtual Sprite* createSprite(const Attachment& attachment) const = 0;
    /// Gives the sprite the vertices of the mesh, or works out the offsets of the region. False when it can't be drawn.
    virtual bool configureAttachment(const Attachment& attachment, AttachmentPicture& picture) const = 0;
};

}  // namespace engine::spine
