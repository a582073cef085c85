#include "animation/reading/SetHeader.h"

#include "base/log.h"

namespace engine::extension {

static bool readVersion(AnimText& text, const std::string& path) {
    constexpr const char *oldest = "0.2", *newest = "0.2.2";
    const bool isLabelled = text.indent() == 0 && text.peek().starts_with("Version ");
    const std::string version(text.readValue().text());
    if (isLabelled && version >= oldest && version <= newest) return true;
    log("CAnimSet: %s illegal Version: %s (MIN_VERSION: %s MY_VERSION: %s)", path.c_str(), version.c_str(), oldest,
        newest);
    return false;
}

/// A block that begins before the empty line belongs to the header, and is lost.
static void checkHeaderLine(AnimText& text, std::string_view line) {
    if (line.starts_with("AnimType ")) text.reportBreak("an empty line is missing before the first block");
}

/// The last two lines may be left out; an empty line ends them.
static bool readOptionalLines(AnimText& text, SetHeader& header) {
    if (const std::string_view line = text.peek(); !line.empty()) {
        const Words clip = text.readValue();
        checkHeaderLine(text, line);
        if (clip.word(2).empty()) return false;
        if (clip.integer() != 0)
            header.clipSize = Size(static_cast<float>(clip.integer(1)), static_cast<float>(clip.integer(2)));
    }
    const std::string_view states = text.peek();
    if (!states.empty()) header.stateNames = text.readValue().all();
    checkHeaderLine(text, states);
    while (!text.peek().empty()) checkHeaderLine(text, text.readLine());
    text.readLine();
    return true;
}

std::optional<SetHeader> SetHeader::read(AnimText& text, const std::string& path) {
    if (!readVersion(text, path)) return std::nullopt;
    SetHeader header;
    const bool hasName = !text.peek().empty();
    header.name = text.readValue().text();
    const Words places = text.readValue(), cell = text.readValue();
    header.valuableRect = {places.real(0), places.real(1), places.real(2), places.real(3)};
    header.keyPoint = places.pair(4);
    header.row = cell.integer(0);
    header.column = cell.integer(1);
    if (hasName && !places.word(5).empty() && !cell.word(1).empty() && readOptionalLines(text, header)) return header;
    logError("CAnimSet: The header is too short: %s", path.c_str());
    return std::nullopt;
}

}  // namespace engine::extension
