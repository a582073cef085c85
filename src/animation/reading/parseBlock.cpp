#include "animation/reading/parseBlock.h"

#include <cmath>

#include "animation/COneAnim.h"
#include "animation/reading/parseActionLine.h"
#include "base/log.h"

namespace engine::extension {

/// Far more than a character needs, and far less than the stack takes.
static constexpr int maxDepth = 64;

static float zeroIfTiny(float value) {
    return std::fabs(value) < 1e-6f ? 0 : value;
}

static void readExtraLines(AnimText& text, PartDescription& part) {
    while (!text.peek().starts_with("AnimAction") && text.peek().find(' ') != std::string_view::npos) {
        const std::string_view key = Words(text.peek()).word(0);
        const Words value = text.readValue();
        if (key == "AnimExColor") part.color = Color3B(value.byte(0), value.byte(1), value.byte(2));
        if (key == "AnimPosType") part.particlePositionType = value.integer();
    }
}

static PartDescription readDescription(AnimText& text, int loadFlags) {
    PartDescription part;
    part.loadFlags = loadFlags;
    part.kind = static_cast<PartKind>(text.readValue().integer());
    part.name = text.readValue().text();
    part.plists = text.readValue().all();
    if (auto files = text.readValue().all(); !files.empty()) part.files = std::move(files);
    part.blendMode = text.readValue().byte();
    part.visible = text.readValue().integer() != 0;
    part.position = text.readValue().pair();
    part.scale = text.readValue().pair();
    part.rotation = text.readValue().real();
    part.opacity = text.readValue().byte();
    const Vec2 size = text.readValue().pair();
    part.size = {zeroIfTiny(size.x), zeroIfTiny(size.y)};
    part.anchorPoint = text.readValue().pair();
    part.localZOrder = text.readValue().integer();
    readExtraLines(text, part);
    return part;
}

static bool isAtState(const AnimText& text) {
    return text.peek().starts_with("State ");
}

static void readState(AnimText& text, size_t headerIndent, COneAnim& part) {
    const std::string state(text.readValue().word(0));
    const bool hasLine = text.indent() > headerIndent && !isAtState(text);
    if (FiniteTimeAction* action = hasLine ? parseActionLine(text, part.getDescription()) : nullptr) {
        part.addStateAction(state, action);
    } else {
        log("Warning: COneAnim: The state %s of %s has no action", state.c_str(), part.getName().c_str());
    }
}

static void readActions(AnimText& text, COneAnim& part) {
    const size_t headerIndent = text.indent();
    text.readLine();
    while (text.indent() > headerIndent) {
        if (part.getDescription().has(LOAD_NO_ACTIONS)) {
            text.readLine();
        } else if (isAtState(text)) {
            readState(text, headerIndent, part);
        } else {
            part.setDefaultAction(parseActionLine(text, part.getDescription()));
        }
    }
    text.readLine();  // Whatever it says, it ends the list.
}

static void readInnerBlocks(AnimText& text, size_t indent, int depth, COneAnim& part) {
    const auto readNext = [&] {
        return text.indent() > indent ? parseBlock(text, part.getDescription().loadFlags, depth + 1) : nullptr;
    };
    while (auto child = readNext()) part.addChild(std::move(child));

    // The file's last block may do without the line that ends it.
    if (text.atEnd()) return;
    const bool hasBoneLine = !text.peek().empty();
    const std::vector<std::string> bones = text.readValue().all();
    if (!hasBoneLine) return;
    for (size_t i = 0; auto attached = readNext(); ++i) {
        part.attach(std::move(attached), bones.empty() ? "" : bones[i % bones.size()]);
    }
    if (!text.atEnd()) text.readLine();
}

std::unique_ptr<COneAnim> parseBlock(AnimText& text, int loadFlags, int depth) {
    if (!text.peek().starts_with("AnimType ") || depth > maxDepth) return nullptr;
    const size_t indent = text.indent();
    auto part = std::make_unique<COneAnim>(readDescription(text, loadFlags));
    readActions(text, *part);
    readInnerBlocks(text, indent, depth, *part);
    if (!text.ranOut()) return part;
    log("Warning: COneAnim: The text ends inside the block %s", part->getName().c_str());
    return nullptr;
}

}  // namespace engine::extension
