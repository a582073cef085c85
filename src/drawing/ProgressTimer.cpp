#include "drawing/ProgressTimer.h"

#include <algorithm>
#include <cfloat>
#include <cmath>
#include <utility>

#include "base/autoreleased.h"
#include "renderer/programs/GLProgramState.h"
#include "renderer/textures/Texture2D.h"
#include "scene/frameCommand.h"
#include "sprites/Sprite.h"

namespace engine {

static bool hasPicture(Sprite* sprite) {
    return sprite && sprite->getResState() == RES_READY;
}

static bool isFromETC(const Sprite* sprite) {
    return sprite && sprite->getTexture() && sprite->getTexture()->isFromETC();
}

ProgressTimer::~ProgressTimer() = default;

ProgressTimer* ProgressTimer::create(Sprite* sprite) {
    return autoreleased(new ProgressTimer, &ProgressTimer::initWithSprite, sprite);
}

bool ProgressTimer::initWithSprite(Sprite* sprite) {
    setAnchorPoint({0.5f, 0.5f});
    _percentage = 0;
    _type = Type::RADIAL;
    _reverse = false;
    _midpoint = {0.5f, 0.5f};
    _barChangeRate = {1, 1};
    _geometryDirty = true;
    setSprite(sprite);
    setDefaultProgram();
    _resState = hasPicture(sprite) ? RES_READY : RES_LOADING;
    return true;
}

// --- What it shows ---

void ProgressTimer::setSprite(Sprite* sprite) {
    if (_sprite == sprite) return;
    const bool needsOtherProgram = isFromETC(sprite) != isFromETC(_sprite);
    _sprite = sprite;
    if (!hasPicture(sprite)) _resState = RES_LOADING;
    setContentSize(sprite ? sprite->getContentSize() : Size::ZERO);
    if (needsOtherProgram) setDefaultProgram();
    _geometryDirty = true;
}

void ProgressTimer::setDefaultProgram() {
    setGLProgramState(GLProgramState::getOrCreateForPictures(isFromETC(_sprite)));
}

void ProgressTimer::followSprite() {
    if (!_sprite) return;
    _sprite->checkAsyncTextureLoaded();
    const auto state = static_cast<ResState>(_sprite->getResState());
    if (_resState == state) return;
    _resState = state;
    if (_resState != RES_LOADING && isAsyncEnabled()) executeRefAsyncCallback();
    if (_resState != RES_READY) return;
    setContentSize(_sprite->getContentSize());
    setDefaultProgram();
    _geometryDirty = true;
}

void ProgressTimer::setPercentage(float percentage) {
    if (_percentage == percentage) return;
    _percentage = std::clamp(percentage, 0.0f, 100.0f);
    _geometryDirty = true;
}

void ProgressTimer::setType(Type type) {
    if (_type == type) return;
    _type = type;
    _geometryDirty = true;
}

void ProgressTimer::setReverseProgress(bool reverse) {
    if (_reverse == reverse) return;
    _reverse = reverse;
    _geometryDirty = true;
}

void ProgressTimer::setMidpoint(const Vec2& midpoint) {
    _midpoint = {std::clamp(midpoint.x, 0.0f, 1.0f), std::clamp(midpoint.y, 0.0f, 1.0f)};
}

// --- What it shares with the sprite ---

/// For what the sprite hands on to its children. The timer may be among them, and must not pass it back.
template <typename Function>
void ProgressTimer::passToSprite(Function pass) {
    if (!_sprite || std::exchange(_passing, true)) return;
    pass();
    _passing = false;
}

uint8_t ProgressTimer::getOpacity() const {
    return _sprite ? _sprite->getOpacity() : Node::getOpacity();
}

void ProgressTimer::setOpacity(uint8_t opacity) {
    if (!_sprite) return;
    _sprite->setOpacity(opacity);
    updateColor();
}

const Color3B& ProgressTimer::getColor() const {
    return _sprite ? _sprite->getColor() : Node::getColor();
}

void ProgressTimer::setColor(const Color3B& color) {
    if (!_sprite) return;
    _sprite->setColor(color);
    updateColor();
}

void ProgressTimer::setGlobalZOrder(float z) {
    Node::setGlobalZOrder(z);
    if (_sprite) _sprite->setGlobalZOrder(z);
}

void ProgressTimer::setCameraMask(unsigned short mask, bool applyChildren) {
    Node::setCameraMask(mask, applyChildren);
    passToSprite([&] { _sprite->setCameraMask(mask, true); });
}

void ProgressTimer::setCameraDepthKey(uint32_t key, bool recursive) {
    Node::setCameraDepthKey(key, recursive);
    if (_sprite) _sprite->setCameraDepthKey(key, false);
}

void ProgressTimer::updateColor() {
    if (!_sprite) return;
    passToSprite([&] {
        _sprite->updateDisplayedColor(_displayedColor);
        _sprite->updateDisplayedOpacity(_displayedOpacity);
    });
    const Color4B color = _sprite->getPolygonInfo().triangles.verts->color;
    for (TexturedVertex& vertex : _vertices) vertex.color = color;
    _triangles.verticesChanged = true;
}

// --- Geometry. Points are fractions of the sprite's size ---

void ProgressTimer::setVertex(int index, const Vec2& point) {
    const TexturedQuad& quad = _sprite->getQuad();
    const auto between = [](float from, float to, float part) { return from * (1 - part) + to * part; };
    const TexturedVertex &low = quad.bottomLeft, &high = quad.topRight;
    const bool turned = _sprite->isTextureRectRotated();
    TexturedVertex& vertex = _vertices[index];
    vertex.position = {between(low.position.x, high.position.x, point.x),
                       between(low.position.y, high.position.y, point.y), 0};
    vertex.texCoords = {between(low.texCoords.x, high.texCoords.x, turned ? point.y : point.x),
                        between(low.texCoords.y, high.texCoords.y, turned ? point.x : point.y)};
}

/// Finds where the sweep has arrived on the sprite's edge; returns how many corners it has passed. It begins above the
/// midpoint.
int ProgressTimer::sweep(Vec2& end) const {
    const float part = _percentage / 100;
    end = {_midpoint.x, 1};
    if (part == 0) return 0;
    if (part == 1) return 4;

    const float angle = part * 6.2831855f;
    const Vec2 way(_reverse ? -std::sin(angle) : std::sin(angle), std::cos(angle));
    const auto stepsToEdge = [](float from, float step) {
        return step > 0 ? (1 - from) / step : step < 0 ? -from / step : FLT_MAX;
    };
    const float toSide = stepsToEdge(_midpoint.x, way.x), toTopOrBottom = stepsToEdge(_midpoint.y, way.y);
    end = _midpoint + way * std::min(toSide, toTopOrBottom);
    if (toSide < toTopOrBottom) return part < 0.5f ? 1 : 3;
    if (way.y < 0) return 2;
    return part < 0.5f ? 0 : 4;
}

void ProgressTimer::updateRadial() {
    static constexpr Vec2 corners[] = {{1, 1}, {1, 0}, {0, 0}, {0, 1}};  // Clockwise.
    Vec2 end;
    const int passed = sweep(end);
    std::array<Vec2, 6> edge;
    int count = 0;
    edge[count++] = {_midpoint.x, 1};
    for (int i = 0; i < passed; ++i) edge[count++] = {_reverse ? 1 - corners[i].x : corners[i].x, corners[i].y};
    edge[count++] = end;

    // A fan whose triangles run counter-clockwise.
    static constexpr uint16_t fan[] = {0, 1, 2, 0, 2, 3, 0, 3, 4, 0, 4, 5, 0, 5, 6};
    if (!_reverse) std::reverse(edge.begin(), edge.begin() + count);
    setVertex(0, _midpoint);
    for (int i = 0; i < count; ++i) setVertex(i + 1, edge[i]);
    _triangles = {.verts = _vertices.data(), .indices = fan, .vertCount = count + 1, .indexCount = (count - 1) * 3};
}

void ProgressTimer::updateBar() {
    // The range that the bar covers, pushed back inside where it would stand out.
    const auto range = [this](float midpoint, float rate) {
        const float half = ((1 - rate) + _percentage / 100 * rate) * 0.5f;
        float low = midpoint - half, high = midpoint + half;
        if (low < 0) {
            high -= low;
            low = 0;
        }
        if (high > 1) {
            low -= high - 1;
            high = 1;
        }
        return Vec2(low, high);
    };
    const Vec2 x = range(_midpoint.x, _barChangeRate.x), y = range(_midpoint.y, _barChangeRate.y);
    int count = 0;
    const auto addSide = [&](float at, float low, float high) {
        setVertex(count++, {at, high});
        setVertex(count++, {at, low});
    };
    if (_reverse) addSide(0, 0, 1);
    addSide(x.x, y.x, y.y);
    addSide(x.y, y.x, y.y);
    if (_reverse) addSide(1, 0, 1);
    _triangles = {.verts = _vertices.data(), .indices = quadIndices(), .vertCount = count, .indexCount = count / 4 * 6};
}

// --- Drawing ---

void ProgressTimer::visit(Renderer* renderer, const Mat4& parentTransform, uint32_t parentFlags) {
    followSprite();
    Node::visit(renderer, parentTransform, parentFlags);
}

void ProgressTimer::draw(Renderer* renderer, const Mat4& transform, uint32_t flags) {
    if (flags & FLAGS_DIRTY_MASK) _command.setTransformChanged();
    if (_resState != RES_READY) return;
    if (_geometryDirty) {
        _type == Type::BAR ? updateBar() : updateRadial();
        updateColor();
        _geometryDirty = false;
    }
    TrianglesCommand& command = frameCommand(*renderer, _command, *this, flags);
    command.init(_globalZOrder, _sprite->getTexture()->getName(), _glProgramState, _sprite->getBlendFunc(), _triangles,
                 transform, flags);
    if (&command == &_command) _triangles.verticesChanged = false;
    renderer->addCommand(&command);
}

}  // namespace engine
