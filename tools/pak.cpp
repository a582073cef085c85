// Makes and changes "PACK" archives for games.
#include <cstdio>
#include <string>
#include <vector>

#include "files/packing.h"
#include "files/pakTools.h"

static constexpr char usage[] =
    "pak pack TARGET FOLDER         all files below a folder\n"
    "pak unpack ARCHIVE FOLDER      back into a folder\n"
    "pak combine TARGET ARCHIVE     adds one archive to another\n"
    "pak patch TARGET OLD NEW       what is new or changed\n"
    "A number before the command says how elements are packed: 1 UCL, 2 LZMA; otherwise they aren't. The game's "
    "scripts\n"
    "set the same one before they read the archive.\n";

int main(int count, char** values) {
    using namespace engine;
    std::vector<std::string> arguments(values + 1, values + count);
    if (!arguments.empty() && (arguments[0] == "1" || arguments[0] == "2")) {
        CCf_SetDecompressMode(arguments[0] == "1" ? 1 : 2);
        arguments.erase(arguments.begin());
    }
    const std::string command = arguments.empty() ? "" : arguments[0];
    bool done = false;
    if (command == "pack" && arguments.size() == 3) {
        done = packFolder(arguments[1], arguments[2]);
    } else if (command == "unpack" && arguments.size() == 3) {
        done = unpackAll(arguments[1], arguments[2]);
    } else if (command == "combine" && arguments.size() == 3) {
        done = PackCombin(arguments[1], arguments[2]);
    } else if (command == "patch" && arguments.size() == 4) {
        done = packPatch(arguments[1], {arguments[2]}, {arguments[3]});
    } else {
        std::fputs(usage, stderr);
    }
    return done ? 0 : 1;
}
