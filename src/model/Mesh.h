#pragma once

#include <array>
#include <memory>
#include <string>

#include "model/Sprite3DData.h"
#include "model/looks/MeshLook.h"
#include "model/looks/MeshPass.h"

namespace engine {

class Sprite3DMaterial;

/// One mesh of one model: the file's triangles, which it shares, and a look of its own.
class Mesh : public Ref {
public:
    /// It looks as the file says. `skin` takes the place of the file's, for a mesh that joins another model's skeleton.
    Mesh(Sprite3DData* data, const ModelData& part, std::shared_ptr<const MeshSkin> skin = nullptr);
    ~Mesh() override;
    RefPtr<Mesh> clone() const;

    const std::string& getName() const { return _data->getNodeDatas().nodes[_part.node].id; }
    bool isVisible() const { return look.visible; }
    size_t getIndexCount() const { return getMeshData().indices.size(); }
    bool hasNormals() const { return !getMeshData().normals.empty(); }
    bool hasSkin() const { return getMeshData().isSkinned(); }
    bool isMirrored() const { return _part.mirrored; }

    const MeshData& getMeshData() const { return _data->getFile().meshes[_part.mesh]; }
    const MeshGeometry& getGeometry() const { return _data->getGeometry(_part); }
    const MeshSkin& getSkin() const { return _skin ? *_skin : _data->getFile().skins[_part.skin]; }
    /// What the file says of its look.
    const MaterialData& getMaterialData() const;
    /// Null when the file names none.
    Texture2D* getFileTexture(TextureData::Usage usage) const;
    /// For this mesh alone it counts as the file's.
    void replaceNormalMap(Texture2D* texture) { _normalMap = texture; }

    // In the model's space, at rest.
    const AABB& getAABB() const { return _part.box; }
    std::vector<Vec3> placeAtRest() const { return _data->getFile().placeAtRest(_part); }

    /// It shows the shadows of the lights whose flags share a bit with the mask.
    void setReceiveShadow(bool receive, uint32_t lightMask);
    bool isReceiveShadow() const { return _receivesShadow; }
    uint32_t getShadowLightMask() const { return _shadowLightMask; }

    /// Made when it is first asked for.
    Sprite3DMaterial& getMaterial(MeshPass pass);
    /// That of its custom effect, else its own, which stays the same when its look changes.
    GLProgramState* getGLProgramState();

    MeshLook look;
    /// The id under which it was added to the model; -1 for one of the model's own.
    int skinId = -1;

private:
    RefPtr<Sprite3DData> _data;
    const ModelData& _part;
    std::shared_ptr<const MeshSkin> _skin;
    RefPtr<Texture2D> _normalMap;
    bool _receivesShadow = false;
    uint32_t _shadowLightMask = 0;
    std::array<RefPtr<Sprite3DMaterial>, MESH_PASS_COUNT> _materials;
};

}  // namespace engine
