#pragma once

#include <vector>

#include "math/BlendFunc.h"
#include "renderer/commands/CustomCommand.h"
#include "scene/Node.h"

namespace engine {

class Texture2D;

/// A ribbon that fades behind two moving nodes, such as the base and the tip of a blade. It lies in world space.
class MotionStreak3D : public Node {
public:
    /// `fade` is how many seconds a piece lasts, `minimumSegment` how far the start node must move for a new one (-1
    /// is 3). Null without both nodes or without a fade time.
    static MotionStreak3D* create(Node* startNode, Node* endNode, const Color3B& color, Texture2D* texture, float fade,
                                  float minimumSegment);
    static MotionStreak3D* createWithTextureFile(Node* startNode, Node* endNode, const Color3B& color,
                                                 const std::string& file, float fade, float minimumSegment);
    ~MotionStreak3D() override;

    void start() { _emitting = true; }
    /// Without `clear` what is there fades, and a later start isn't joined to it.
    void stop(bool clear);
    void reset();
    /// Also what is there already.
    void tintWithColor(const Color3B& color);
    size_t getPairCount() const { return _pairs.size(); }

    void setTexture(Texture2D* texture);
    Texture2D* getTexture() const { return _texture; }
    void setBlendFunc(const BlendFunc& blendFunc) { _blendFunc = blendFunc; }
    const BlendFunc& getBlendFunc() const { return _blendFunc; }

    // Its age alone makes a piece transparent.
    uint8_t getOpacity() const override { return 0; }
    void setOpacity(uint8_t) override {}

    void update(float dt) override;
    void cleanup() override;
    void visit(Renderer* renderer, const Mat4& parentTransform, uint32_t parentFlags) override;
    void draw(Renderer* renderer, const Mat4& transform, uint32_t flags) override;

private:
    struct Vertex {
        Vec3 position;
        Color4B color;
        float u, v;
    };
    /// A cross-section of the ribbon.
    struct Pair {
        Vertex start, end;
    };

    bool initWithFade(Node* startNode, Node* endNode, const Color3B& color, Texture2D* texture, float fade,
                      float minimumSegment);
    /// Returns whether the break that `stop` asked for was made.
    bool fade(float dt);
    void grow(bool transparent);
    void append(const Vec3& start, const Vec3& end, bool transparent);
    void onDraw() const;

    RefPtr<Node> _startNode, _endNode;  // held until the clean-up, since one of them may be an ancestor
    RefPtr<Texture2D> _texture;
    BlendFunc _blendFunc = BlendFunc::ALPHA_NON_PREMULTIPLIED;
    float _fadeDelta = 0;  // life a second
    float _minimumSegment = 0;
    size_t _capacity = 0;
    std::vector<Pair> _pairs;   // the oldest first
    std::vector<float> _lives;  // of each pair, from 1 down to 0
    bool _emitting = false;
    bool _breakPending = false;
    CustomCommand _command;
};

}  // namespace engine
