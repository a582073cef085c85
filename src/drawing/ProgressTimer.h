#pragma once

#include <array>

#include "base/ResState.h"
#include "renderer/commands/TrianglesCommand.h"
#include "scene/Node.h"

namespace engine {

class Sprite;

/// Shows the part of a sprite that a percentage tells: a sector that sweeps round a midpoint, or a bar that grows from
/// it. The sprite isn't a child, but it has the colour and opacity that the timer is given.
///
/// A new midpoint or rate of change shows with the next change of the percentage.
class ProgressTimer : public Node {
public:
    enum class Type { RADIAL, BAR };

    /// Null gives a timer that shows nothing yet.
    static ProgressTimer* create(Sprite* sprite);
    /// Back to an empty radial timer.
    bool initWithSprite(Sprite* sprite);

    /// The sprite's, as of the last visit: 0 loading, 2 ready, 3 failed.
    int getResState() const override { return _sprite ? _resState : Node::getResState(); }

    void setSprite(Sprite* sprite);
    Sprite* getSprite() const { return _sprite; }
    /// From 0 to 100.
    void setPercentage(float percentage);
    float getPercentage() const { return _percentage; }
    void setType(Type type);
    Type getType() const { return _type; }
    /// Counter-clockwise; or a bar that shows the sprite's ends and leaves out what it would show otherwise.
    void setReverseProgress(bool reverse);
    bool isReverseDirection() const { return _reverse; }
    /// In fractions of the sprite's size.
    void setMidpoint(const Vec2& midpoint);
    const Vec2& getMidpoint() const { return _midpoint; }
    /// How much of the width and of the height a bar gains on its way to 100.
    void setBarChangeRate(const Vec2& rate) { _barChangeRate = rate; }
    const Vec2& getBarChangeRate() const { return _barChangeRate; }

    // The sprite's.
    uint8_t getOpacity() const override;
    void setOpacity(uint8_t opacity) override;
    const Color3B& getColor() const override;
    void setColor(const Color3B& color) override;
    void setGlobalZOrder(float z) override;
    void setCameraMask(unsigned short mask, bool applyChildren = true) override;
    void setCameraDepthKey(uint32_t key, bool recursive) override;

    void visit(Renderer* renderer, const Mat4& parentTransform, uint32_t parentFlags) override;
    void draw(Renderer* renderer, const Mat4& transform, uint32_t flags) override;

protected:
    ProgressTimer() = default;
    ~ProgressTimer() override;
    void updateColor() override;

private:
    void followSprite();
    template <typename Function>
    void passToSprite(Function pass);
    void setDefaultProgram();
    int sweep(Vec2& end) const;
    void updateRadial();
    void updateBar();
    void setVertex(int index, const Vec2& point);

    RefPtr<Sprite> _sprite;
    ResState _resState = RES_LOADING;
    bool _geometryDirty = true;
    bool _reverse = false;
    bool _passing = false;
    Type _type = Type::RADIAL;
    float _percentage = 0;
    Vec2 _midpoint{0.5f, 0.5f};
    Vec2 _barChangeRate{1, 1};
    std::array<TexturedVertex, 8> _vertices;
    Triangles _triangles;
    TrianglesCommand _command;
};

}  // namespace engine
