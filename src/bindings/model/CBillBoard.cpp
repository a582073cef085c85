#include "model/props/BillBoard.h"
#include "renderer/textures/PixelFormatOverride.h"
#include "script/ScriptType.h"

namespace engine {

extern ScriptType cSprite;

using OptMode = Opt<BillBoard::Mode>;

static Owned<BillBoard> createBoardWithFile(const std::string& file, OptMode mode, Opt<int, -1> format) {
    const PixelFormatOverride override(format);
    return {BillBoard::create(file, mode)};
}

static Owned<BillBoard> createBoardWithTexture(Texture2D& texture, OptMode mode) {
    return {BillBoard::createWithTexture(&texture, mode)};
}

static void enableSphereCheck(BillBoard& board, bool enabled, Opt<float, -1.f> radius, Opt<bool> withChildren) {
    board.enableCheckBoundingSphereVisible(enabled, withChildren, radius);
}

static constexpr ScriptMethod boardMethods[] = {
    function<createBoardWithFile>("CreateWithFile(file)", "mode", "pixelFormat"),
    function<createBoardWithTexture>("CreateWithTexture(texture)", "mode"),
    method<"BillBoard", "GetMode", [](BillBoard& board) { return board.getMode(); }>("GetMode"),
    method<"BillBoard", "SetMode", [](BillBoard& board, BillBoard::Mode mode) { board.setMode(mode); }>(
        "SetMode(mode)"),
    method<"BillBoard", "setIsUpdateIntensive", [](BillBoard& board, bool on) { board.setIsUpdateIntensive(on); }>(
        "SetIsUpdateIntensive(enabled)"),
    method<"BillBoard", "SetFixAxis", [](BillBoard& board, Vec3 axis) { board.setFixAxis(axis); }>(
        "SetFixAxis(x, y, z)"),
    method<"BillBoard", "EnableCheckBoundingSphereVisible", enableSphereCheck>(
        "EnableCheckBoundingSphereVisible(enabled)", "radius", "effectChild"),
};

extern ScriptType cBillBoard;
ScriptType cBillBoard{
    .name = "CBillBoard",
    .wraps = &scriptTypeOf<BillBoard>,
    .methods = boardMethods,
    .ancestor = &cSprite,
    .creator = creator<[](OptMode mode) { return BillBoard::create(mode); }>("mode"),
    .creationError = "CBillBoard",
};

}  // namespace engine
