#pragma once

#include "transitions/TransitionScene.h"
#include "transitions/grids/tileEffects.h"

namespace engine {

// The kinds of transition. Those of a family share a class and differ by what it is made with.

/// A kind with `create(duration, inScene)`.
template <typename Family, auto... Settings>
struct TransitionKind : Family {
    TransitionKind() : Family(Settings...) {}
    static TransitionKind* create(float duration, Scene* inScene) {
        return Family::template make<TransitionKind>(duration, inScene);
    }
};

// --- Those that move and scale the scenes ---

class RotatingZoom : public TransitionScene {
    FiniteTimeAction* begin() override;
};
class JumpingZoom : public TransitionScene {
    FiniteTimeAction* begin() override;
};
/// Those that come to rest gently.
class SlowingTransition : public TransitionScene, public TransitionEaseScene {
public:
    ActionInterval* easeActionWithAction(ActionInterval* action) override;
};
class ShrinkingAndGrowing : public SlowingTransition {
    FiniteTimeAction* begin() override;
};
using TransitionRotoZoom = TransitionKind<RotatingZoom>;
using TransitionJumpZoom = TransitionKind<JumpingZoom>;
using TransitionShrinkGrow = TransitionKind<ShrinkingAndGrowing>;

/// The new scene comes from a side, given in windows; it covers the old one or pushes it out.
class ComingIn : public SlowingTransition {
protected:
    ComingIn(int x, int y, bool pushes) : _side(static_cast<float>(x), static_cast<float>(y)), _pushes(pushes) {}

private:
    FiniteTimeAction* begin() override;

    Vec2 _side;
    bool _pushes;
};
using TransitionMoveInL = TransitionKind<ComingIn, -1, 0, false>;
using TransitionMoveInR = TransitionKind<ComingIn, 1, 0, false>;
using TransitionMoveInT = TransitionKind<ComingIn, 0, 1, false>;
using TransitionMoveInB = TransitionKind<ComingIn, 0, -1, false>;
using TransitionSlideInL = TransitionKind<ComingIn, -1, 0, true>;
using TransitionSlideInR = TransitionKind<ComingIn, 1, 0, true>;
using TransitionSlideInT = TransitionKind<ComingIn, 0, 1, true>;
using TransitionSlideInB = TransitionKind<ComingIn, 0, -1, true>;

/// The scenes are two sides of a card that is turned over.
class TransitionSceneOriented : public TransitionScene {
public:
    struct Turn {
        int forwards;               // the orientation that turns this way; every other one turns back
        int inAzimuth, outAzimuth;  // in degrees: 0 turns about the upright axis
    };

protected:
    TransitionSceneOriented(Turn turn, bool zooms, int orientation)
        : _turn(turn), _zooms(zooms), _orientation(orientation) {}

private:
    FiniteTimeAction* begin() override;

    Turn _turn;
    bool _zooms;
    int _orientation;
};
template <TransitionSceneOriented::Turn Way, bool Zooms>
struct TransitionFlip : TransitionSceneOriented {
    explicit TransitionFlip(int orientation) : TransitionSceneOriented(Way, Zooms, orientation) {}
    static TransitionFlip* create(float duration, Scene* inScene, int orientation = Way.forwards) {
        return make<TransitionFlip>(duration, inScene, orientation);
    }
};
inline constexpr TransitionSceneOriented::Turn turnAlongX{1, 0, 0}, turnAlongY{0, 90, 90}, turnSlanted{1, -45, 45};
using TransitionFlipX = TransitionFlip<turnAlongX, false>;
using TransitionFlipY = TransitionFlip<turnAlongY, false>;
using TransitionFlipAngular = TransitionFlip<turnSlanted, false>;
using TransitionZoomFlipX = TransitionFlip<turnAlongX, true>;
using TransitionZoomFlipY = TransitionFlip<turnAlongY, true>;
using TransitionZoomFlipAngular = TransitionFlip<turnSlanted, true>;

// --- Fades ---

/// Through a colour.
class TransitionFade : public TransitionScene {
public:
    explicit TransitionFade(const Color3B& color) : _color(color) {}
    static TransitionFade* create(float duration, Scene* inScene, const Color3B& color = Color3B::BLACK) {
        return make<TransitionFade>(duration, inScene, color);
    }

private:
    FiniteTimeAction* begin() override;

    Color3B _color;
};

/// Between pictures of the two scenes as they were at the start.
class CrossFading : public TransitionScene {
    FiniteTimeAction* begin() override;
};
using TransitionCrossFade = TransitionKind<CrossFading>;

// --- Those that show a scene through a grid ---

/// The old scene's tiles vanish over the new one.
class VanishingTiles : public TransitionScene, public TransitionEaseScene {
public:
    ActionInterval* easeActionWithAction(ActionInterval* action) override { return action; }

protected:
    using MakeEffect = ActionInterval* (*)(float duration, const Size& gridSize);
    explicit VanishingTiles(MakeEffect makeEffect) : _makeEffect(makeEffect) {}

private:
    FiniteTimeAction* begin() override;

    MakeEffect _makeEffect;
};
template <typename Effect>
ActionInterval* makeTileEffect(float duration, const Size& gridSize) {
    return Effect::create(duration, gridSize);
}
using TransitionTurnOffTiles = TransitionKind<VanishingTiles, makeTileEffect<TurnOffTiles>>;
using TransitionFadeTR = TransitionKind<VanishingTiles, makeTileEffect<FadeOutTRTiles>>;
using TransitionFadeBL = TransitionKind<VanishingTiles, makeTileEffect<FadeOutBLTiles>>;
using TransitionFadeUp = TransitionKind<VanishingTiles, makeTileEffect<FadeOutUpTiles>>;
using TransitionFadeDown = TransitionKind<VanishingTiles, makeTileEffect<FadeOutDownTiles>>;

/// The old scene parts in three strips, and the new one's close.
class Splitting : public TransitionScene, public TransitionEaseScene {
public:
    ActionInterval* easeActionWithAction(ActionInterval* action) override;

protected:
    explicit Splitting(bool rows) : _rows(rows) {}

private:
    FiniteTimeAction* begin() override;

    bool _rows;
};
using TransitionSplitCols = TransitionKind<Splitting, false>;
using TransitionSplitRows = TransitionKind<Splitting, true>;

}  // namespace engine
