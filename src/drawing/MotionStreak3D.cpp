#include "drawing/MotionStreak3D.h"

#include <algorithm>
#include <cmath>

#include "base/autoreleased.h"
#include "base/log.h"
#include "renderer/GLStateCache.h"
#include "renderer/gl.h"
#include "renderer/glCheck.h"
#include "renderer/programs/GLProgramState.h"
#include "renderer/programs/ProgramKey.h"
#include "renderer/textures/TextureCache.h"
#include "scene/Director.h"
#include "scene/frameCommand.h"

namespace engine {

static constexpr float mostPairs = 4096;
/// So many of the oldest pairs go early when the ribbon is nearly full.
static constexpr size_t reserve = 4;

MotionStreak3D::~MotionStreak3D() = default;

MotionStreak3D* MotionStreak3D::create(Node* startNode, Node* endNode, const Color3B& color, Texture2D* texture,
                                       float fade, float minimumSegment) {
    return autoreleased(new MotionStreak3D, &MotionStreak3D::initWithFade, startNode, endNode, color, texture, fade,
                        minimumSegment);
}

MotionStreak3D* MotionStreak3D::createWithTextureFile(Node* startNode, Node* endNode, const Color3B& color,
                                                      const std::string& file, float fade, float minimumSegment) {
    return create(startNode, endNode, color, TextureCache::getInstance()->addImage(file), fade, minimumSegment);
}

bool MotionStreak3D::initWithFade(Node* startNode, Node* endNode, const Color3B& color, Texture2D* texture, float fade,
                                  float minimumSegment) {
    if (!startNode || !endNode || !(fade > 0)) {
        logError("ERROR:Motion Streak has not pass a valid param.");
        return false;
    }
    _startNode = startNode;
    _endNode = endNode;
    ignoreAnchorPointForPosition(true);
    _minimumSegment = minimumSegment == -1 ? 3 : std::abs(minimumSegment);
    _fadeDelta = 1 / fade;
    const auto frames = static_cast<float>(fade / _director->getAnimationInterval());
    _capacity = static_cast<size_t>(std::min(mostPairs, frames + 2.001f));  // A whole number must not be cut short.
    _pairs.reserve(_capacity);
    _lives.reserve(_capacity);
    setGLProgramState(GLProgramState::getOrCreateWithGLProgramName(ProgramKey::POSITION_TEXTURE_COLOR));
    setTexture(texture);
    setColor(color);
    scheduleUpdate();
    return true;
}

void MotionStreak3D::cleanup() {
    Node::cleanup();
    _startNode = _endNode = nullptr;
}

void MotionStreak3D::stop(bool clear) {
    _emitting = false;
    if (clear) return reset();
    _breakPending = true;
}

void MotionStreak3D::reset() {
    _pairs.clear();
    _lives.clear();
}

void MotionStreak3D::tintWithColor(const Color3B& color) {
    setColor(color);
    for (Pair& pair : _pairs) pair.start.color = pair.end.color = {color.r, color.g, color.b, pair.start.color.a};
}

void MotionStreak3D::setTexture(Texture2D* texture) {
    if (_texture == texture) return;
    if (texture && texture->hasPremultipliedAlpha()) _blendFunc = BlendFunc::ALPHA_PREMULTIPLIED;
    _texture = texture;
}

// --- Its life ---

void MotionStreak3D::update(float dt) {
    const bool broken = fade(dt);
    if (_emitting && _startNode && _pairs.size() < _capacity) grow(broken);
    for (size_t i = 0; i < _pairs.size(); ++i) {
        _pairs[i].start.v = _pairs[i].end.v = static_cast<float>(i) / static_cast<float>(_pairs.size());
    }
}

bool MotionStreak3D::fade(float dt) {
    if (_capacity >= reserve && _pairs.size() > _capacity - reserve) {
        std::fill_n(_lives.begin(), std::min(reserve, _lives.size()), 0.0f);
    }
    for (float& life : _lives) life -= dt * _fadeDelta;
    const auto dead = std::ranges::find_if(_lives, [](float life) { return life > 0; }) - _lives.begin();
    _lives.erase(_lives.begin(), _lives.begin() + dead);
    _pairs.erase(_pairs.begin(), _pairs.begin() + dead);

    for (size_t i = 0; i < _pairs.size(); ++i) {
        // A pair that was made transparent ends or begins a trail, and stays so.
        if (_pairs[i].start.color.a == 0) continue;
        _pairs[i].start.color.a = _pairs[i].end.color.a = static_cast<uint8_t>(std::min(_lives[i], 1.0f) * 255);
    }
    if (!_breakPending || !_emitting) return false;
    if (!_pairs.empty()) _pairs.back().start.color.a = _pairs.back().end.color.a = 0;
    return true;
}

static Vec3 worldPosition(const Node& node) {
    const Mat4 transform = node.getNodeToWorldTransform();
    return {transform.m[12], transform.m[13], transform.m[14]};
}

namespace {

/// Leaves an edge's last point in the direction that the edge had, and bends towards a goal.
struct EdgeCurve {
    EdgeCurve(const Vec3& before, const Vec3& last, const Vec3& goal, size_t steps)
        : point(last), direction(last - before), step((goal - last) * (1 / static_cast<float>(steps))) {}

