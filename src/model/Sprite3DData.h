#pragma once

#include <vector>

#include "base/Ref.h"
#include "model/MeshGeometry.h"
#include "model/files/ModelFile.h"
#include "renderer/textures/Texture2D.h"

namespace engine {

/// A model file made ready for drawing. All models of the file share it, and none changes it.
class Sprite3DData : public Ref {
public:
    /// Makes buffers and textures; the format is that of new textures.
    static RefPtr<Sprite3DData> create(ModelFile file, PixelFormat format = Texture2D::getDefaultAlphaPixelFormat());

    const ModelFile& getFile() const { return _file; }
    const NodeDatas& getNodeDatas() const { return _file.nodeDatas; }
    const MeshGeometry& getGeometry(const ModelData& part) const { return _geometries[part.mesh]; }
    /// Null for a picture that couldn't be loaded.
    Texture2D* getTexture(const TextureData& texture) const { return _textures[texture.picture]; }

private:
    Sprite3DData(ModelFile file, PixelFormat format);

    ModelFile _file;
    std::vector<MeshGeometry> _geometries;
    std::vector<RefPtr<Texture2D>> _textures;
};

}  // namespace engine
