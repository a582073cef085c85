// A frame of 500 texts of 20 letters, of which a fifth change in every frame, and a page of 3,000 Chinese characters.
#include <benchmark/benchmark.h>

#include "base/AutoreleasePool.h"
#include "base/DeleteQueue.h"
#include "base/unicode.h"
#include "benchDirector.h"
#include "renderer/Renderer.h"
#include "renderer/gl.h"
#include "scene/Scene.h"
#include "text/FontAtlasCache.h"
#include "text/Label.h"
#include "text/LabelTTF.h"

using namespace engine;

namespace {

Label* make(Label*, const std::string& text) {
    return Label::createWithTTF(text, "/usr/share/fonts/truetype/dejavu/DejaVuSans.ttf", 8);
}

LabelTTF* make(LabelTTF*, const std::string& text) {
    FontDefinition definition;
    definition.fontName = "DejaVuSans.ttf";
    definition.fontSize = 8;
    return LabelTTF::createWithFontDefinition(text, definition);
}

template <typename Text>
void changingTexts(benchmark::State& state) {
    constexpr int count = 500;
    Renderer* renderer = benchDirector().getRenderer();
    const RefPtr<Scene> scene = Scene::create();
    std::vector<Text*> texts;
    for (int i = 0; i < count; ++i) {
        texts.push_back(make(static_cast<Text*>(nullptr), "Twenty letters 00000"));
        texts.back()->setPosition(static_cast<float>(i % 10 * 96), static_cast<float>(i / 10 * 12));
        scene->addChild(texts.back());
    }
    scene->onEnter();
    int next = 0;
    for ([[maybe_unused]] auto _ : state) {
        for (int i = 0; i < count / 5; ++i, ++next) {
            texts[next % count]->setString("Twenty letters " + std::to_string(10000 + next % 90000));
        }
        renderer->clear();
        scene->render(renderer);
        glFinish();
        DeleteQueue::getInstance().flush();
    }
    scene->onExit();
}
BENCHMARK(changingTexts<Label>)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(changingTexts<LabelTTF>)->Unit(benchmark::kMillisecond)->UseRealTime();

void chinesePage(benchmark::State& state) {
    const bool isNew = state.range(0);
    benchDirector();
    std::u16string characters;
    for (int i = 0; i < 3000; ++i) characters += static_cast<char16_t>(u'一' + i);
    std::string text;
    StringUtils::UTF16ToUTF8(characters, text);
    const RefPtr<Label> page =
        Label::createWithTTF(text, "/usr/share/fonts/truetype/wqy/wqy-microhei.ttc", 16, {900, 0});
    float spacing = 0;
    for ([[maybe_unused]] auto _ : state) {
        if (isNew) FontAtlasCache::purgeCachedData();
        page->setLineSpacing(spacing = 1 - spacing);
        if (page->getContentSize().height < 100) abort();
    }
}
BENCHMARK(chinesePage)->ArgName("new")->Arg(1)->Arg(0)->Unit(benchmark::kMillisecond);

}  // namespace
