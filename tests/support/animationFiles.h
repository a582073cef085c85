#pragma once

#include <algorithm>
#include <string>
#include <vector>

#include "Picture.h"

// The files of animation sets and skeletons, from a few words.

/// Written with ' for ".
inline std::string skeletonJson(const std::string& members, const std::string& version = "3.2.01") {
    std::string text = "{'skeleton': {'spine': '" + version + "', 'width': 40, 'height': 50.7}, " + members + "}";
    std::ranges::replace(text, '\'', '"');
    return text;
}

/// Squares of 64 pixels side by side.
inline std::string squaresPng(const std::vector<uint32_t>& colours) {
    Picture picture{static_cast<int>(colours.size()) * 64, 64, {}};
    for (int i = 0; i < picture.width * 64; ++i) picture.pixels.push_back(colours[i % picture.width / 64]);
    return picture.png();
}

/// "sheet.png" has three squares; the atlas calls them "red", "green" and "blue", the sheet "red.png" and so on.
inline std::string sheetPng() {
    return squaresPng({0xFF0000, 0x00FF00, 0x0000FF});
}
inline constexpr const char* sheetAtlas =
    "sheet.png\nfilter: Nearest,Nearest\nred\n xy: 0, 0\n size: 64, 64\ngreen\n xy: 64, 0\n size: 64, 64\n"
    "blue\n xy: 128, 0\n size: 64, 64\nonlyInAtlas\n xy: 0, 0\n size: 64, 64\n";
inline std::string sheetPlist() {
    std::string frames;
    int x = 0;
    for (const std::string name : {"red", "green", "blue"}) {
        frames += "<key>" + name + ".png</key><dict><key>frame</key><string>{{" + std::to_string(x) +
                  ",0},{64,64}}</string><key>sourceSize</key><string>{64,64}</string></dict>";
        x += 64;
    }
    return "<plist><dict><key>frames</key><dict>" + frames +
           "</dict><key>metadata</key><dict><key>format</key><integer>2</integer></dict></dict></plist>";
}

/// A block of a set's file. In `actions` a ";" ends a line and a "." before a line indents it.
struct Block {
    int kind = 1;
    std::string name = "body";
    std::string files = "red.png";
    std::string position = "0 0";
    int blendMode = 0;
    int z = 0;
    std::string extraLines = {};
    std::string actions = {};
    std::vector<Block> children = {};
    std::string bones = {};
    std::vector<Block> attached = {};

    std::string text(size_t depth = 0) const {
        std::string text;
        const auto addLines = [&text](const std::string& lines, size_t indent) {
            for (size_t start = 0, end = 0; start < lines.size(); start = end + 1) {
                end = std::min(lines.find(';', start), lines.size());
                const size_t first = lines.find_first_not_of('.', start);
                text += std::string(indent + first - start, '\t') + lines.substr(first, end - first) + "\n";
            }
        };
        addLines("AnimType " + std::to_string(kind) + ";Name " + name + ";Plists sheet.plist;Files " + files +
                     ";Blend " + std::to_string(blendMode) + ";Visible 1;Position " + position +
                     ";Scale 1 1;Rotation 0;Opacity 255;Size 10 20;Anchor 0.5 0.5;Z " + std::to_string(z) + ";" +
                     extraLines,
                 depth);
        addLines("AnimAction", depth);
        addLines(actions, depth + 1);
        addLines("End", depth);
        for (const Block& child : children) text += child.text(depth + 1);
        if (!bones.empty()) addLines("Bones " + bones, depth);
        for (const Block& block : attached) text += block.text(depth + 1);
        return text + "\n";
    }
};

inline std::string setFile(const std::vector<Block>& blocks, const std::string& optionalLines = "") {
    std::string text = "Version 0.2.2\nName hero\nRect 1 2 3 4 5 6\nCell 7 8\n" + optionalLines + "\n";
    for (const Block& block : blocks) text += block.text();
    return text;
}
