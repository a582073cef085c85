// Finding and reading 1,000 files through 5 search paths, a 64 MiB archive element beside a plain copy of as many
// bytes, and unpacking with each packer beside the bare library.

#include <benchmark/benchmark.h>
#include <stdlib.h>
#include <zlib.h>

#include <filesystem>
#include <fstream>
#include <random>

#include "base/ZipUtils.h"
#include "files/CCEncryptFile.h"
#include "files/FileUtils.h"
#include "files/PakSet.h"
#include "files/fileHash.h"
#include "files/packing.h"
#include "files/pakFormat.h"

using namespace engine;

namespace {

constexpr int fileCount = 1000;
constexpr size_t largeSize = 64 << 20;
constexpr size_t textSize = 4 << 20;

/// A folder with the files of a game; it goes when the program ends.
struct Game {
    Game() {
        char name[] = "/tmp/bench-XXXXXX";
        folder = std::string(mkdtemp(name)) + "/";
        for (int path = 0; path < 5; ++path) {
            searchPaths.push_back(folder + std::to_string(path) + "/");
            std::filesystem::create_directories(searchPaths.back() + "ui/icons");
        }
        for (int i = 0; i < fileCount; ++i) {
            names.push_back("ui/icons/icon" + std::to_string(i) + ".png");
            std::ofstream(searchPaths[i % 5] + names.back()) << std::string(4096, 'x');
        }
    }
    ~Game() { std::filesystem::remove_all(folder); }

    std::string folder;
    std::vector<std::string> searchPaths, names;
};

Game& game() {
    static Game game;
    return game;
}

void open1000Files(benchmark::State& state, bool firstTime) {
    FileUtils& files = *FileUtils::getInstance();
    files.setSearchPaths(game().searchPaths);
    for (auto _ : state) {
        if (firstTime) files.purgeCachedEntries();
        for (const std::string& name : game().names) {
            if (files.getDataFromFile(name).isNull()) abort();
        }
    }
    state.SetItemsProcessed(state.iterations() * fileCount);
}
BENCHMARK_CAPTURE(open1000Files, firstTime, true)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(open1000Files, again, false)->Unit(benchmark::kMillisecond);

void readPlainly(benchmark::State& state) {
    for (auto _ : state) {
        for (int i = 0; i < fileCount; ++i) {
            FILE* file = fopen((game().searchPaths[i % 5] + game().names[i]).c_str(), "rb");
            char bytes[4096];
            if (fread(bytes, 1, sizeof(bytes), file) != sizeof(bytes)) abort();
            fclose(file);
        }
    }
    state.SetItemsProcessed(state.iterations() * fileCount);
}
BENCHMARK(readPlainly)->Unit(benchmark::kMillisecond);

void writeArchive(const std::string& content, uint32_t kind) {
    const PakHeader header{{'P', 'A', 'C', 'K'}, 1, static_cast<uint32_t>(32 + content.size()), 32, 0, 0, {}};
    const auto size = static_cast<uint32_t>(content.size());
    const PakIndexEntry entry{hashFileName("large"), 32, size, size | kind};
    std::ofstream pak(game().folder + "large.pak", std::ios::binary);
    pak.write(reinterpret_cast<const char*>(&header), sizeof(header));
    pak << content;
    pak.write(reinterpret_cast<const char*>(&entry), sizeof(entry));
    pak.close();
    std::ofstream(game().folder + "paklist.ini") << game().folder + "large.pak\n";
}

void readLargeElement(benchmark::State& state, uint32_t kind) {
    writeArchive(std::string(largeSize, 'x'), kind);
    loadPakList(game().folder + "paklist.ini", "paks");
    for (auto _ : state) {
        if (FileUtils::getInstance()->getDataFromFile("large").getSize() != largeSize) abort();
    }
    state.SetBytesProcessed(state.iterations() * largeSize);
    closeAllPaks();
}
BENCHMARK_CAPTURE(readLargeElement, plain, PakIndexEntry::PLAIN)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(readLargeElement, positionCoded, PakIndexEntry::POSITION_CODED)->Unit(benchmark::kMillisecond);

void copyAsMuch(benchmark::State& state) {
    const std::string source(largeSize, 'x');
    for (auto _ : state) {
        Data copy;
        copy.copy(source.data(), source.size());
        benchmark::DoNotOptimize(copy.getBytes());
    }
    state.SetBytesProcessed(state.iterations() * largeSize);
}
BENCHMARK(copyAsMuch)->Unit(benchmark::kMillisecond);

/// Words in a random order, as texts, maps and scripts have them.
const std::string& text() {
    static const std::string text = [] {
        const char* words[] = {"scene", "<key>", "position", "0.25", "\n  ", "frame", "1024", "node", "=", "texture"};
        std::minstd_rand random;
        std::string result;
        while (result.size() < textSize) result += words[random() % 10];
        result.resize(textSize);
        return result;
    }();
    return text;
}

void decipher(benchmark::State& state, uint8_t mode) {
    std::string packed(textSize * 2, 0);
    size_t length = packed.size();
    if (!CCf_Encode(text().data(), textSize, packed.data(), &length, 5, mode)) abort();
    const auto number = [](uint32_t value) { return std::string(reinterpret_cast<const char*>(&value), 4); };
    const std::string image =
        std::string("QZ\0", 3) + static_cast<char>(mode) + number(textSize) + number(length) + packed.substr(0, length);
    for (auto _ : state) {
        CCEncryptFile file;
        if (file.OpenFromMemory(image.data(), image.size()) != 1) abort();
    }
    state.SetBytesProcessed(state.iterations() * textSize);
}
BENCHMARK_CAPTURE(decipher, positionCode, PackingMode::POSITION_CODE)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(decipher, ucl, PackingMode::UCL)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(decipher, lzma, PackingMode::LZMA)->Unit(benchmark::kMillisecond);

std::string deflated() {
    std::string packed(compressBound(textSize), 0);
    uLongf length = packed.size();
    compress(reinterpret_cast<Bytef*>(packed.data()), &length, reinterpret_cast<const Bytef*>(text().data()), textSize);
    return packed.substr(0, length);
}

void inflateMemory(benchmark::State& state) {
    const std::string packed = deflated();
    for (auto _ : state) {
        unsigned char* out;
        const auto* bytes = reinterpret_cast<const unsigned char*>(packed.data());
        if (ZipUtils::inflateMemory(bytes, packed.size(), &out) != textSize) abort();
        free(out);
    }
    state.SetBytesProcessed(state.iterations() * textSize);
}
BENCHMARK(inflateMemory)->Unit(benchmark::kMillisecond);

void inflatePlainly(benchmark::State& state) {
    const std::string packed = deflated();
    std::string out(textSize, 0);
    for (auto _ : state) {
        uLongf length = out.size();
        uncompress(reinterpret_cast<Bytef*>(out.data()), &length, reinterpret_cast<const Bytef*>(packed.data()),
                   packed.size());
    }
    state.SetBytesProcessed(state.iterations() * textSize);
}
BENCHMARK(inflatePlainly)->Unit(benchmark::kMillisecond);

}  // namespace
