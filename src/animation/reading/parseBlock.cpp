#include "animation/reading/parseBlock.h"

#include <cmath>

#include "animation/COneAnim.h"
#include "animation/reading/parseActionLine.h"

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

/// One of the lines that every block has. Their labels are free, but what comes after them has names of its own.
static Words readFixedLine(AnimText& text) {
    const std::string_view line = text.peek();
    const Words value = text.readValue();
    for (const char* later : {"AnimAction", "AnimExColor ", "AnimPosType ", "AnimType "}) {
        if (line.starts_with(later)) text.reportBreak("before this line the block lacks one of its 13 lines");
    }
    return value;
}

static PartDescription readDescription(AnimText& text, int loadFlags) {
    PartDescription part;
    part.loadFlags = loadFlags;
    part.kind = static_cast<PartKind>(text.readValue().integer());
    if (part.kind < PartKind::NODE || part.kind > PartKind::STRETCHY_SHADER_SPRITE) {
        text.report("no part is of this kind, so nothing will show");
    }
    part.name = readFixedLine(text).text();
    part.plists = readFixedLine(text).all();
    if (auto files = readFixedLine(text).all(); !files.empty()) part.files = std::move(files);
    part.blendMode = readFixedLine(text).byte();
    part.visible = readFixedLine(text).integer() != 0;
    part.position = readFixedLine(text).pair();
    part.scale = readFixedLine(text).pair();
    part.rotation = readFixedLine(text).real();
    part.opacity = readFixedLine(text).byte();
    const Vec2 size = readFixedLine(text).pair();
    part.size = {zeroIfTiny(size.x), zeroIfTiny(size.y)};
    part.anchorPoint = readFixedLine(text).pair();
    part.localZOrder = readFixedLine(text).integer();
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
        text.report("the state " + state + " of " + part.getName() + " has no action");
    }
}

/// A block that begins before the lines that close the one before it is lost.
static Words readClosingLine(AnimText& text) {
    const bool isBlock = text.peek().starts_with("AnimType ");
    const Words value = text.readValue();
    if (isBlock) text.reportBreak("the block before this line lacks a line at its end");
    return value;
}

static void readActions(AnimText& text, COneAnim& part) {
    const size_t headerIndent = text.indent();
    const bool hasHeader = text.readLine().starts_with("AnimAction");
    if (!hasHeader && !text.ranOut()) text.reportBreak("AnimAction is expected here");
    while (text.indent() > headerIndent) {
        if (part.getDescription().has(LOAD_NO_ACTIONS)) {
            text.readLine();
        } else if (isAtState(text)) {
            readState(text, headerIndent, part);
        } else {
            part.setDefaultAction(parseActionLine(text, part.getDescription()));
        }
    }
    readClosingLine(text);  // Whatever it says, it ends the list.
}

static void readInnerBlocks(AnimText& text, size_t indent, int depth, COneAnim& part) {
    const auto readNext = [&] {
        return text.indent() > indent ? parseBlock(text, part.getDescription().loadFlags, depth + 1) : nullptr;
    };
    while (auto child = readNext()) part.addChild(std::move(child));

    // The file's last block may do without the line that ends it.
    if (text.atEnd()) return;
    const bool hasBoneLine = !text.peek().empty();
    const std::vector<std::string> bones = readClosingLine(text).all();
    if (!hasBoneLine) return;
    for (size_t i = 0; auto attached = readNext(); ++i) {
        part.attach(std::move(attached), bones.empty() ? "" : bones[i % bones.size()]);
    }
    if (!text.atEnd()) readClosingLine(text);
}

std::unique_ptr<COneAnim> parseBlock(AnimText& text, int loadFlags, int depth) {
    if (!text.peek().starts_with("AnimType ") || depth > maxDepth) return nullptr;
    if (depth == 0) text.endBreak();
    const size_t indent = text.indent();
    auto part = std::make_unique<COneAnim>(readDescription(text, loadFlags));
    readActions(text, *part);
    readInnerBlocks(text, indent, depth, *part);
    if (!text.ranOut()) return part;
    text.report("the text ends inside the block " + part->getName());
    return nullptr;
}

}  // namespace engine::extension
