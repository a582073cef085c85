#include "base/Value.h"

#include <gtest/gtest.h>

#include "base/Data.h"

using namespace engine;

TEST(Value, Converts) {
    struct Case {
        Value value;
        int asInt;
        double asDouble;
        bool asBool;
        const char* asString;
    };
    const Case cases[] = {
        {Value(), 0, 0, false, ""},
        {static_cast<unsigned char>(65), 65, 65, true, "A"},
        {-7, -7, -7, true, "-7"},
        {1.5f, 1, 1.5, true, "1.5000000"},
        {-3.75, -3, -3.75, true, "-3.7500000000000000"},
        {true, 1, 1, true, "true"},
        {false, 0, 0, false, "false"},
        {"12abc", 12, 12, true, "12abc"},
        {"2.5", 2, 2.5, true, "2.5"},
        {"", 0, 0, true, ""},
        {"0", 0, 0, false, "0"},
        {"false", 0, 0, false, "false"},
        {"FALSE", 0, 0, true, "FALSE"},
        {static_cast<const char*>(nullptr), 0, 0, true, ""},
        {ValueVector{1, 2}, 0, 0, false, ""},
    };
    for (const auto& [value, asInt, asDouble, asBool, asString] : cases) {
        SCOPED_TRACE(value.getDescription());
        EXPECT_EQ(value.asInt(), asInt);
        EXPECT_EQ(value.asDouble(), asDouble);
        EXPECT_EQ(value.asFloat(), static_cast<float>(asDouble));
        EXPECT_EQ(value.asBool(), asBool);
        EXPECT_EQ(value.asString(), asString);
    }
    EXPECT_EQ(Value(300).asByte(), 44);
}

TEST(Value, CopiesDeeplyAndMovesWhole) {
    Value original = ValueMap{{"list", ValueVector{1, "two"}}};
    Value copy = original;
    copy.asValueMap()["list"].asValueVector()[0] = 5;
    EXPECT_EQ(original.asValueMap()["list"].asValueVector()[0], Value(1));

    const Value moved = std::move(copy);
    EXPECT_TRUE(copy.isNull());
    EXPECT_EQ(moved.asValueMap().size(), 1u);
}

TEST(Value, MayBecomeAPartOfItself) {
    Value list = ValueVector{ValueVector{1, 2, 3}, 4};
    list = list.asValueVector()[0];
    EXPECT_EQ(list, Value(ValueVector{1, 2, 3}));
    list = std::move(list.asValueVector()[2]);
    EXPECT_EQ(list, Value(3));
}

TEST(Value, AContainerOfAnotherTypeIsEmpty) {
    const Value text = "text";
    EXPECT_TRUE(text.asValueVector().empty());
    Value value = 3;
    value.asIntKeyMap()[7] = "seven";
    EXPECT_EQ(value.getType(), Value::Type::INT_KEY_MAP);

    value.reset(Value::Type::INT_KEY_MAP);
    EXPECT_EQ(value.asIntKeyMap().size(), 1u);
    value.reset(Value::Type::VECTOR);
    EXPECT_TRUE(value.asValueVector().empty());
}

TEST(Value, ComparesWithinRounding) {
    EXPECT_EQ(Value(1.0f), Value(1.0000001f));
    EXPECT_EQ(Value(1.0), Value(1.0000001));
    EXPECT_NE(Value(1.0), Value(1.000001));
    EXPECT_NE(Value(1), Value(1.0f));
    EXPECT_NE(Value(ValueVector{1}), Value(ValueVector{1, 2}));

    const Value less = ValueMap{{"a", 1}}, more = ValueMap{{"a", 1}, {"b", 2}};
    EXPECT_TRUE(less == more);
    EXPECT_FALSE(more == less);
}

TEST(Value, DescribesItself) {
    EXPECT_EQ(Value().getDescription(), "\n\n");
    EXPECT_EQ(Value(ValueMap{{"a", 1}}).getDescription(), "\n{\n\ta: 1\n}\n");
    EXPECT_EQ(Value(ValueVector{1, ValueMapIntKey{{5, "five"}}}).getDescription(),
              "\n[\n\t0: 1\n\t1: \n\t{\n\t\t5: five\n\t}\n]\n");
}

TEST(Data, OwnsItsBytes) {
    Data data;
    data.copy("0123456789", 10);
    Data copy = data;
    EXPECT_NE(copy.getBytes(), data.getBytes());
    data.copy(data.getBytes() + 4, 3);
    EXPECT_EQ(data.text(), "456");
    EXPECT_EQ(copy.text(), "0123456789");

    const Data moved = std::move(copy);
    EXPECT_TRUE(copy.isNull());
    EXPECT_EQ(moved.getSize(), 10);
    data.copy("x", 0);
    EXPECT_TRUE(data.isNull());
}
