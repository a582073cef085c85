#include "base/log.h"
#include "drawing/MotionStreak3D.h"
#include "renderer/textures/Texture2D.h"
#include "script/ScriptType.h"

namespace engine {

extern ScriptType cNode;

using OptShade = Opt<uint8_t, 255>;

static MotionStreak3D* createStreak(Node* startNode, Node* endNode, float fade, float minimumSegment,
                                    Opt<Texture2D*> texture, OptShade red, OptShade green, OptShade blue) {
    if (!startNode || !endNode || !texture.value) {
        logError("ERROR:motion streak node1, node2 or texture is none!");
        return nullptr;
    }
    return MotionStreak3D::create(startNode, endNode, Color3B(red, green, blue), texture, fade, minimumSegment);
}

static constexpr ScriptMethod streakMethods[] = {
    method<"MotionStreak3D", "Start", [](MotionStreak3D& s) { s.start(); }>("Start"),
    method<"MotionStreak3D", "Stop", [](MotionStreak3D& s, Opt<bool> clear) { s.stop(clear); }>("Stop", "removeExist"),
    method<"MotionStreak3D", "SetTexture", [](MotionStreak3D& s, Texture2D& texture) { s.setTexture(&texture); }>(
        "SetTexture(texture)"),
    method<"MotionStreak3D", "GetTexture", [](MotionStreak3D& s) { return s.getTexture(); }>("GetTexture"),
    method<"MotionStreak3D", "SetBlendFunc", [](MotionStreak3D& s, BlendFunc blend) { s.setBlendFunc(blend); }>(
        "SetBlendFunc(source, destination)"),
    method<"MotionStreak3D", "getBlendFunc", [](MotionStreak3D& s) { return s.getBlendFunc(); }>("GetBlendFunc"),
};

extern ScriptType cMotionStreak3D;
ScriptType cMotionStreak3D{
    .name = "CMotionStreak3D",
    .wraps = &scriptTypeOf<MotionStreak3D>,
    .methods = streakMethods,
    .ancestor = &cNode,
    .creator =
        creator<createStreak>("(startNode, endNode, seconds, minimumSegment)", "texture", "colorR", "colorG", "colorB"),
    .creationError = "MotionStreak3D",
};

}  // namespace engine
