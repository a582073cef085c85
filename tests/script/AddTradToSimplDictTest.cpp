#include "bindings/modules/addTradToSimplDict.h"

#include "base/chineseVariants.h"
#include "support/ScriptTest.h"

using namespace engine;

TEST_F(ScriptTest, ListsExtendTheChineseVariants) {
    const struct {
        const char* list;
        bool isUtf8, expected;
    } cases[] = {
        {"[]", false, true},
        {"[0x8147B6AA, 0x817AC2D2L]", false, true},
        {"[0x8148B6AB, 0x7FFFB6AA, 0x8149B6AC]", false, false},
        {"[0x81480041]", false, false},
        {"['x']", false, false},
        {"None", false, false},
        {"[(0x9F80E4, 0xA080E4), 5]", true, false},
    };
    for (const auto& [list, isUtf8, expected] : cases) {
        ASSERT_TRUE(run(std::string("items = ") + list));
        EXPECT_EQ(addTradToSimplDict(PyDict_GetItemString(names.get(), "items"), isUtf8), expected) << list;
        EXPECT_FALSE(PyErr_Occurred());
    }
    // What stands before a bad item has been added, what stands behind it hasn't.
    std::string text = "\x81\x47\x81\x48\x81\x49";
    EXPECT_EQ(traditionalToSimplified(text, Simplify, false), 4);
    EXPECT_EQ(text, "\xB6\xAA\xB6\xAB\x81\x49");
    text = "\xE4\x80\x9F";
    traditionalToSimplified(text, Simplify, true);
    EXPECT_EQ(text, "\xE4\x80\xA0");
}
