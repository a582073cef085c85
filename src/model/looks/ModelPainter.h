#pragma once

#include <memory>
#include <optional>
#include <span>
#include <vector>

#include "model/Mesh.h"
#include "model/looks/MeshDraw.h"

namespace engine {

class Node;
class Renderer;
class Skeleton3D;

/// Queues all that it takes to draw a model for the visiting camera: its meshes in their order, and their overlays,
/// outlines, glow and shadows. It keeps the commands from frame to frame.
class ModelPainter {
public:
    /// The copies that a batch draws in place of the one model.
    struct Copies {
        std::vector<MeshInstance> instances;
        std::vector<const Skeleton3D*> poses;
        bool areFading = false;
    };
    struct Subject {
        const Node& node;
        std::span<const RefPtr<Mesh>> meshes;
        const Mat4& transform;
        uint32_t flags;
        uint32_t lightMask;
        const std::optional<ShadowCasting>& shadowCasting;
        bool inView = true;
        // One of these two.
        const Skeleton3D* pose = nullptr;
        const Copies* copies = nullptr;
    };

    ModelPainter();
    ~ModelPainter();

    void paint(Renderer& renderer, const Subject& subject);

private:
    using Draws = std::span<MeshDraw* const>;

    void takeSurroundings();
    void uploadCopies();
    void orderMeshes();

    void paintMesh(Mesh& mesh);
    void paintOverlay(Mesh& mesh, const MeshDraw::States& states);
    void paintGlow(Mesh& mesh, const MeshDraw::States& states);
    void paintOutline(Mesh& mesh, const MeshDraw::States& states, Draws shapes);
    void paintShadow(Mesh& mesh, MeshPass pass);
    MeshDraw::States statesOf(const Mesh& mesh) const;

    /// One for each piece, ready to be queued. The list holds until the next call.
    Draws makeDraws(Mesh& mesh, MeshPass pass, const MeshDraw::States& states, const Vec4& flatColor = {});
    MeshDraw& takeDraw(Mesh& mesh);
    void placeDraw(MeshDraw& draw, const Mesh& mesh);
    void queue(Draws draws);

    std::vector<std::unique_ptr<MeshDraw>> _draws;
    std::shared_ptr<ModelSurroundings> _surroundings;
    RefPtr<VertexBuffer> _instances;

    // During a paint:
    Renderer* _renderer = nullptr;
    const Subject* _subject = nullptr;
    Vec4 _color;
    size_t _usedDraws = 0;
    std::vector<Mesh*> _order;
    std::vector<MeshDraw*> _made;
    std::vector<MeshDraw*> _colorDraws;
    std::vector<RenderCommand*> _outlinedShapes;
    std::vector<RenderCommand*> _silhouettes;
    bool _silhouettesShowThrough = false;
};

}  // namespace engine
