#include "particle3d/renderers/ParticleMesh.h"

#include <bit>

#include "math/AABB.h"
#include "particle3d/renderers/PSDrawing.h"
#include "postprocess/PostProcessManager.h"
#include "renderer/buffers/IndexBuffer.h"
#include "renderer/buffers/VertexBuffer.h"
#include "renderer/commands/MeshCommand.h"
#include "renderer/gl.h"
#include "renderer/programs/GLProgramCache.h"
#include "renderer/programs/GLProgramState.h"
#include "renderer/programs/ProgramKey.h"
#include "renderer/textures/Texture2D.h"
#include "renderer/textures/TextureCache.h"
#include "scene/Camera.h"
#include "scene/frameCommand.h"

namespace engine {

static_assert(sizeof(ParticleMesh::VertexInfo) == 48 && offsetof(ParticleMesh::VertexInfo, texCoord) == 12);

/// With all that it points to, so that each of several draws in one frame keeps its own triangles.
class ParticleMesh::Command : public MeshCommand {
public:
    void upload(const ParticleMesh& mesh) {
        const int vertexCount = mesh._vertexCount, indexCount = mesh._indexCount;
        if (!_vertices || _vertices->getVertexNumber() < vertexCount) {
            _vertices = VertexBuffer::create(sizeof(VertexInfo), std::bit_ceil(mesh._vertexCount), GL_DYNAMIC_DRAW);
        }
        _vertices->updateVertices(mesh._vertices.data(), vertexCount, 0);

        if (!_indices || _indices->getIndexNumber() < indexCount) {
            _indices = IndexBuffer::create(IndexBuffer::BITS_32, std::bit_ceil(mesh._indexCount), GL_DYNAMIC_DRAW);
            _goodIndices = 0;
        }
        _indices->updateIndices(mesh._indices.data() + _goodIndices, indexCount - _goodIndices, _goodIndices);
        _goodIndices = mesh._indicesLast ? std::max(_goodIndices, indexCount) : 0;
    }

    void prepareOwnState(const ParticleMesh& mesh, const BlendFunc& blendFunc) {
        if (!_ownProgram) {
            _ownProgram = createProgramState(mesh._texture ? ProgramKey::PARTICLE_TEXTURE : ProgramKey::PARTICLE_COLOR);
            _ownBlock = RenderState::StateBlock::create();
        }
        _ownBlock->setBlendFunc(blendFunc, false);
        _ownBlock->setCullFace(mesh.cullsBackFaces, false);
        _ownBlock->setDepthTest(mesh.depthTest, false);
        _ownBlock->setDepthWrite(mesh.depthWrite, false);
    }

    /// With the refraction's state, if one is given.
    void describe(const ParticleMesh& mesh, const PSDrawing& drawing, const Refraction* refraction) {
        const Texture2D* texture = mesh._texture;
        init(drawing.node.getGlobalZOrder(), texture ? texture->getName() : 0,
             refraction ? refraction->getRefractionState() : _ownProgram.get(),
             refraction ? refraction->getStateBlock() : _ownBlock.get(), _vertices->getVBO(), _indices->getVBO(),
             GL_TRIANGLES, GL_UNSIGNED_INT, mesh._indexCount, Mat4::IDENTITY,
             drawing.isOverlay && !refraction ? FLAG_NO_DEPTH_TEST : FLAG_3D);
        skipBatching = true;
        depth = drawing.node.getCameraDepthKey();
        const bool premultiply = texture && texture->hasPremultipliedAlpha();
        setDisplayColor(premultiply ? premultiplied(drawing.displayColor) : drawing.displayColor);
    }

private:
    static GLProgramState* createProgramState(const char* key) {
        GLProgramState* state = GLProgramState::create(GLProgramCache::getInstance()->getGLProgram(key));
        const auto point = [&](const char* attribute, int floats, size_t offset) {
            const auto* pointer = reinterpret_cast<const void*>(offset);
            state->setVertexAttribPointer(attribute, floats, GL_FLOAT, false, sizeof(VertexInfo), pointer);
        };
        point("a_position", 3, offsetof(VertexInfo, position));
        point("a_color", 4, offsetof(VertexInfo, color));
        if (state->getAttribLocation("a_texCoord") >= 0) point("a_texCoord", 2, offsetof(VertexInfo, texCoord));
        return state;
    }

