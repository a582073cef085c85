#include <algorithm>

#include "base/log.h"
#include "model/Sprite3D.h"
#include "model/Sprite3DCache.h"
#include "model/animation/Animation3DCache.h"
#include "model/files/Bundle3D.h"
#include "model/files/modelLoading.h"
#include "renderer/textures/TextureCache.h"

// How a model gets its meshes.

namespace engine {

// --- At once ---

void Sprite3D::initFrom(Sprite3DData& data) {
    _load = nullptr;
    _meshes.clear();
    for (const ModelData& part : data.getFile().parts) _meshes.push_back(RefPtr<Mesh>::adopt(new Mesh(&data, part)));
    setSkeleton(data);
    updateBox();
    _resState = RES_READY;
}

bool Sprite3D::initWithFile(const std::string& file) {
    Sprite3DData* data = Sprite3DCache::getInstance()->addFileToCache(file);
    if (data) initFrom(*data);
    return data;
}

bool Sprite3D::loadFromCache(const std::string& file) {
    return Sprite3DCache::getInstance()->getSpriteData(file) && initWithFile(file);
}

bool Sprite3D::initWithMeshData(MeshData mesh, Texture2D* texture, const std::string& meshName) {
    if (!mesh.isSound() || mesh.isSkinned()) return false;
    ModelFile file;
    file.addStillMesh(meshName, std::move(mesh), -1);
    file.finish();
    initFrom(*Sprite3DData::create(std::move(file)));
    setTexture(texture);
    return true;
}

/// For any thread. A file that is named many times, as a tree of a wood is, is read once.
static std::optional<ModelFile> combineFiles(const Sprite3D::Names& files, const std::vector<Mat4>& matrices,
                                             const std::string& meshName) {
    if (files.empty() || files.size() != matrices.size()) {
        logError("initFromCombineFiles failed: %s", meshName.c_str());
        return std::nullopt;
    }
    std::unordered_map<std::string, std::optional<ModelFile>> sources;
    ModelFile combined;
    for (size_t i = 0; i < files.size(); ++i) {
        std::optional<ModelFile>& source = sources[files[i]];
        if (!source) source = Bundle3D::loadModel(files[i]);
        if (!source) {
            logError("initFromCombineFiles load: %s failed!", files[i].c_str());
            return std::nullopt;
        }
        combined.combine(*source, matrices[i], meshName);
    }
    combined.finish();
    return combined;
}

bool Sprite3D::initWithCombineFiles(const Names& files, const std::vector<Mat4>& matrices,
                                    const std::string& meshName) {
    std::optional<ModelFile> file = combineFiles(files, matrices, meshName);
    if (file) initFrom(*Sprite3DData::create(std::move(*file)));
    return file.has_value();
}

// --- In the background ---

/// Gives out the ticket anew, which drops the load that had it.
Sprite3D::LoadCallback Sprite3D::whileWanted(LoadTicket& ticket, LoadCallback callback) {
    ticket = std::make_shared<bool>();
    return [this, wanted = std::weak_ptr(ticket), callback = std::move(callback)](bool loaded) {
        if (wanted.expired() || isPendingDelete() || isDestroyed()) return;
        const RefPtr<Sprite3D> kept = this;  // A script may drop it in the callback.
        callback(loaded);
    };
}

void Sprite3D::finishLoad(Sprite3DData* data, const LoadCallback& callback) {
    if (data) initFrom(*data);
    _resState = data ? RES_READY : RES_FAILED;
    if (callback) callback(data);
    if (isAsyncEnabled()) executeRefAsyncCallback();
}

void Sprite3D::initWithFileAsync(const std::string& file, const Names& animationFiles, const Names& textureFiles,
                                 LoadCallback callback) {
    struct Progress {
        size_t missing;
        LoadCallback done;
        RefPtr<Sprite3DData> data = nullptr;
    };
    _resState = RES_LOADING;
    const auto progress = std::make_shared<Progress>(Progress{animationFiles.size() + textureFiles.size() + 1, {}});
    progress->done = whileWanted(
        _load, [this, &data = progress->data, callback = std::move(callback)](bool) { finishLoad(data, callback); });
    const auto arrived = [progress](auto&&) {
        if (--progress->missing == 0) progress->done(true);
    };
    for (const std::string& animation : animationFiles)
        Animation3DCache::getInstance()->loadAnimAsync(animation, arrived);
    for (const std::string& texture : textureFiles) TextureCache::getInstance()->addImageAsync(texture, arrived);
    Sprite3DCache::getInstance()->addFileToCacheAsync(file, [progress, file, arrived](bool loaded) {
        progress->data = Sprite3DCache::getInstance()->getSpriteData(file);
        arrived(loaded);
    });
}

void Sprite3D::initWithCombineFilesAsync(const Names& files, const std::vector<Mat4>& matrices,
                                         const std::string& meshName, LoadCallback callback) {
    _resState = RES_LOADING;
    const auto data = std::make_shared<RefPtr<Sprite3DData>>();
    const LoadCallback done =
        whileWanted(_load, [this, data, callback = std::move(callback)](bool) { finishLoad(*data, callback); });
    loadModelForThisGame([=] { return combineFiles(files, matrices, meshName); },
                         [data, done](std::optional<ModelFile>& file, PixelFormat format) {
                             if (file) *data = Sprite3DData::create(std::move(*file), format);
                             done(file.has_value());
                         });
}

// --- Skins ---

/// A rigid mesh follows the nearest node above it that the model has too.
static MeshSkin rigidSkinFor(const NodeDatas& own, int node, const NodeDatas& target) {
    Mat4 way;
    for (; node >= 0 && target.find(own.nodes[node].id) < 0; node = own.nodes[node].parent) {
        way = own.nodes[node].rest.getMatrix() * way;
    }
    return {{node < 0 ? MeshSkin::NO_NODE : target.find(own.nodes[node].id)}, {way}};
}

/// The part's skin with the target's nodes in place of its own; null when a joint is missing there.
static std::shared_ptr<const MeshSkin> skinFor(const ModelFile& file, const ModelData& part, const Skeleton3D& target) {
    if (!file.meshes[part.mesh].isSkinned()) {
        return std::make_shared<MeshSkin>(rigidSkinFor(file.nodeDatas, part.node, target.getNodeDatas()));
    }
    const auto skin = std::make_shared<MeshSkin>(file.skins[part.skin]);
    for (int& node : skin->nodes) {
        const std::string& name = file.nodeDatas.nodes[node].id;
        node = target.findBone(name);
        if (node >= 0) continue;
        logError("ERROR: a skin needs the bone %s, which the model lacks", name.c_str());
        return nullptr;
    }
    return skin;
}

bool Sprite3D::addSkin(Sprite3DData& data, uint8_t id) {
    if (!getSkeleton()) return false;
    std::vector<RefPtr<Mesh>> added;
    for (const ModelData& part : data.getFile().parts) {
        std::shared_ptr<const MeshSkin> skin = skinFor(data.getFile(), part, _skeleton);
        if (!skin) return false;
        added.push_back(RefPtr<Mesh>::adopt(new Mesh(&data, part, std::move(skin))));
        added.back()->skinId = id;
    }
    removeSkin(id);
    _meshes.insert(_meshes.end(), added.begin(), added.end());
    updateBox();
    return true;
}

bool Sprite3D::addSkin(const std::string& file, uint8_t id) {
    Sprite3DData* data = Sprite3DCache::getInstance()->addFileToCache(file);
    return data && addSkin(*data, id);
}

void Sprite3D::addSkinAsync(const std::string& file, uint8_t id, LoadCallback callback) {
    const auto add = [this, file, id, callback = std::move(callback)](bool loaded) {
        const bool added = loaded && addSkin(file, id);
        if (callback) callback(added);
    };
    Sprite3DCache::getInstance()->addFileToCacheAsync(file, whileWanted(_skinLoads[id], add));
}

void Sprite3D::removeSkin(uint8_t id) {
    _skinLoads.erase(id);
    std::erase_if(_meshes, [id](const Mesh* mesh) { return mesh->skinId == id; });
    updateBox();
}

void Sprite3D::removeAllSkins() {
    _skinLoads.clear();
    std::erase_if(_meshes, [](const Mesh* mesh) { return mesh->skinId >= 0; });
    updateBox();
}

}  // namespace engine
