#include "SpriteScriptTest.h"

namespace {

/// Three pages of 40 x 40, red, green and blue, in a layer of that size. Without a game window it clips only in a
/// texture.
class ScrollLayerTest : public SpriteScriptTest {
protected:
    void SetUp() override {
        SpriteScriptTest::SetUp();
        run("def build(vertical=0):\n"
            "    global layer, pages\n"
            "    del heard[:]\n"
            "    pages = [CLayerColor(r, g, b, 255, 40, 40) for r, g, b in (255, 0, 0), (0, 255, 0), (0, 0, 255)]\n"
            "    layer = CScrollLayer()\n"
            "    layer.InitWithLayersAndOrient(pages, 0, vertical)\n"
            "    layer.SetScrollSize(40, 40)\n"
            "    layer.SetScrollEndCallback(lambda: heard.append('end'))\n"
            "    scene.AddChild(layer)\n");
    }

    static void passFrames(int count) {
        for (int i = 0; i < count; ++i) passTime(0.05f);
    }
};

}  // namespace

TEST_F(ScrollLayerTest, PagesComeToRestInTheirPlacesWhateverHappensWhileTheySlide) {
    const char* const cases[][3] = {
        {"pass", "G40", "['end']"},
        {"more = CLayer(); layer.AddLayer(more)", "G40", "['end']"},
        {"layer.RemoveLayerAtIndex(0)", "B40", "['end']"},
        {"layer.SetIsAction(0); layer.SetCurrentLayer(2, 0)", "B40", "['end']"},
        {"layer.SetCurrentLayer(0, 1)", "R40", "['end']"},
        {"layer.Destroy()", "", "[]"},
    };
    for (const std::string vertical : {"0", "1"}) {
        for (const auto& [meanwhile, shown, heard] : cases) {
            run("build(" + vertical + "); layer.SetCurrentLayer(1, 1)");
            passFrames(3);
            run(meanwhile);
            passFrames(10);
            const Picture picture = captured();
            EXPECT_EQ(vertical == "1" ? column(picture, 39) : row(picture, 39), shown) << meanwhile;
            EXPECT_EQ(eval("heard"), heard) << meanwhile;
        }
    }
}

TEST_F(ScrollLayerTest, ItIsScaledAboutItsMiddle) {
    run("build(); layer.SetScale(0.5)");
    EXPECT_EQ(row(captured(), 25), ".10 R20");
}
