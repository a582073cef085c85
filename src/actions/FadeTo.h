#pragma once

#include <cstdint>

#include "actions/ActionInterval.h"
#include "base/RefPtr.h"

namespace engine {

class FadeTo : public ActionInterval {
public:
    static FadeTo* create(float duration, uint8_t opacity) { return makeAction<FadeTo>(duration, opacity); }
    FadeTo(float duration, uint8_t opacity) : ActionInterval(duration), _to(opacity) {}

    FadeTo* clone() const override { return create(_duration, _to); }
    FadeTo* reverse() const override { return nullptr; }
    void startWithTarget(Node* target) override;
    void update(float time) override;

    uint8_t getFromOpacity() const { return _from; }

protected:
    uint8_t _to;
    uint8_t _from = 255;
};

/// Fades to opaque, or, as the reverse of a fade, back to where that one started.
class FadeIn : public FadeTo {
public:
    static FadeIn* create(float duration) { return makeAction<FadeIn>(duration); }
    explicit FadeIn(float duration) : FadeTo(duration, 255) { _from = 0; }

    void setReverseAction(FadeTo* action) { _reversed = action; }
    FadeIn* clone() const override { return create(_duration); }
    FadeTo* reverse() const override;
    void startWithTarget(Node* target) override;

private:
    RefPtr<FadeTo> _reversed;
};

class FadeOut : public FadeTo {
public:
    static FadeOut* create(float duration) { return makeAction<FadeOut>(duration); }
    explicit FadeOut(float duration) : FadeTo(duration, 0) {}

    void setReverseAction(FadeTo* action) { _reversed = action; }
    FadeOut* clone() const override { return create(_duration); }
    FadeTo* reverse() const override;
    void startWithTarget(Node* target) override;

private:
    RefPtr<FadeTo> _reversed;
};

}  // namespace engine
