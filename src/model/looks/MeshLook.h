#pragma once

#include <optional>

#include "math/BlendFunc.h"
#include "math/Mat4.h"
#include "math/Vec2.h"
#include "math/Vec4.h"
#include "model/files/ModelFile.h"
#include "model/looks/ShaderCodeContainer.h"
#include "renderer/textures/TextureCube.h"

namespace engine {

/// A picture laid over a mesh, which is drawn once more for it.
struct MeshOverlay {
    RefPtr<Texture2D> texture;
    /// Where its alpha is below the threshold the overlay is left out. May be null.
    RefPtr<Texture2D> cullTexture;
    BlendFunc blend = BlendFunc::ALPHA_NON_PREMULTIPLIED;
    /// The normal as the camera sees it chooses the place in the picture.
    bool useNormals = false;
};

/// All that can be set of how one mesh of one model looks. Sides and wraps are GL enums.
struct MeshLook {
    /// Is added after the light.
    struct Emission {
        Vec3 color;
        RefPtr<Texture2D> texture;  // Null: white.
        TextureSampling sampling;
    };
    struct Specular {
        bool enabled = false;
        float intensity = 1;
        float power = 32;
        RefPtr<Texture2D> texture;
    };
    struct Environment {
        RefPtr<TextureCube> cube;  // Null: off.
        RefPtr<Texture2D> reflectTexture;
        float mix = 0.5f;
    };
    struct SecondUV {
        RefPtr<Texture2D> texture;  // Null: off.
        Vec3 tint{1, 1, 1};
        float strength = 1;
    };
    struct Flow {
        Vec2 speed;
        RefPtr<Texture2D> texture;  // Null: the diffuse picture scrolls.
        RefPtr<Texture2D> mask;
        bool adds = true;
        bool secondCoords = false;
    };
    struct Outline {
        Color4B color;
        float width = 0;
        bool depthTest = true;
        bool keepDisplayWidth = false;
        bool innerContours = true;
    };
    struct Palette {
        RefPtr<Texture2D> texture;  // Null: the whole picture is of the red group.
        Vec4 area;
        Mat4 red, green, blue;
        int mode = 0;
        float bloom = 1;
    };
    struct OverlayParams {
        Vec4 color = Vec4::ONE;
        Vec4 scaleAndOffset{1, 1, 0, 0};
        float alphaThreshold = 0;
    };

    bool visible = true;
    Vec4 color = Vec4::ONE;
    RefPtr<Texture2D> texture;  // Null: white.
    TextureSampling sampling;
    Emission emission;

    bool transparent = false;
    std::optional<BlendFunc> blend;  // Without one: the usual blend, while it is transparent.
    bool depthTest = true;
    std::optional<bool> depthWrite;  // Without one: while it isn't transparent.
    bool cullFace = true;
    unsigned cullFaceSide = 0x405;
    bool alphaTest = false;
    float alphaCutoff = 0.5f;
    bool drawLine = false;
    bool priorDraw = false;
    uint8_t secondDrawOrder = 0;

    bool excludedFromLight = false;
    bool fog = false;
    Specular specular;
    RefPtr<Texture2D> normalTexture;  // Null: off.
    Environment environment;
    SecondUV secondUV;
    std::optional<Flow> flow;
    std::optional<Outline> outline;
    std::optional<Palette> palette;
    std::optional<MeshOverlay> overlay;
    OverlayParams overlayParams;

    bool bloom = false;
    RefPtr<Texture2D> bloomMap;
    bool bloomMask = false;

    RefPtr<ShaderCodeContainer> shaderCode;
    /// Draws the mesh in place of the engine's own program.
    RefPtr<GLProgramState> customEffect;
};

}  // namespace engine
