#pragma once

#include <cstdint>
#include <map>
#include <string>

#include "base/RefPtr.h"

namespace engine {

class GLProgram;

/// The programs that effects are drawn with, each compiled when it is first asked for. It also knows the root, the
/// folder under which the names inside effect files lie. Main thread only.
class EffectShaderCache {
public:
    enum class Family { QUADS, RIBBONS };
    /// The bits of a key, each a define of the shaders. Ribbons know PREMULTIPLIED_BLEND alone.
    enum Feature : uint32_t {
        /// The corners are in place already; without it they are turned to the camera.
        TRANSFORM_4_3 = 0x1,
        CHANGE_COLOR = 0x8,
        GRID_ANI = 0x10,
        UV_OFFSET = 0x20,
        MASK_TEX = 0x40,
        /// Vertices have an angle, by which LOCK_MASK turns the mask and LOCK_TEX the picture.
        TRANSFORM_4_3_LOCKMASK = 0x400,
        LOCK_MASK = 0x800,
        LOCK_TEX = 0x1000,
        ALPHA_CULLING = 0x4000,
        PREMULTIPLIED_BLEND = 0x10000,
        Z_REVERSED = 0x20000,
    };
    enum QuadAttribute : unsigned {
        QUAD_POSTEX,
        QUAD_OFFSET,
        QUAD_COLOR,
        QUAD_UV_ANI,
        QUAD_ALPHA_CULLING,
        QUAD_ROTATION
    };
    enum RibbonAttribute : unsigned { RIBBON_POSITION, RIBBON_TEX_COORD, RIBBON_COLOR };

    static EffectShaderCache* getInstance();
    /// The root goes with it.
    static void destroyInstance();

    /// Null when the driver refuses it.
    GLProgram* getGLProgram(Family family, uint32_t key);
    /// Those who draw with a program keep it.
    void clearPrograms();

    /// Empty, or with a "/" at the end.
    const std::string& getEffectResPath() const { return m_ResPath; }
    void setEffectResPath(const std::string& path);

private:
    std::map<std::pair<Family, uint32_t>, RefPtr<GLProgram>> _programs;
    std::string m_ResPath;
};

}  // namespace engine
