// A page of 3,000 different Chinese characters, drawn for the first time and looked up again, and a frame in which 100
// of 500 texts in the machine's fonts change.

#include <GLFW/glfw3.h>
#include <benchmark/benchmark.h>

#include "base/Configuration.h"
#include "base/DeleteQueue.h"
#include "platform/FontDefinition.h"
#include "text/FontAtlas.h"
#include "text/FontFreeType.h"
#include "text/SystemText.h"

using namespace engine;

namespace {

void openWindow() {
    static GLFWwindow* window = nullptr;
    if (window) return;
    glfwInit();
    glfwWindowHint(GLFW_VISIBLE, GLFW_FALSE);
    window = glfwCreateWindow(64, 64, "bench", nullptr, nullptr);
    if (!window) abort();
    glfwMakeContextCurrent(window);
    Configuration::getInstance()->gatherGPUInfo();
}

constexpr int fontSize = 16;

struct Page {
    std::u16string text;
    RefPtr<FontAtlas> atlas;

    Page() {
        openWindow();
        for (int i = 0; i < 3000; ++i) text += static_cast<char16_t>(u'一' + i);
        TrueTypeConfig config;
        config.fontFilePath = "/usr/share/fonts/truetype/wqy/wqy-microhei.ttc";
        atlas = FontFreeType::create(config)->createFontAtlas();
    }
    void layOut() {
        int8_t page = -1;
        if (!atlas->prepareLetterDefinitions(text, page, fontSize, 0)) abort();
        for (const char16_t letter : text) {
            benchmark::DoNotOptimize(atlas->getLetterDefinition(letter, page, fontSize, 0));
        }
    }
};

void firstPage(benchmark::State& state) {
    Page page;
    for (auto _ : state) {
        page.layOut();
        state.PauseTiming();
        page.atlas->purge();
        state.ResumeTiming();
    }
}
BENCHMARK(firstPage)->Unit(benchmark::kMillisecond);

void samePage(benchmark::State& state) {
    Page page;
    for (auto _ : state) page.layOut();
}
BENCHMARK(samePage)->Unit(benchmark::kMillisecond);

void systemTexts(benchmark::State& state) {
    openWindow();
    FontDefinition definition;
    definition.fontName = "DejaVuSans.ttf";
    definition.fontSize = fontSize;
    std::vector<SystemText> texts(500);
    int frame = 0;
    for (auto _ : state) {
        ++frame;
        for (int i = 0; i < 100; ++i) {
            const std::string text = "Twenty letters " + std::to_string(10000 + frame * 7 + i);
            texts[(frame * 100 + i) % texts.size()].setText(text, definition, false);
        }
        DeleteQueue::getInstance().flush();
    }
}
BENCHMARK(systemTexts)->Unit(benchmark::kMillisecond);

}  // namespace
