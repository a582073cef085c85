#pragma once

#include <cstdint>
#include <functional>
#include <vector>

#include "base/RefPtr.h"
#include "math/Vec4.h"
#include "renderer/textures/Texture2D.h"
#include "support/GLTest.h"

/// Draws into a picture of 16 x 16 pixels, with (0, 0) at the bottom left; the projection makes a unit a pixel.
class DrawTest : public GLTest {
protected:
    static constexpr int size = 16;

    void SetUp() override;
    /// After every test the engine's picture of GL must be that of GL.
    void TearDown() override;

    /// One colour for each pixel, 0xRRGGBBAA, the bottom row first. Not smoothed.
    static engine::RefPtr<engine::Texture2D> makeTexture(int width, int height, const std::vector<uint32_t>& pixels);
    /// A quad from (0, 0), bound as position, colour and texture coordinates. `prepare` is called before the draw.
    static void drawQuad(float width, float height, const engine::Vec4& color, const std::function<void()>& prepare);
    static void clear();
    static engine::Vec4 pixel(int x, int y);
};

inline const engine::Vec4 none(0, 0, 0, 0), red(1, 0, 0, 1), green(0, 1, 0, 1), blue(0, 0, 1, 1);

/// Equal as far as eight bits a channel can tell.
testing::AssertionResult sameColor(const engine::Vec4& actual, const engine::Vec4& expected);
