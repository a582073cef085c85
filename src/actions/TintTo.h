#pragma once

#include <cstdint>

#include "actions/ActionInterval.h"
#include "math/Color.h"

namespace engine {

class TintTo : public ActionInterval {
public:
    static TintTo* create(float duration, const Color3B& color) { return makeAction<TintTo>(duration, color); }
    TintTo(float duration, const Color3B& color) : ActionInterval(duration), _to(color) {}

    TintTo* clone() const override { return create(_duration, _to); }
    TintTo* reverse() const override { return nullptr; }
    void startWithTarget(Node* target) override;
    void update(float time) override;

private:
    Color3B _to;
    Color3B _from;
};

class TintBy : public ActionInterval {
public:
    static TintBy* create(float duration, int16_t red, int16_t green, int16_t blue) {
        return makeAction<TintBy>(duration, red, green, blue);
    }
    TintBy(float duration, int16_t red, int16_t green, int16_t blue)
        : ActionInterval(duration), _red(red), _green(green), _blue(blue) {}

    TintBy* clone() const override { return create(_duration, _red, _green, _blue); }
    TintBy* reverse() const override {
        return create(_duration, static_cast<int16_t>(-_red), static_cast<int16_t>(-_green),
                      static_cast<int16_t>(-_blue));
    }
    void startWithTarget(Node* target) override;
    void update(float time) override;

private:
    int16_t _red, _green, _blue;
    Color3B _from;
};

}  // namespace engine
