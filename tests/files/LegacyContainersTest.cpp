#include "FilesTest.h"
#include "base/legacy/__Array.h"
#include "base/legacy/__String.h"

using namespace engine;

namespace {
class LegacyContainersTest : public FilesTest {};
}  // namespace

TEST_F(LegacyContainersTest, ReadFiles) {
    write("list.plist", "<plist version=\"1.0\"><array><string>one</string><integer>2</integer></array></plist>");
    const __Array* array = __Array::createWithContentsOfFile("list.plist");
    ASSERT_EQ(array->count(), 2);
    EXPECT_TRUE(__String("one").isEqual(array->getObjectAtIndex(0)));
    EXPECT_TRUE(__String("2").isEqual(array->getObjectAtIndex(1)));
    EXPECT_EQ(__Array::createWithContentsOfFile("missing.plist")->count(), 0);

    write("text.txt", "a text");
    EXPECT_EQ(__String::createWithContentsOfFile("text.txt")->_string, "a text");
}
