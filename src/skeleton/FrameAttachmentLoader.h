#pragma once

#include "skeleton/AttachmentLoader.h"

namespace engine::spine {

/// Takes the pictures from the sprite frames, as shader sprites; the atlas only gives their sizes.
class FrameAttachmentLoader : public AttachmentLoader {
public:
    /// Null, with a log line that names `loggedName`, for an unknown frame.
    static Sprite* createSprite(const std::string& frameName, const std::string& loggedName);

    Sprite* createSprite(const Attachment& attachment) const override;
    bool configureAttachment(const Attachment& attachment, AttachmentPicture& picture) const override;
};

}  // namespace engine::spine
