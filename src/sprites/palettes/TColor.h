#pragma once

#include <map>
#include <memory>
#include <string>

#include "base/Ref.h"
#include "math/Vec4.h"
#include "sprites/palettes/TColorVector.h"

namespace engine {

class Texture2D;

/// How one picture can be recoloured: a mask that marks its regions, and the colours of the file that named it last.
class TColor : public Ref {
public:
    /// Transforms that were built already stay.
    void define(std::shared_ptr<const TColorVector> colors, const std::string& texturePath, const Vec4& subRectangle);

    /// For a key such as "1,0,2". Built on first use; it stays where it is as long as the TColor lives.
    const TColorTransform* getColorVector(const std::string& key);
    void setColorVector(const std::string& key, const TColorEntries& entries);
    int getColorCount() const { return static_cast<int>(_transforms.size()); }

    /// Without a mask the whole picture is the red region.
    bool namesMask() const { return !_texturePath.empty(); }
    /// The mask; null when there is none or it can't be read.
    Texture2D* getTexture() const;
    /// Its picture comes later.
    Texture2D* getTextureAsync() const;
    /// Where the picture lies in the mask: start x and y, end x and y, in texture coordinates.
    const Vec4& getSubRectangle() const { return _subRectangle; }

private:
    std::shared_ptr<const TColorVector> _colors = std::make_shared<TColorVector>();
    std::string _texturePath;
    Vec4 _subRectangle{0, 0, 1, 1};
    std::map<std::string, TColorTransform> _transforms;
};

}  // namespace engine
