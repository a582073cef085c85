// Packs a game's resources and scripts into the forms that the client reads.
#include <cstdio>
#include <string>
#include <vector>

#include "files/flsArchive.h"
#include "files/packing.h"
#include "files/pakTools.h"

using namespace engine;

static constexpr char usage[] = R"(Resources in an archive:
  pak [MODE] pack TARGET FOLDER            all files below a folder
  pak [MODE] unpack ARCHIVE FOLDER         back into a folder; needs ARCHIVE.txt for the names
  pak [MODE] extract ARCHIVE NAME FILE     one element
  pak combine TARGET ARCHIVE               adds one archive to another
  pak patch TARGET OLD NEW                 what is new or changed; OLD and NEW are archives, or ".ini" files that
                                           list them: [Package], Path=FOLDER, 0=ARCHIVE, 1=ARCHIVE ...
Resources as enciphered files:
  pak [MODE] encipher TARGET FOLDER        all files below a folder, as ".qze" files below TARGET
Scripts:
  pak scripts TARGET ZIP                   a script archive, "data.fls", from a zip archive
  pak merge TARGET BASE UPDATE             two script archives in one

MODE compresses: 1 with UCL (fast to read), 2 with LZMA (small). An archive doesn't record it: the game's scripts
give the same number to SetPakDecompressMode.
)";

static bool run(const std::string& command, const std::vector<std::string>& paths) {
    if (paths.size() == 2) {
        if (command == "pack") return packFolder(paths[0], paths[1]);
        if (command == "unpack") return unpackAll(paths[0], paths[1]);
        if (command == "combine") return PackCombin(paths[0], paths[1]);
        if (command == "encipher") return encipherFolder(paths[0], paths[1]);
        if (command == "scripts") return ZipToFlsFile(paths[1], paths[0]);
    }
    if (paths.size() == 3) {
        if (command == "extract") return unpackElement(paths[0], paths[1], paths[2]);
        if (command == "patch") return packPatch(paths[0], paths[1], paths[2]);
        if (command == "merge") return MergeFlsFiles(paths[1], paths[2], paths[0]) >= 0;
    }
    std::fputs(usage, stderr);
    return false;
}

int main(int count, char** values) {
    std::vector<std::string> arguments(values + 1, values + count);
    if (!arguments.empty() && (arguments[0] == "1" || arguments[0] == "2")) {
        CCf_SetDecompressMode(std::stoi(arguments[0]));
        arguments.erase(arguments.begin());
    }
    if (arguments.empty()) arguments.emplace_back();
    return run(arguments[0], {arguments.begin() + 1, arguments.end()}) ? 0 : 1;
}
