#include "postprocess/PostProcessManager.h"

#include <algorithm>

#include "base/log.h"
#include "platform/GLView.h"
#include "renderer/GLStateCache.h"
#include "renderer/Renderer.h"
#include "renderer/gl.h"
#include "scene/Director.h"

namespace engine {

static constexpr char antiAliasingName[] = "AASK_FXAA";

PostProcessManager* PostProcessManager::getInstance() {
    static auto* const instance = new PostProcessManager;
    return instance;
}

PostProcessManager::PostProcessManager() {
    Director::addResetStep(ResetStep::CACHES, [this] { reset(); });
    Director::getInstance()->getRenderer()->postProcess = {
        .renderGlow =
            [](Renderer* renderer) {
                if (Bloom* bloom = getInstance()->getBloom(*renderer)) bloom->renderGlowPass(renderer);
            },
        .beginRender = [](Renderer* renderer) { return getInstance()->prepareFrame(renderer); },
        .endRender = [](Renderer* renderer) { getInstance()->applyEffects(renderer); },
        .forgetCommands = [] { getInstance()->forgetCommands(); },
    };
}

// --- On and off ---

template <typename Effect>
static Effect& enable(RefPtr<Effect>& effect) {
    if (!effect) effect = RefPtr<Effect>::adopt(new Effect);
    effect->enabled = true;
    return *effect;
}

template <typename Effect>
static void disable(RefPtr<Effect>& effect, bool clean) {
    if (effect) effect->enabled = false;
    if (clean) effect = nullptr;
}

void PostProcessManager::enableBloomEffect(unsigned downScale, float radius, float sigma, float amount) {
    enable(_bloom).setup(downScale, radius, sigma, amount);
}
void PostProcessManager::disableBloomEffect(bool clean) {
    disable(_bloom, clean);
}

void PostProcessManager::enableRefractEffect(float offset) {
    enable(_refraction).setup(offset);
}
void PostProcessManager::disableRefractEffect(bool clean) {
    disable(_refraction, clean);
}

void PostProcessManager::enableRadialBlurEffect(uint16_t cameraMask, const Vec2& center, float sampleDistance,
                                                float sampleStrength) {
    enable(_radialBlur).setup(cameraMask, center, sampleDistance, sampleStrength);
}
void PostProcessManager::disableRadialBlurEffect(bool clean) {
    disable(_radialBlur, clean);
}

void PostProcessManager::enableFxaaEffect(uint16_t cameraMask) {
    logError("EnableFXAA only support win32!");
    GLProgramState* state = createAntiAliasingState();
    if (!state) return;
    // Asked at every draw, since the window may be resized.
    state->setUniformCallback("u_rtSize", [this](GLProgram* program, const Uniform* uniform) {
        program->setUniformLocationWith2f(uniform->location, static_cast<float>(_viewport[2]),
                                          static_cast<float>(_viewport[3]));
    });
    enableCustomEffect(antiAliasingName, state, cameraMask);
}
void PostProcessManager::disableFxaaEffect(bool clean) {
    disableCustomEffect(antiAliasingName, clean);
}

void PostProcessManager::enableCustomEffect(const std::string& name, GLProgramState* state, uint16_t cameraMask) {
    if (!state) return;
    if (!state->getGLProgram()->getProgram()) return logError("ERROR: the effect %s needs a program", name.c_str());
    const auto known = std::ranges::find(_customEffects, name, &NamedEffect::name);
    NamedEffect& named = known != _customEffects.end() ? *known : _customEffects.emplace_back(NamedEffect{name, {}});
    enable(named.effect).setProgramState(state, cameraMask);
}

void PostProcessManager::disableCustomEffect(const std::string& name, bool clean) {
    const auto named = std::ranges::find(_customEffects, name, &NamedEffect::name);
    if (named == _customEffects.end()) return;
    named->effect->enabled = false;
    if (clean) _customEffects.erase(named);
}

void PostProcessManager::purgeUnused() {
    const auto dropIfDisabled = [](auto& effect) {
        if (effect && !effect->enabled) effect = nullptr;
    };
    dropIfDisabled(_bloom);
    dropIfDisabled(_refraction);
    dropIfDisabled(_radialBlur);
    std::erase_if(_customEffects, [](const NamedEffect& named) { return !named.effect->enabled; });
    _pool.clear();
}

void PostProcessManager::reset() {
    _bloom = nullptr;
    _refraction = nullptr;
    _radialBlur = nullptr;
    _customEffects.clear();
    _pool.clear();
}

// --- A camera's pass ---

static bool takesPart(const PostProcess* effect) {
    return effect && effect->enabled && effect->isUsable();
}

static bool drawsCameraPicture(const Renderer& renderer) {
    return Camera::getVisitingCamera() && !renderer.renderingGlobalEffects && !renderer.isTransientMode();
}

Bloom* PostProcessManager::getBloom(const Renderer& renderer) const {
    return takesPart(_bloom) && drawsCameraPicture(renderer) ? _bloom.get() : nullptr;
}

Refraction* PostProcessManager::getRefraction(const Renderer& renderer) const {
    return takesPart(_refraction) && drawsCameraPicture(renderer) ? _refraction.get() : nullptr;
}

void PostProcessManager::forgetCommands() {
    if (_bloom) _bloom->forgetCommands();
    if (_refraction) _refraction->forgetCommands();
}

bool PostProcessManager::prepareFrame(Renderer* renderer) {
    if (!drawsCameraPicture(*renderer)) return false;
    _chain.clear();
    const auto offerPicture = [this](PostProcess* effect) {
        if (takesPart(effect) && effect->prepare(*Camera::getVisitingCamera())) _chain.push_back(effect);
    };
    offerPicture(_refraction);
    offerPicture(_radialBlur);
    for (const NamedEffect& named : _customEffects) offerPicture(named.effect);

    if (!_chain.empty()) beginCapture(renderer);
    return _current || (_bloom && _bloom->hasGlow());
}

/// Scissor rectangles are in the window's points, but the texture begins where the camera's viewport does.
static Renderer::ScissorMapping scissorWithin(const int (&viewport)[4]) {
    const Camera::Viewport window = Camera::getDefaultViewport();
    const Size& points = Director::getInstance()->getWinSize();
    const float scaleX = window.width / points.width, scaleY = window.height / points.height;
    return {.active = true,
            .scaleX = scaleX,
            .scaleY = scaleY,
            .originX = (static_cast<float>(viewport[0]) - window.left) / scaleX,
            .originY = (static_cast<float>(viewport[1]) - window.bottom) / scaleY};
}

void PostProcessManager::beginCapture(Renderer* renderer) {
    glGetIntegerv(GL_VIEWPORT, _viewport);
    _current = acquireFboTexture(nullptr);
    if (!_current) return;
    _outerScissor = std::exchange(renderer->renderTextureScissor, scissorWithin(_viewport));
    _outerPremultiplied = GLStateCache::setTargetPremultiplied(true);
    _current->beginWithClear(true);
}

void PostProcessManager::applyEffects(Renderer* renderer) {
    if (_bloom) _bloom->addGlow(renderer);
    if (!_current) return;

    for (PostProcess* effect : _chain) {
        FboTexture& picture = *_current;
        picture.end();
        _current = effect == _chain.back() ? nullptr : acquireFboTexture(&picture);
        if (_current) _current->beginWithClear(true);
        effect->apply(renderer, picture);
        if (!_current) break;
    }
    GLStateCache::setTargetPremultiplied(_outerPremultiplied);
    renderer->renderTextureScissor = _outerScissor;
}

FboTexture* PostProcessManager::acquireFboTexture(const FboTexture* inUse) {
    const auto width = static_cast<unsigned>(_viewport[2]), height = static_cast<unsigned>(_viewport[3]);
    const unsigned frame = Director::getInstance()->getTotalFrames();
    for (FboPoolEntry& entry : _pool) {
        if (entry.texture == inUse || !entry.texture->hasSizeInPixels(width, height)) continue;
        entry.lastFrame = frame;
        return entry.texture;
    }

    // Those that no camera had in this frame or the last are of a size that the window had before.
    std::erase_if(_pool, [frame](const FboPoolEntry& entry) { return frame - entry.lastFrame > 1; });
    const auto texture = RefPtr<FboTexture>::adopt(new FboTexture);
    if (!texture->initWithPixels(width, height, true)) {
        log("ERROR:can not init fbo0");
        return nullptr;
    }
    texture->setAdjustViewport(true);
    _pool.push_back({texture, frame});
    return texture;
}

}  // namespace engine
