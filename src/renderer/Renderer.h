#pragma once

#include <cstdint>
#include <deque>
#include <memory>
#include <vector>

#include "base/RefPtr.h"
#include "math/Color.h"
#include "renderer/PostProcessHooks.h"
#include "renderer/commands/RenderQueue.h"
#include "renderer/commands/TriangleBatch.h"

namespace engine {

class Mat4;
class MeshCommand;
class Ref;
class Size;
class VertexBufferAllocator;

/// Collects the commands that a camera's visit queues, and draws them: sorted, group by group, with as few draws as
/// the order allows.
class Renderer {
public:
    Renderer();
    ~Renderer();
    /// The one renderer, or null.
    static Renderer* getCurrent();

    /// A GL context is there; until then nothing is drawn.
    void initGLView();

    // --- Queueing ---
    void addCommand(RenderCommand* command) { _queues[_groupStack.back()].push_back(command); }
    void addCommand(RenderCommand* command, int queue) { _queues[queue].push_back(command); }
    /// What is added until popGroup goes into the queue of a GroupCommand.
    void pushGroup(int queue) { _groupStack.push_back(queue); }
    void popGroup() { _groupStack.pop_back(); }
    int getCurrentGroup() const { return _groupStack.back(); }
    /// For a command of this frame only. The renderer deletes it, and holds its node until then.
    void addTransientCommand(std::unique_ptr<RenderCommand> command, Ref* node);
    /// While set, nodes make a transient command for every draw: a render texture may draw them more than once.
    bool isTransientMode() const { return _transientMode; }
    void setTransientMode(bool transient) { _transientMode = transient; }

    // --- Drawing ---
    /// Draws what was queued and forgets it.
    void render(bool withPostProcess);
    void processRenderCommand(RenderCommand* command);
    /// Draws what still waits for others of its material.
    void flush();
    /// Forgets what was queued.
    void clean();
    /// Clears colour and depth.
    void clear();
    void setClearColor(const Color4F& color) { _clearColor = color; }
    const Color4F& getClearColor() const { return _clearColor; }
    /// For 2D drawing.
    void setDepthTest(bool enable, bool depthWrite = true);
    /// Is any of the rectangle in the visiting camera's view?
    bool checkVisibility(const Mat4& transform, const Size& size) const;

    // --- Statistics of the frame ---
    void countDraw(uint64_t vertices) {
        ++drawnBatches;
        drawnVertices += vertices;
    }
    uint64_t drawnBatches = 0;
    uint64_t drawnVertices = 0;

    /// Set while shadows are drawn.
    bool renderingGlobalEffects = false;
    /// How scissor rectangles change while a render texture captures.
    struct ScissorMapping {
        bool active = false;
        float scaleX = 1, scaleY = 1, originX = 0, originY = 0;
    };
    ScissorMapping renderTextureScissor;

    PostProcessHooks postProcess;

    /// Vertices of ribbons, which live for a frame.
    VertexBufferAllocator* getRibbonVertexAllocator();

    // --- The side of GroupCommand ---
    int takeGroup();
    void giveGroupBack(int queue);
    RenderQueue& getRenderQueue(int queue) { return _queues[queue]; }

private:
    void visitRenderQueue(const RenderQueue& queue);
    void setGroupState(RenderQueue::Group group);
    void drawMesh(MeshCommand& mesh);
    void endMeshBatch(bool restore);

    struct Transient {
        std::unique_ptr<RenderCommand> command;
        RefPtr<Ref> node;
    };

    std::deque<RenderQueue> _queues;  // The first is the main one. They keep their place while more are added.
    std::vector<int> _groupStack{0};
    std::vector<int> _freeGroups;
    std::vector<Transient> _transients;
    TriangleBatch _triangles;
    MeshCommand* _meshBatch = nullptr;  // the mesh that began the batch in progress
    std::unique_ptr<VertexBufferAllocator> _ribbonVertices;
    Color4F _clearColor{0, 0, 0, 1};
    bool _glViewAssigned = false;
    bool _depthTestFor2D = false;
    bool _depthWriteFor2D = true;
    bool _transientMode = false;
};

}  // namespace engine
