#pragma once

#include <gmock/gmock.h>

#include <string>
#include <vector>

#include "effect/Effect3D.h"
#include "effect/emitters/CEmitter.h"
#include "scene/Scene.h"
#include "support/GLTest.h"

/// A black scene of 128 x 128 points, in which time passes only by step(). The root has the picture "tex/white" and
/// the style "plain".
class EffectTest : public GLTest {
protected:
    using Records = std::vector<std::string>;
    static constexpr int size = 128;

    void SetUp() override;
    void TearDown() override;

    /// A count, then the records.
    static std::string block(const Records& records);
    /// One unit that lives for two seconds, unless the records say otherwise.
    static std::string emitter(int type, Records records, const Records& timeline = {},
                               const std::string& file = "tex white");
    static std::string file(const Records& emitters) { return "6 1 box_acjhqx7 40 40 40 20 20 20 " + block(emitters); }
    /// Writes a file under the root and gives its path.
    std::string write(const std::string& name, const std::string& content) const;

    /// In the middle of the scene, and drawn once, so that it moves with the next step.
    engine::Effect3D* play(const std::string& text, bool reversed = true);
    engine::Effect3D* add(engine::Effect3D* effect);
    /// Loads in the background, and steps until that has ended.
    engine::Effect3D* playInBackground(const std::string& path);
    /// Frames of one step each.
    void step(int count = 1);
    void draw();

    static const engine::CEffectUnitPool& poolOf(engine::Effect3D* effect, int index = 0) {
        return effect->getEffect().getEmitters().at(index)->getPool();
    }
    /// From the lower left corner, as 0xRRGGBB.
    static uint32_t at(int x, int y);
    /// Left, bottom, width and height of all that isn't black.
    static std::vector<int> litArea();
    /// What is logged meanwhile.
    static std::string logOf(const std::function<void()>& action);

    static inline const std::string red = "color_egowrz6 255 255 0 0 255 255 0 0";
    engine::Director* director = nullptr;
    engine::Scene* scene = nullptr;
    std::string root;
};

MATCHER_P(IsNear, expected, "") {
    *result_listener << arg.x << ", " << arg.y << ", " << arg.z;
    return arg.distance(expected) < 0.01f;
}