    RefPtr<VertexBuffer> _vertices;
    RefPtr<IndexBuffer> _indices;
    int _goodIndices = 0;
    RefPtr<GLProgramState> _ownProgram;
    RefPtr<RenderState::StateBlock> _ownBlock;
};

ParticleMesh::ParticleMesh() = default;
ParticleMesh::ParticleMesh(const ParticleMesh& other) : _texture(other._texture) {}
ParticleMesh::~ParticleMesh() = default;

Texture2D* ParticleMesh::loadTexture(const std::string& file) {
    _texture = TextureCache::getInstance()->addImage(file);
    if (_texture) _texture->setTextureType(Texture2D::TextureType::PARTICLE_SYSTEM_3D);
    _command = nullptr;
    return _texture;
}

const Mat4& ParticleMesh::cameraToWorld() {
    const Camera* camera = Camera::getVisitingCamera();
    return camera ? camera->getCachedWorldMatrix() : Mat4::IDENTITY;
}

// --- Triangles ---

void ParticleMesh::clear() {
    _vertexCount = _indexCount = 0;
    _indices.clear();
    _indicesLast = false;
}

std::span<ParticleMesh::VertexInfo> ParticleMesh::addVertices(size_t count) {
    _vertexCount += count;
    if (_vertices.size() < _vertexCount) _vertices.resize(_vertexCount);
    return std::span(_vertices).subspan(_vertexCount - count, count);
}

std::span<ParticleMesh::VertexInfo> ParticleMesh::makeShapes(size_t count, size_t verticesEach,
                                                             std::span<const uint32_t> indices) {
    count = std::min(count, mostVertices / verticesEach);
    for (size_t shape = _indices.size() / indices.size(); shape < count; ++shape) {
        for (const uint32_t index : indices) _indices.push_back(shape * verticesEach + index);
    }
    _indicesLast = true;
    _indexCount = count * indices.size();
    _vertexCount = 0;
    return addVertices(count * verticesEach);
}

std::span<ParticleMesh::VertexInfo> ParticleMesh::addBand(size_t points) {
    for (uint32_t pair = _vertexCount; pair + 2 < _vertexCount + 2 * points; pair += 2) {
        for (const uint32_t corner : {0, 1, 2, 1, 3, 2}) _indices.push_back(pair + corner);
    }
    _indexCount = _indices.size();
    return addVertices(2 * points);
}

// --- Drawing ---

bool ParticleMesh::isInView() const {
    Camera* camera = Camera::getVisitingCamera();
    if (!camera) return true;
    AABB box(_vertices[0].position, _vertices[0].position);
    // Mostly the first few are in view already, and the others needn't be looked at.
    for (size_t done = 0, batch = 16; done < _vertexCount; batch *= 2) {
        for (const size_t end = std::min(done + batch, _vertexCount); done < end; ++done) {
            box.updateMinMax(&_vertices[done].position, 1);
        }
        if (camera->isVisibleInFrustum(box)) return true;
    }
    return false;
}

void ParticleMesh::submitDraw(const PSDrawing& drawing, const BlendFunc& blendFunc) {
    if (_indexCount == 0 || (drawing.checkAABBVisible && !isInView())) return;
    if (!_command) _command = std::make_unique<Command>();
    Renderer& renderer = drawing.renderer;
    Command& command = frameCommand(renderer, *_command, drawing.node, 0);
    command.upload(*this);

    const PostProcessManager* effects = PostProcessManager::getInstance();
    const bool refracts = drawing.renderFlags & PSDrawing::REFRACTION;
    if (Refraction* refraction = refracts ? effects->getRefraction(renderer) : nullptr) {
        command.describe(*this, drawing, refraction);
        return refraction->addCommand(&command);
    }
    command.prepareOwnState(*this, blendFunc);
    command.describe(*this, drawing, nullptr);
    renderer.addCommand(&command);
    const bool glows = drawing.renderFlags & PSDrawing::BLOOM;
    if (Bloom* bloom = glows ? effects->getBloom(renderer) : nullptr) bloom->addCommand(&command);
}

}  // namespace engine