    const Vec3& next() {
        direction = (direction.getNormalized() * step.length() + step) * 0.5f;
        return point += direction;
    }

    Vec3 point, direction, step;
};

}  // namespace

void MotionStreak3D::grow(bool transparent) {
    const Vec3 start = worldPosition(*_startNode), end = worldPosition(*_endNode);
    const size_t present = _pairs.size();
    const float distance = present ? start.distance(_pairs.back().start.position) : _minimumSegment;
    if (!(distance >= _minimumSegment)) return;

    if (present > 1 && _minimumSegment > 0) {
        const auto room = static_cast<float>(_capacity - present);
        const auto count = static_cast<size_t>(std::min(distance / _minimumSegment, room));
        const Pair before = _pairs[present - 2], last = _pairs[present - 1];
        EdgeCurve startEdge(before.start.position, last.start.position, start, count);
        EdgeCurve endEdge(before.end.position, last.end.position, end, count);
        for (size_t i = 1; i < count; ++i) append(startEdge.next(), endEdge.next(), transparent);
    }
    append(start, end, transparent);
    _breakPending = false;
}

void MotionStreak3D::append(const Vec3& start, const Vec3& end, bool transparent) {
    const Color4B color(_displayedColor.r, _displayedColor.g, _displayedColor.b, transparent ? 0 : 255);
    _pairs.push_back({{start, color, 0, 0}, {end, color, 1, 0}});
    _lives.push_back(1);
}

// --- Drawing ---

void MotionStreak3D::visit(Renderer* renderer, const Mat4& parentTransform, uint32_t parentFlags) {
    Node::visit(renderer, parentTransform,
                parentFlags | (isNoDepthTest() ? RenderCommand::FLAG_NO_DEPTH_TEST : RenderCommand::FLAG_3D));
}

void MotionStreak3D::draw(Renderer* renderer, const Mat4& transform, uint32_t flags) {
    if (_pairs.size() < 2 || !_texture) return;
    CustomCommand& command = frameCommand(*renderer, _command, *this, flags);
    command.init(_globalZOrder, transform, flags);
    command.func = [this] { onDraw(); };
    renderer->addCommand(&command);
}

void MotionStreak3D::onDraw() const {
    if (_pairs.size() < 2 || !_texture) return;  // A script may have changed it since a render texture's visit.
    const bool culled = GLStateCache::get(DrawSetting::CULL_FACE);
    GLStateCache::set(DrawSetting::CULL_FACE, false);
    _glProgramState->applyGLProgram(Mat4::IDENTITY);
    _glProgramState->applyUniforms();
    GLStateCache::blendFunc(_blendFunc.src, _blendFunc.dst);
    GLStateCache::bindTexture2D(_texture->getName());

    // Premultiplied blending adds the colour whatever the alpha, so there the colour has to fade itself.
    static std::vector<Pair> premultiplied;
    const Pair* pairs = _pairs.data();
    if (_blendFunc == BlendFunc::ALPHA_PREMULTIPLIED) {
        premultiplied = _pairs;
        for (Pair& pair : premultiplied) {
            Color4B& color = pair.start.color;
            for (uint8_t* part : {&color.r, &color.g, &color.b}) *part = static_cast<uint8_t>(*part * color.a / 255);
            pair.end.color = color;
        }
        pairs = premultiplied.data();
    }

    const Vertex& first = pairs->start;
    GLStateCache::enableVertexAttribs(GLProgram::MASK_POSITION_COLOR_TEX_COORD);
    glBindBuffer(GL_ARRAY_BUFFER, 0);
    glVertexAttribPointer(GLProgram::SLOT_POSITION, 3, GL_FLOAT, GL_FALSE, sizeof first, &first.position);
    glVertexAttribPointer(GLProgram::SLOT_COLOR, 4, GL_UNSIGNED_BYTE, GL_TRUE, sizeof first, &first.color);
    glVertexAttribPointer(GLProgram::SLOT_TEX_COORD, 2, GL_FLOAT, GL_FALSE, sizeof first, &first.u);
    glDrawArrays(GL_TRIANGLE_STRIP, 0, static_cast<int>(_pairs.size() * 2));
    Renderer::getCurrent()->countDraw(_pairs.size() * 2);
    GLStateCache::set(DrawSetting::CULL_FACE, culled);
    checkGLError();
}

}  // namespace engine
