#include "transitions/transitionKinds.h"

#include "actions/ActionCamera.h"
#include "actions/ActionEase.h"
#include "actions/CallFunc.h"
#include "actions/CurveAction.h"
#include "actions/DelayTime.h"
#include "actions/FadeTo.h"
#include "actions/MoveBy.h"
#include "actions/RotateBy.h"
#include "actions/ScaleTo.h"
#include "actions/Sequence.h"
#include "actions/Spawn.h"
#include "actions/TargetedAction.h"
#include "drawing/LayerColor.h"
#include "drawing/RenderTexture.h"
#include "renderer/gl.h"
#include "scene/Director.h"
#include "sprites/Sprite.h"

namespace engine {

static constexpr float tiny = 0.001f;

static const Size& window() {
    return Director::getInstance()->getWinSize();
}

static void place(Scene& scene, float scale, const Vec2& anchor = {0.5f, 0.5f}) {
    scene.setScale(scale);
    scene.setAnchorPoint(anchor);
}

// --- Those that move and scale the scenes ---

FiniteTimeAction* RotatingZoom::begin() {
    place(*_inScene, tiny);
    place(*_outScene, 1);
    const float half = _duration / 2;
    FiniteTimeAction* away = Spawn::create({ScaleBy::create(half, tiny), RotateBy::create(half, 720)});
    return playOnScenes({DelayTime::create(half), away->reverse()}, {away});
}

FiniteTimeAction* JumpingZoom::begin() {
    place(*_inScene, 0.5f);
    place(*_outScene, 1);
    _inScene->setPosition(window().width, 0);
    const float quarter = _duration / 4;
    const auto jump = [quarter] { return JumpBy::create(quarter, {-window().width, 0}, window().width / 4, 2); };
    return playOnScenes({DelayTime::create(2 * quarter), jump(), ScaleTo::create(quarter, 1)},
                        {ScaleTo::create(quarter, 0.5f), jump()});
}

ActionInterval* SlowingTransition::easeActionWithAction(ActionInterval* action) {
    return EaseOut::create(action, 2);
}

FiniteTimeAction* ShrinkingAndGrowing::begin() {
    place(*_inScene, tiny, {2 / 3.0f, 0.5f});
    place(*_outScene, 1, {1 / 3.0f, 0.5f});
    const auto scaleTo = [this](float scale) { return easeActionWithAction(ScaleTo::create(_duration, scale)); };
    return playOnScenes({scaleTo(1)}, {scaleTo(0.01f)});
}

FiniteTimeAction* ComingIn::begin() {
    // Scenes that move together overlap a little, so that no gap shows between them.
    const float overlap = _pushes ? 0.5f : 0;
    const Vec2 start(_side.x * (window().width - overlap), _side.y * (window().height - overlap));
    _inScene->setPosition(start);
    if (_pushes && (_side.x < 0 || _side.y > 0)) show(_inScene, _outScene);
    const auto move = [&] { return easeActionWithAction(MoveBy::create(_duration, -start)); };
    return playOnScenes({move()}, _pushes ? Actions{move()} : Actions{});
}

FiniteTimeAction* TransitionSceneOriented::begin() {
    const float half = _duration / 2;
    const float quarterTurn = _orientation == _turn.forwards ? 90 : -90;
    const auto turn = [&](float from, int azimuth, float scale) -> FiniteTimeAction* {
        auto* orbit = OrbitCamera::create(half, 1, 0, from, quarterTurn, static_cast<float>(azimuth), 0);
        if (!_zooms) return orbit;
        return Spawn::create({orbit, ScaleTo::create(half, scale)});
    };
    _inScene->setVisible(false);
    if (_zooms) _inScene->setScale(0.5f);
    return playOnScenes({DelayTime::create(half), Show::create(), turn(180 + quarterTurn, _turn.inAzimuth, 1)},
                        {turn(0, _turn.outAzimuth, 0.5f), Hide::create()});
}

// --- Fades ---

FiniteTimeAction* TransitionFade::begin() {
    LayerColor* veil = LayerColor::create({_color.r, _color.g, _color.b, 0});
    addChild(veil, 2);
    _inScene->setVisible(false);
    return TargetedAction::create(
        veil, Sequence::create({FadeIn::create(_duration / 2), CallFunc::create([this] { hideOutShowIn(); }),
                                FadeOut::create(_duration / 2)}));
}

static RenderTexture* capture(Scene& scene, const BlendFunc& blend) {
    RenderTexture* picture = RenderTexture::create(static_cast<int>(window().width), static_cast<int>(window().height),
                                                   PixelFormat::RGBA8888, GL_DEPTH24_STENCIL8);
    if (!picture) return nullptr;
    picture->setPosition(window().width / 2, window().height / 2);
    picture->getSprite()->setBlendFunc(blend);
    picture->getSprite()->setOpacityModifyRGB(false);
    picture->beginWithClear({0, 0, 0, 0}, 1, 0);
    scene.visit();
    picture->end();
    return picture;
}

FiniteTimeAction* CrossFading::begin() {
    RenderTexture* coming = capture(*_inScene, {GL_ONE, GL_ONE});
    RenderTexture* going = capture(*_outScene, BlendFunc::ALPHA_NON_PREMULTIPLIED);
    if (!coming || !going) return DelayTime::create(0);
    show(coming, going);
    return TargetedAction::create(going->getSprite(), FadeTo::create(_duration, 0));
}

// --- Those that show a scene through a grid ---

static NodeGrid* gridOver(Scene* scene) {
    NodeGrid* grid = NodeGrid::create();
    grid->setTarget(scene);
    return grid;
}

FiniteTimeAction* VanishingTiles::begin() {
    constexpr float rows = 12;
    NodeGrid* grid = gridOver(_outScene);
    show(_inScene, grid);
    const Size cells(std::max(1.0f, std::trunc(window().width / window().height * rows)), rows);
    return TargetedAction::create(grid, easeActionWithAction(_makeEffect(_duration, cells)));
}

ActionInterval* Splitting::easeActionWithAction(ActionInterval* action) {
    return EaseInOut::create(action, 3);
}

FiniteTimeAction* Splitting::begin() {
    NodeGrid* grid = gridOver(_outScene);
    show(nullptr, grid);
    const float half = _duration / 2;
    ActionInterval* split =
        _rows ? static_cast<ActionInterval*>(SplitRows::create(half, 3)) : SplitCols::create(half, 3);
    CallFunc* changeScene = CallFunc::create([this, grid] { grid->setTarget(_inScene); });
    return TargetedAction::create(grid, easeActionWithAction(Sequence::create({split, changeScene, split->reverse()})));
}

}  // namespace engine
