#include "postprocess/Bloom.h"

#include <algorithm>
#include <cmath>

#include "base/log.h"
#include "platform/GLView.h"
#include "postprocess/screenPrograms.h"
#include "renderer/commands/QueueStateGuard.h"
#include "renderer/gl.h"
#include "scene/Director.h"

namespace engine {

static constexpr double faintest = 0.02f;
static constexpr float mostTaps = 65536;

std::vector<Vec2> Bloom::computeOffsetsAndWeights(int count, float sigma) {
    count = std::max(count, 1);
    float spread = static_cast<float>(count) / sigma;
    if (std::abs(spread) < 1e-6f) spread = static_cast<float>(count) * 0.5f;
    const auto gauss = [k = 1 / (2 * spread * spread)](double x) { return std::exp(-x * x * k); };

    std::vector<std::pair<double, double>> taps{{0, 1}};
    double total = 1;
    for (int x = 1; x <= count; x += 2) {
        const double near = gauss(x), far = gauss(x + 1);
        taps.push_back(x == count ? std::pair<double, double>(x, near)
                                  : std::pair(x + far / (near + far), (near + far) * 0.5));
        if (taps.back().second > faintest) total += taps.back().second;
    }
    std::vector<Vec2> kept;
    for (const auto& [offset, weight] : taps) {
        const auto share = static_cast<float>(weight / total);
        if (share > faintest) kept.emplace_back(static_cast<float>(offset), share);
    }
    return kept;
}

// --- Setting up ---

static Size frameSize() {
    const GLView* view = Director::getInstance()->getOpenGLView();
    return view ? view->getFrameSize() : Size::ZERO;
}

bool Bloom::setup(unsigned downScale, float radius, float sigma, float amount) {
    _downScale = downScale;
    _radius = radius > 0 ? radius : 0;
    _sigma = sigma > 1 ? sigma : 1;
    _amount = amount;
    return fitToView();
}

bool Bloom::fitToView() {
    _programState = nullptr;
    _fittedTo = Director::getInstance()->getVisibleSize();
    if (!_fittedFrame.equals(frameSize())) _textures = {};
    _fittedFrame = frameSize();

    const float scale = 1 / ((static_cast<float>(_downScale) + 1) * 2);
    const Size size(_fittedTo.width * scale, _fittedTo.height * scale);
    const float share = _radius / 100;
    const float taps = (1 - share) + share * std::max(size.width, size.height) * 0.25f;
    _offsetsWeights = computeOffsetsAndWeights(taps > 1 ? static_cast<int>(std::min(taps, mostTaps)) : 1, _sigma);
    if (_offsetsWeights.empty()) {
        logError("ERROR:A bloom radius of %g is too wide to be seen", _radius);
        return false;
    }
    if (!_copyState) _copyState = createCopyState();
    if (!_copyState || !makeTextures(size)) return false;

    _programState = createBlurState(_offsetsWeights.size());
    if (!_programState) return false;
    _programState->setUniformVec2v("u_offsetsWeights", static_cast<int>(_offsetsWeights.size()),
                                   _offsetsWeights.data());
    _programState->setUniformVec2("u_texelSize", {1 / size.width, 1 / size.height});
    _textures[0]->setGLProgramState(_programState);
    _textures[1]->setGLProgramState(_programState);
    return true;
}

bool Bloom::makeTextures(const Size& size) {
    if (_textures.back() && size.equals(_texturesSize)) return true;
    static constexpr const char* names[] = {"downScaleFboTex", "_downScaleFboTex2", "_downScaleFboTex3"};
    _textures = {};
    _texturesSize = size;
    for (size_t i = 0; i < _textures.size(); ++i) {
        _textures[i] = FboTexture::create(static_cast<int>(size.width), static_cast<int>(size.height), i == 0);
        if (!_textures[i]) {
            logError("ERROR:can not init %s", names[i]);
            return false;
        }
        _textures[i]->setAdjustViewport(true);
    }
    _textures.back()->setGLProgramState(_copyState);
    _textures.back()->setBlendFunc({GL_CONSTANT_ALPHA, GL_ONE});
    return true;
}

// --- A camera's pass ---

void Bloom::forgetCommands() {
    PostProcess::forgetCommands();
    _maskCommands.clear();
}

void Bloom::renderGlowPass(Renderer* renderer) {
    _hasGlow = false;
    if (_commands.empty()) return;
    const bool fits = _fittedTo.equals(Director::getInstance()->getVisibleSize()) && _fittedFrame.equals(frameSize());
    if (!fits && !fitToView()) return;

    const QueueStateGuard guard;
    _textures[0]->beginWithClear(true);
    drawCommands(*renderer, _maskCommands, true);
    drawCommands(*renderer, _commands, false);
    _textures[0]->end();
    blur(renderer, 0);
    blur(renderer, 1);
    forgetCommands();
    _hasGlow = true;
}

void Bloom::blur(Renderer* renderer, int pass) {
    _programState->setUniformInt("u_drawPass", pass);
    _textures[pass + 1]->beginWithClear(true);
    _textures[pass]->draw(renderer);
    _textures[pass + 1]->end();
}

void Bloom::addGlow(Renderer* renderer) {
    if (!std::exchange(_hasGlow, false)) return;
    glBlendColor(_amount, _amount, _amount, _amount);
    // Light covers nothing: with more alpha a captured picture would dim what earlier cameras drew.
    glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_FALSE);
    _textures.back()->draw(renderer);
    glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
}

}  // namespace engine
