#pragma once

#include <cstdint>

namespace engine {

class Mat4;

/// One unit of drawing. Nodes keep their commands, fill them anew each time they draw, and leave them untouched until
/// the renderer has drawn them; what a command points to lives as long.
class RenderCommand {
public:
    enum class Type {
        UNKNOWN_COMMAND = 0,
        CUSTOM_COMMAND = 2,
        BATCH_COMMAND,
        GROUP_COMMAND,
        MESH_COMMAND,
        PRIMITIVE_COMMAND,
        TRIANGLES_COMMAND,
        EFFECT_COMMAND,
    };
    // The visit flags that a command reads.
    static constexpr uint32_t FLAG_3D = 0x10;
    static constexpr uint32_t FLAG_NO_DEPTH_TEST = 0x20;

    RenderCommand() = default;
    virtual ~RenderCommand() = default;
    RenderCommand(const RenderCommand&) = delete;
    RenderCommand& operator=(const RenderCommand&) = delete;

    void init(float order, const Mat4& /*modelView*/, uint32_t flags) {
        globalOrder = order;
        noDepthTest = flags & FLAG_NO_DEPTH_TEST;
        is3D = flags & (FLAG_3D | FLAG_NO_DEPTH_TEST);
        if (!is3D) depth = 0;
    }
    /// Neighbours with the same id are drawn together.
    virtual uint32_t getMaterialID() const { return 0; }
    /// Kinds that the renderer doesn't batch draw themselves here.
    virtual void execute() {}

    Type type = Type::UNKNOWN_COMMAND;
    float globalOrder = 0;
    bool transparent = true;  // Counts in 3D.
    bool skipBatching = false;
    bool is3D = false;
    bool noDepthTest = false;
    uint32_t depth = 0;  // From the visiting camera; larger is farther away.

protected:
    explicit RenderCommand(Type type) : type(type) {}
};

}  // namespace engine
