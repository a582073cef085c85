#include <gtest/gtest.h>

#include "base/legacy/__Array.h"
#include "base/legacy/__String.h"
#include "base/legacy/ccCArray.h"

using namespace engine;

namespace {

std::string joined(const __Array* strings) {
    std::string text;
    for (int64_t i = 0; i < strings->count(); ++i) {
        text += dynamic_cast<__String*>(strings->getObjectAtIndex(i))->_string + ".";
    }
    return text;
}

struct LegacyContainers : testing::Test {
    __String* a = __String::create("a");
    __String* b = __String::create("b");
    __String* c = __String::create("c");
};

}  // namespace

TEST_F(LegacyContainers, ArrayCountsReferences) {
    ccArray* array = ccArrayNew(0);
    EXPECT_EQ(array->capacity(), 7);
    for (Ref* object : {a, b, a, c, a}) ccArrayAppendObjectWithResize(array, object);
    EXPECT_EQ(a->getReferenceCount(), 4u);

    ccArray* unwanted = ccArrayNew(1);
    ccArrayAppendObject(unwanted, a);
    ccArrayRemoveArray(array, unwanted);
    EXPECT_EQ(array->count(), 4);
    ccArrayFullRemoveArray(array, unwanted);
    EXPECT_EQ(array->count(), 2);
    EXPECT_EQ(a->getReferenceCount(), 2u);
    EXPECT_EQ(ccArrayGetIndexOfObject(array, c), 1);

    ccArrayRemoveObjectAtIndex(array, 0, false);
    EXPECT_EQ(b->getReferenceCount(), 2u);
    b->release();
    ccArrayFree(array);
    ccArrayFree(unwanted);
    EXPECT_EQ(array, nullptr);
    for (const Ref* object : {a, b, c}) EXPECT_EQ(object->getReferenceCount(), 1u);
}

TEST_F(LegacyContainers, PlainArrayGrowsAheadOfNeed) {
    int values[8];
    ccCArray* array = ccCArrayNew(0);
    for (int i = 0; i < 6; ++i) ccCArrayAppendValue(array, &values[i]);
    EXPECT_EQ(array->capacity(), 7);
    ccCArrayAppendValue(array, &values[6]);
    EXPECT_EQ(array->capacity(), 14);

    ccCArrayFastRemoveValueAtIndex(array, 1);
    EXPECT_EQ(ccCArrayGetIndexOfValue(array, &values[6]), 1);
    ccCArrayInsertValueAtIndex(array, &values[7], 0);
    EXPECT_EQ(ccCArrayGetIndexOfValue(array, &values[6]), 2);
    ccCArrayFree(array);
}

TEST_F(LegacyContainers, ArrayObjectKeepsOrder) {
    __Array* array = __Array::create({a, b, c});
    array->reverseObjects();
    EXPECT_EQ(joined(array), "c.b.a.");
    array->exchangeObject(c, b);
    array->insertObject(a, 1);
    EXPECT_EQ(joined(array), "b.a.c.a.");
    array->replaceObjectAtIndex(0, c);
    EXPECT_EQ(joined(array), "c.a.c.a.");
    array->fastRemoveObject(c);
    EXPECT_EQ(joined(array), "a.a.c.");
    EXPECT_EQ(b->getReferenceCount(), 1u);

    EXPECT_EQ(__Array::create({nullptr, a}), nullptr);
    EXPECT_EQ(__Array::create()->randomObject(), nullptr);
    EXPECT_TRUE(__Array::create({a, a})->isEqualToArray(array));
    EXPECT_FALSE(array->isEqualToArray(__Array::create({a, a})));
}

TEST_F(LegacyContainers, ClonesWhatCanBeCloned) {
    Ref* plain = (new Ref)->autorelease();
    const __Array* copy = __Array::create({a, plain, __Array::create({b})})->clone();
    ASSERT_EQ(copy->count(), 2);
    EXPECT_NE(copy->getObjectAtIndex(0), a);
    EXPECT_TRUE(a->isEqual(copy->getObjectAtIndex(0)));
    EXPECT_EQ(joined(dynamic_cast<__Array*>(copy->getObjectAtIndex(1))), "b.");
}

TEST_F(LegacyContainers, StringsConvertAndSplit) {
    EXPECT_EQ(joined(__String("a,,b;c").componentsSeparatedByString(",;")), "a.b.c.");
    EXPECT_EQ(joined(__String(",,,").componentsSeparatedByString(",")), "");
    EXPECT_EQ(joined(__String("abc").componentsSeparatedByString("")), "abc.");

    EXPECT_FALSE(__String("false").boolValue());
    EXPECT_FALSE(__String("").boolValue());
    EXPECT_TRUE(__String("False").boolValue());
    EXPECT_EQ(__String("").intValue(), 0);
    EXPECT_EQ(__String("-1.5").floatValue(), -1.5f);
    const unsigned char bytes[] = {'a', 'b', 0, 'c'};
    EXPECT_EQ(__String::createWithData(bytes, 4)->_string, "ab");
    __String* text = __String::createWithFormat("%d", 1);
    text->appendWithFormat("-%s", "2");
    EXPECT_EQ(text->_string, "1-2");
}
