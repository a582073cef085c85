#include "renderer/Renderer.h"

#include <cmath>

#include "base/Ref.h"
#include "base/log.h"
#include "math/AABB.h"
#include "math/Mat4.h"
#include "math/Size.h"
#include "renderer/GLStateCache.h"
#include "renderer/RenderState.h"
#include "renderer/SceneView.h"
#include "renderer/buffers/VertexBufferAllocator.h"
#include "renderer/clearBuffers.h"
#include "renderer/commands/GroupCommand.h"
#include "renderer/commands/MeshCommand.h"
#include "renderer/commands/QueueStateGuard.h"
#include "renderer/commands/TrianglesCommand.h"
#include "renderer/gl.h"
#include "renderer/glCheck.h"

namespace engine {

using StateBlock = RenderState::StateBlock;

static Renderer* current = nullptr;

Renderer::Renderer() : _queues(1) {
    current = this;
}

Renderer::~Renderer() {
    _transients.clear();
    if (current == this) current = nullptr;
}

Renderer* Renderer::getCurrent() {
    return current;
}

void Renderer::initGLView() {
    _triangles.setup();
    _glViewAssigned = true;
}

// --- Queueing ---

int Renderer::takeGroup() {
    if (_freeGroups.empty()) {
        _queues.emplace_back();
        return static_cast<int>(_queues.size()) - 1;
    }
    const int group = _freeGroups.back();
    _freeGroups.pop_back();
    return group;
}

void Renderer::giveGroupBack(int queue) {
    _queues[queue].clear();
    _freeGroups.push_back(queue);
}

void Renderer::addTransientCommand(std::unique_ptr<RenderCommand> command, Ref* node) {
    _transients.push_back({std::move(command), node});
}

void Renderer::clean() {
    _queues.front().clear();
    _triangles.clear();
    _meshBatch = nullptr;
    postProcess.forgetCommands();
    _transients.clear();
}

// --- Drawing ---

void Renderer::render(bool withPostProcess) {
    if (_glViewAssigned) {
        RenderQueue& queue = _queues.front();
        queue.sort();
        const QueueStateGuard guard;
        const bool processed = withPostProcess && postProcess.beginRender(this);
        visitRenderQueue(queue);
        if (processed) postProcess.endRender(this);
    }
    clean();
}

void Renderer::setGroupState(RenderQueue::Group group) {
    const bool is3D = group == RenderQueue::OPAQUE_3D || group == RenderQueue::TRANSPARENT_3D;
    const bool is2D = !is3D && group != RenderQueue::NO_DEPTH_TEST_3D;
    const bool blend = group != RenderQueue::OPAQUE_3D;
    const bool depthTest = is3D || (is2D && _depthTestFor2D);
    const bool depthWrite = group == RenderQueue::OPAQUE_3D || (is2D && _depthTestFor2D && _depthWriteFor2D);
    setQueueState(blend, depthTest, depthWrite);
}

void Renderer::visitRenderQueue(const RenderQueue& queue) {
    for (const RenderQueue::Group group : RenderQueue::drawingOrder) {
        const RenderQueue::Commands& commands = queue.getGroup(group);
        if (commands.empty()) continue;
        setGroupState(group);
        // By index: what a command draws may queue more.
        for (size_t i = 0; i < commands.size(); ++i) processRenderCommand(commands[i]);
        flush();
        checkGLState();
    }
}

void Renderer::processRenderCommand(RenderCommand* command) {
    using Type = RenderCommand::Type;
    switch (command->type) {
        case Type::TRIANGLES_COMMAND:
            endMeshBatch(true);
            _triangles.add(static_cast<TrianglesCommand*>(command));
            break;
        case Type::GROUP_COMMAND: {
            flush();
            RenderQueue& queue = _queues[static_cast<GroupCommand*>(command)->getRenderQueueID()];
            queue.sort();
            const QueueStateGuard guard;
            visitRenderQueue(queue);
            break;
        }
        case Type::MESH_COMMAND:
            drawMesh(*static_cast<MeshCommand*>(command));
            break;
        case Type::CUSTOM_COMMAND:
        case Type::BATCH_COMMAND:
        case Type::PRIMITIVE_COMMAND:
        case Type::EFFECT_COMMAND:
            flush();
            command->execute();
            break;
        default:
            logDebugError("Unknown commands in renderQueue");
    }
}

void Renderer::drawMesh(MeshCommand& mesh) {
    _triangles.flush();
    const bool joins = _meshBatch && !mesh.skipBatching && mesh.getMaterialID() != 0 &&
                       mesh.getMaterialID() == _meshBatch->getMaterialID();
    if (!joins) endMeshBatch(false);

    if (mesh.skipBatching) {
        mesh.execute();
    } else {
        if (!joins) {
            mesh.preBatchDraw();
            _meshBatch = &mesh;
        }
        mesh.batchDraw();
    }
}

void Renderer::endMeshBatch(bool restore) {
    if (_meshBatch) _meshBatch->postBatchDraw(restore);
    _meshBatch = nullptr;
}

void Renderer::flush() {
    _triangles.flush();
    endMeshBatch(true);
}

void Renderer::clear() {
    clearWithDepth(_clearColor, GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
    // Looked at in every frame, so that an error shows in players' logs too.
    if (const unsigned error = glGetError()) {
        GetGLErrorAndFormatPrint("Engine:OpenGL error: 0x%04X in %s %s %d\n", error, __FILE__, "clear", __LINE__);
    }
}

void Renderer::setDepthTest(bool enable, bool depthWrite) {
    StateBlock& defaults = StateBlock::defaultState();
    GLStateCache::set(DrawSetting::DEPTH_TEST, enable);
    defaults.setDepthTest(enable, false);
    if (enable) {
        glClearDepth(1);
        GLStateCache::set(DrawSetting::DEPTH_FUNCTION, GL_LEQUAL);
        defaults.setDepthFunction(GL_LEQUAL, false);
        if (depthWrite != _depthWriteFor2D) GLStateCache::set(DrawSetting::DEPTH_WRITE, depthWrite);
        defaults.setDepthWrite(depthWrite, false);
    }
    _depthWriteFor2D = depthWrite;
    _depthTestFor2D = enable;
    checkGLError();
}

bool Renderer::checkVisibility(const Mat4& transform, const Size& size) const {
    if (!sceneView.cameraView()) return true;
    const float* m = transform.m;
    const float x = size.width / 2, y = size.height / 2;
    const Vec3 center(m[12] + m[0] * x + m[4] * y, m[13] + m[1] * x + m[5] * y, m[14] + m[2] * x + m[6] * y);
    const Vec3 reach(std::abs(m[0] * x) + std::abs(m[4] * y), std::abs(m[1] * x) + std::abs(m[5] * y),
                     std::abs(m[2] * x) + std::abs(m[6] * y));
    return sceneView.isVisible({center - reach, center + reach});
}

VertexBufferAllocator* Renderer::getRibbonVertexAllocator() {
    if (!_ribbonVertices) _ribbonVertices = VertexBufferAllocator::create(24, 2048);
    return _ribbonVertices.get();
}

}  // namespace engine
