#pragma once

#include "drawing/LayerColor.h"

namespace engine {

/// A rectangle whose colour changes from a start to an end along a direction.
class LayerGradient : public LayerColor {
public:
    static LayerGradient* create(const Color4B& start = Color4B::BLACK, const Color4B& end = Color4B::BLACK,
                                 const Vec2& along = {0, -1});
    bool init() override { return initWithColor(Color4B::BLACK, Color4B::BLACK, {0, -1}); }
    bool initWithColor(const Color4B& start, const Color4B& end, const Vec2& along);
    std::string getDescription() const override;

    void setStartColor(const Color3B& color) { setColor(color); }
    const Color3B& getStartColor() const { return _realColor; }
    void setEndColor(const Color3B& color) { change(_endColor, color); }
    const Color3B& getEndColor() const { return _endColor; }
    void setStartOpacity(uint8_t opacity) { change(_startOpacity, opacity); }
    uint8_t getStartOpacity() const { return _startOpacity; }
    void setEndOpacity(uint8_t opacity) { change(_endOpacity, opacity); }
    uint8_t getEndOpacity() const { return _endOpacity; }
    void setVector(const Vec2& along) { change(_along, along); }
    const Vec2& getVector() const { return _along; }
    /// Do the pure colours reach the edges, or only the corners that lie farthest along the direction?
    void setCompressedInterpolation(bool compressed) { change(_compressed, compressed); }
    bool isCompressedInterpolation() const { return _compressed; }

protected:
    void updateColor() override;

private:
    template <typename T>
    void change(T& field, const T& value) {
        field = value;
        updateColor();
    }

    Color3B _endColor;
    uint8_t _startOpacity = 255;
    uint8_t _endOpacity = 255;
    Vec2 _along{0, -1};
    bool _compressed = true;
};

}  // namespace engine
