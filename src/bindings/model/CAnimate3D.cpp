#include "bindings/model/modelArguments.h"
#include "model/animation/Animate3D.h"

namespace engine {

extern ScriptType cAction;

static Animate3D* mixedIn(Animate3D* action, float weight, const std::string& root) {
    if (!action) return nullptr;
    action->setSubBoneRoot(root);
    action->setWeight(weight);
    return action;
}

static Animate3D* createWithRange(const std::string& file, Opt<float> fromTime, Opt<float> duration,
                                  Opt<float, 1.f> weight, const OptString& root) {
    return mixedIn(Animate3D::createWithRange(Animation3D::create(file), fromTime, duration), weight, root);
}

static Animate3D* createWithFrames(const std::string& file, Opt<int> startFrame, Opt<int, -1> endFrame,
                                   Opt<float, 30.f> frameRate, Opt<float, 1.f> weight, const OptString& root) {
    return mixedIn(Animate3D::createWithFrames(Animation3D::create(file), startFrame, endFrame, frameRate), weight,
                   root);
}

static constexpr ScriptMethod animateMethods[] = {
    function<createWithFrames>("CreateWithFrames(file)", "startFrame", "endFrame", "frameRate", "weight",
                               "subBoneRoot"),
    method<"Animate3D", "GetSpeed", [](Animate3D& action) { return action.getSpeed(); }>("GetSpeed"),
    method<"Animate3D", "SetSpeed", [](Animate3D& action, float speed) { action.setSpeed(speed); }>("SetSpeed(speed)"),
    method<"Animate3D", "GetOriginalInterval", [](Animate3D& action) { return action.getOriginalInterval(); }>(
        "GetOriginalInterval"),
};

extern ScriptType cAnimate3D;
ScriptType cAnimate3D{
    .name = "CAnimate3D",
    .wraps = &scriptTypeOf<Animate3D>,
    .methods = animateMethods,
    .ancestor = &cAction,
    .creator = creator<createWithRange>("(file)", "fromTime", "duration", "weight", "subBoneRoot"),
    .creationError = "Animate3D",
    .entrusted = true,
};

}  // namespace engine
