#include <benchmark/benchmark.h>

#include "text/LabelLayout.h"
#include "text/LetterDefinition.h"

using namespace engine;

/// A page of 3,000 Chinese characters.
static void layOutAPage(benchmark::State& state) {
    const std::u16string text(3000, u'你');
    LetterDefinition letter;
    letter.width = letter.height = 20;
    letter.xAdvance = 20;
    const std::vector<const LetterDefinition*> definitions(text.size(), &letter);
    LabelLayout layout;
    layout.lineHeight = 24;
    layout.maxLineWidth = 800;
    for (auto _ : state) layout.run(text, definitions, {});
}
BENCHMARK(layOutAPage)->Unit(benchmark::kMicrosecond);
