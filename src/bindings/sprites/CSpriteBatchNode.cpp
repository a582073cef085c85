#include <stdexcept>

#include "renderer/textures/PixelFormatOverride.h"
#include "script/ScriptType.h"
#include "sprites/SpriteBatchNode.h"

namespace engine {

extern ScriptType cNode;

static SpriteBatchNode* createBatch(const std::string& file, int capacity, int format) {
    const PixelFormatOverride override(format);
    SpriteBatchNode* batch = SpriteBatchNode::create(file, capacity);
    if (!batch) throw std::runtime_error("CSpriteBatchNode");
    return batch;
}

static constexpr ScriptMethod spriteBatchMethods[] = {
    method<"SpriteBatchNode", "getTexture", [](SpriteBatchNode& batch) { return batch.getTexture(); }>("GetTexture"),
    method<"SpriteBatchNode", "SetTexture",
           [](SpriteBatchNode& batch, Texture2D* texture) { batch.setTexture(texture); }>("SetTexture(texture)"),
};

extern ScriptType cSpriteBatchNode;
ScriptType cSpriteBatchNode{
    .name = "CSpriteBatchNode",
    .wraps = &scriptTypeOf<SpriteBatchNode>,
    .methods = spriteBatchMethods,
    .ancestor = &cNode,
    .creator = creator<[](const std::string& file, Opt<int, 29> capacity, Opt<int, -1> format) {
        return createBatch(file, capacity, format);
    }>("(file)", "capacity", "pixelFormat"),
    .creationError = "CSpriteBatchNode",
};

}  // namespace engine
