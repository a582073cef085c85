// A frame of 500 texts of 20 letters, of which a fifth change in every frame, a page of 3,000 Chinese characters, and
// an evening's 30,000 names.
#include <benchmark/benchmark.h>

#include <random>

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

/// A hundred new names in each frame, from a font whose pages they fill several times.
void chineseNames(benchmark::State& state) {
    Renderer* renderer = benchDirector().getRenderer();
    const RefPtr<Scene> scene = Scene::create();
    std::vector<Label*> names;
    for (int i = 0; i < 100; ++i) {
        names.push_back(Label::createWithTTF("", "/usr/share/fonts/truetype/wqy/wqy-microhei.ttc", 28));
        names.back()->enableOutline(Color4B::BLACK, 2);
        scene->addChild(names.back());
    }
    scene->onEnter();
    std::minstd_rand random;
    for ([[maybe_unused]] auto _ : state) {
        for (Label* name : names) {
            std::u16string characters(8, u' ');
            for (char16_t& character : characters) character = static_cast<char16_t>(u'一' + random() % 20000);
            std::string text;
            StringUtils::UTF16ToUTF8(characters, text);
            name->setString(text);
        }
        renderer->clear();
        scene->render(renderer);
        glFinish();
        DeleteQueue::getInstance().flush();
    }
    for (Label* name : names) {
        if (!name->getTexture()) abort();  // It would be blank.
    }
    scene->onExit();
}
BENCHMARK(chineseNames)->Iterations(300)->Unit(benchmark::kMillisecond)->UseRealTime();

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
