// Sending pictures of 1024 x 1024 to the graphics card, beside plain OpenGL doing the same, and what a game's frames
// notice of a hundred files that load in the background. Run it under a display.

#include <GLFW/glfw3.h>
#include <benchmark/benchmark.h>

#include <ctime>
#include <filesystem>
#include <random>
#include <thread>

#include "base/AutoreleasePool.h"
#include "base/DeleteQueue.h"
#include "base/Scheduler.h"
#include "renderer/GraphicsCard.h"
#include "renderer/gl.h"
#include "renderer/image/Image.h"
#include "renderer/textures/TextureCache.h"

using namespace engine;

namespace {

constexpr int side = 1024;

void openWindow() {
    static GLFWwindow* window = nullptr;
    if (window) return;
    glfwInit();
    glfwWindowHint(GLFW_VISIBLE, GLFW_FALSE);
    window = glfwCreateWindow(64, 64, "bench", nullptr, nullptr);
    glfwMakeContextCurrent(window);
    GraphicsCard::getInstance()->gatherGPUInfo();
}

Data makePixels() {
    Data pixels = Data::allocate(side * side * 4);
    std::minstd_rand random;
    for (int64_t i = 0; i < pixels.getSize(); ++i)
        pixels.getBytes()[i] = static_cast<unsigned char>(i / 4096 + random() % 4);
    return pixels;
}

void upload(benchmark::State& state) {
    openWindow();
    const auto format = static_cast<PixelFormat>(state.range(0));
    Image image;
    image.initWithRawData(makePixels(), side, side, true);
    if (state.range(1)) image.convertTo(format);
    Texture2D texture;
    for (auto _ : state) {
        if (!texture.initWithImage(&image, format)) abort();
        glFinish();
    }
    state.SetBytesProcessed(state.iterations() * side * side * 4);
}
BENCHMARK(upload)
    ->ArgNames({"format", "converted by the loader"})
    ->ArgsProduct({{int(PixelFormat::RGBA8888), int(PixelFormat::RGB888), int(PixelFormat::RGB565),
                    int(PixelFormat::RGBA4444)},
                   {0, 1}})
    ->Unit(benchmark::kMicrosecond);

/// Into memory that was never used before when 50 are kept.
void uploadPlainly(benchmark::State& state) {
    openWindow();
    const Data pixels = makePixels();
    std::vector<unsigned> kept;
    for (auto _ : state) {
        unsigned name = 0;
        glGenTextures(1, &name);
        glBindTexture(GL_TEXTURE_2D, name);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
        glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA, side, side, 0, GL_RGBA, GL_UNSIGNED_BYTE, pixels.getBytes());
        glFinish();
        kept.push_back(name);
        if (static_cast<int>(kept.size()) < state.range(0)) continue;
        glDeleteTextures(kept.size(), kept.data());
        kept.clear();
    }
    state.SetBytesProcessed(state.iterations() * side * side * 4);
}
BENCHMARK(uploadPlainly)->ArgName("kept")->Arg(1)->Arg(50)->Unit(benchmark::kMicrosecond);

/// In milliseconds. Unlike the clock on the wall it stands still while other programs run.
double mainThreadTime() {
    timespec time;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) / 1e6;
}

/// The time until all are there, and the longest that a single frame spent on them.
void loadInBackground(benchmark::State& state) {
    openWindow();
    constexpr int count = 100;
    const std::string folder = std::filesystem::temp_directory_path() / "bench-textures/";
    std::filesystem::create_directory(folder);
    Image image;
    image.initWithRawData(makePixels(), side, side, true);
    for (int i = 0; i < count; ++i) image.saveToFile(folder + std::to_string(i) + ".png", false, 0);

    double longest = 0;
    for (auto _ : state) {
        int loaded = 0;
        for (int i = 0; i < count; ++i) {
            TextureCache::getInstance()->addImageAsync(folder + std::to_string(i) + ".png",
                                                       [&](Texture2D*) { ++loaded; });
        }
        while (loaded < count) {
            std::this_thread::sleep_for(std::chrono::milliseconds(16));
            const double start = mainThreadTime();
            Scheduler::getMain()->update(0);
            longest = std::max(longest, mainThreadTime() - start);
            PoolManager::getInstance()->getCurrentPool()->clear();
            DeleteQueue::getInstance().flush();
        }
        TextureCache::getInstance()->removeAllTextures();
        DeleteQueue::getInstance().flush();
    }
    state.counters["longest frame, ms"] = longest;
    TextureCache::destroyInstance();
    std::filesystem::remove_all(folder);
}
BENCHMARK(loadInBackground)->Unit(benchmark::kMillisecond)->UseRealTime();

}  // namespace
