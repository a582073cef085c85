#include "drawing/LayerGradient.h"

#include <cmath>

#include "base/autoreleased.h"
#include "scene/Director.h"

namespace engine {

LayerGradient* LayerGradient::create(const Color4B& start, const Color4B& end, const Vec2& along) {
    return autoreleased(new LayerGradient, &LayerGradient::initWithColor, start, end, along);
}

bool LayerGradient::initWithColor(const Color4B& start, const Color4B& end, const Vec2& along) {
    _endColor = Color3B(end);
    _endOpacity = end.a;
    _startOpacity = start.a;
    _along = along;
    _compressed = true;
    const Size& size = _director->getWinSize();
    return LayerColor::initWithColor({start.r, start.g, start.b, 255}, size.width, size.height);
}

std::string LayerGradient::getDescription() const {
    return "<LayerGradient | Tag = " + std::to_string(_tag) + ">";
}

void LayerGradient::updateColor() {
    LayerColor::updateColor();
    const float length = std::sqrt(_along.x * _along.x + _along.y * _along.y);
    if (length == 0) return;
    constexpr float root = 1.4142135f;
    Vec2 u = _along * (1 / length);
    if (_compressed) u = u * (root / (std::fabs(u.x) + std::fabs(u.y)));

    const float opacity = static_cast<float>(_displayedOpacity) / 255;
    Color4F start = _colors[0], end(Color4B(_endColor.r, _endColor.g, _endColor.b, 255));
    start.a = static_cast<float>(_startOpacity) * opacity / 255;
    end.a = static_cast<float>(_endOpacity) * opacity / 255;
    const float parts[] = {u.x + u.y, u.y - u.x, u.x - u.y, -u.x - u.y};
    for (int corner = 0; corner < 4; ++corner) {
        const float t = (root + parts[corner]) / (2 * root);
        _colors[corner] = {end.r + (start.r - end.r) * t, end.g + (start.g - end.g) * t, end.b + (start.b - end.b) * t,
                           end.a + (start.a - end.a) * t};
    }
}

}  // namespace engine
