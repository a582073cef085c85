// A screenshot of the whole window without a file, beside plain OpenGL reading the frame and sending it back. Run it
// under a display.

#include <benchmark/benchmark.h>

#include <vector>

#include "base/DeleteQueue.h"
#include "benchDirector.h"
#include "renderer/textures/Texture2D.h"
#include "services/ScreenShot.h"

using namespace engine;

static void plainGL(benchmark::State& state) {
    const Size size = benchDirector().getOpenGLView()->getFrameSize();
    const int width = static_cast<int>(size.width), height = static_cast<int>(size.height);
    std::vector<uint32_t> pixels(width * height);
    for (auto _ : state) {
        GLuint texture;
        glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
        glGenTextures(1, &texture);
        glBindTexture(GL_TEXTURE_2D, texture);
        glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA, width, height, 0, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
        glDeleteTextures(1, &texture);
    }
}
BENCHMARK(plainGL)->Unit(benchmark::kMicrosecond);

static void screenShot(benchmark::State& state) {
    benchDirector();
    for (auto _ : state) {
        if (!extension::ScreenShot::getTexture({})) state.SkipWithError("no texture");
        DeleteQueue::getInstance().flush();
    }
}
BENCHMARK(screenShot)->Unit(benchmark::kMicrosecond);
