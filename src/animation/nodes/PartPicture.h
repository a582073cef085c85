#pragma once

#include <optional>
#include <string>
#include <vector>

#include "animation/PartDescription.h"
#include "math/BlendFunc.h"

namespace engine {
class Sprite;
}

namespace engine::extension {

/// A picture that a part is to show: a frame of one of its sheets, or else a file of its own.
class PartPicture {
public:
    PartPicture(const std::string& file, const PartDescription& part);

    /// With the part's blend mode. A picture that can't be found, or is still on its way, shows nothing.
    void showOn(Sprite& sprite) const;
    /// Loads the sheets in the background, and gives the sprite the frame when it has come. Of all that a sprite has
    /// asked for, the last counts.
    void AsyncLoadAllPlist(Sprite& sprite) const;

private:
    void loadAndShowOn(Sprite& sprite) const;

    std::string _file;
    std::string _frameName;
    std::vector<std::string> _plists;
    uint8_t _blendMode;
    bool _async;
};

/// Nothing for mode 0, which leaves the blending alone.
std::optional<BlendFunc> blendFuncOfMode(uint8_t mode);
void applyBlendMode(Sprite& sprite, uint8_t mode);

/// A sprite always has some texture: one without a picture has none of it.
bool hasPicture(const Sprite& sprite);

}  // namespace engine::extension
