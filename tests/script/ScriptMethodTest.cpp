#include "script/ScriptMethod.h"

#include <gmock/gmock.h>

#include <stdexcept>

#include "base/RefPtr.h"
#include "script/ScriptType.h"
#include "support/ScriptTest.h"

using namespace engine;

namespace {

struct Shape : Ref {};
struct Circle : Shape {
    RefPtr<Shape> inner;
    ScriptCallback callback;
};
struct Sound : Ref {};

using Answer = std::tuple<bool, Vec3, std::string>;

constexpr ScriptMethod shapeMethods[] = {
    method<"Shape", "kind", [](Shape&) { return "shape"; }>("Kind"),
    method<"Shape", "old", [](Shape&) { return "old"; }>("Old"),
};
constexpr ScriptMethod circleMethods[] = {
    method<"Circle", "kind", [](Circle&) { return "circle"; }>("Kind"),
    method<"Circle", "add",
           [](Circle&, int a, Opt<int, 5> b, std::optional<float> c) { return std::tuple(a, b.value, c.has_value()); }>(
        "Add(a)", "b", "c"),
    method<"Circle", "byte", [](Circle&, uint8_t value) { return value; }>("Byte(value)"),
    method<"Circle", "flag", [](Circle&, bool value) { return value; }>("Flag(value)"),
    method<"Circle", "text",
           [](Circle&, const std::string& text, std::string_view bytes) { return std::tuple(text, bytes.size()); }>(
        "Text(text, bytes)"),
    method<"Circle", "move", [](Circle&, Vec2 by, const Color3B& color) { return std::tuple(by, color); }>(
        "Move(x, y, red, green, blue)"),
    method<"Circle", "hit", [](Circle&) { return Answer(true, Vec3(1, 2, 3), "x"); }>("Hit"),
    method<"Circle", "setInner", [](Circle& circle, Shape* inner) { circle.inner = inner; }>("SetInner(inner)"),
    method<"Circle", "write", [](Circle&, const char*, Vec2, const std::vector<float>&, Opt<int>) {}>(
        "Write(text, x, y, sizes)", "count"),
    method<"Circle", "needInner", [](Circle& circle, Shape& inner) { circle.inner = &inner; }>("NeedInner(inner)"),
    method<"Circle", "getInner", [](Circle& circle) { return circle.inner; }>("GetInner"),
    method<"Circle", "setCallback", [](Circle& circle, const ScriptCallback& callback) { circle.callback = callback; }>(
        "SetCallback(callback)"),
    method<"Circle", "fail", [](Circle&) { throw std::runtime_error("broken"); }>("Fail"),
    method<"Circle", "any", [](Circle&, AnyArguments) { return 1; }>("Any"),
    function<[](float x, Opt<float, 2.f> y) { return x * y; }>("Multiply(x)", "y"),
};
ScriptType shapeType{.name = "CShape",
                     .wraps = &scriptTypeOf<Shape>,
                     .methods = shapeMethods,
                     .creator = creator<[] { return RefPtr<Shape>::adopt(new Shape); }>()};
ScriptType circleType{.name = "CCircle",
                      .wraps = &scriptTypeOf<Circle>,
                      .methods = circleMethods,
                      .ancestor = &shapeType,
                      .creator = creator<[](int size, Opt<int, 1> count) {
                          return size * count != 0 ? RefPtr<Circle>::adopt(new Circle) : nullptr;
                      }>("(size)", "count")};
ScriptType soundType{.name = "CSound",
                     .wraps = &scriptTypeOf<Sound>,
                     .creator = creator<[] { return RefPtr<Sound>::adopt(new Sound); }>()};

class ScriptMethodTest : public ScriptTest {
protected:
    void SetUp() override {
        ScriptTest::SetUp();
        for (ScriptType* type : {&shapeType, &circleType, &soundType}) {
            ASSERT_TRUE(type->prepare());
            Py_INCREF(type->python);
            set(type->name, reinterpret_cast<PyObject*>(type->python));
        }
        ASSERT_TRUE(run("c = CCircle(1); s = CShape(); gone = CCircle(0)"));
    }
};

}  // namespace

TEST_F(ScriptMethodTest, ConvertsArgumentsAndResults) {
    const std::pair<const char*, const char*> cases[] = {
        {"c.Kind(), c.Old(), c.GetResState()", "('circle', 'old', 2)"},
        {"c.Add(1)", "(1, 5, 0)"},
        {"c.Add(1, c=2)", "(1, 5, 1)"},
        {"c.Add(1, b=True, c=2)", "(1, 1, 1)"},
        {"c.Add(1, 2, 3, 4)", "TypeError"},
        {"c.Add(a=1)", "TypeError"},
        {"c.Add(1, 2, b=2)", "TypeError"},
        {"c.Add(b=2)", "TypeError"},
        {"c.Add(1.5)", "TypeError"},
        {"c.Add(2 ** 31)", "OverflowError"},
        {"c.Add(2 ** 70)", "OverflowError"},
        {"c.Byte(258)", "2"},
        {"c.Byte(-1)", "255"},
        {"c.Flag(3)", "1"},
        {"c.Flag(None)", "TypeError"},
        {"c.Text('a', 'b\\0c')", "('a', 3)"},
        {"c.Text('a\\0', '')", "TypeError"},
        {"c.Text(u'a', '')", "('a', 0)"},
        {"c.Move(1, 2.5, 3, 4, 5)", "(1.0, 2.5, 3, 4, 5)"},
        {"c.Move(1, 2)", "TypeError"},
        {"c.Hit()", "(1, 1.0, 2.0, 3.0, 'x')"},
        {"c.Hit(1)", "TypeError"},
        {"c.Fail()", "RuntimeError"},
        {"c.Any(), c.Any(1, 2)", "(1, 1)"},
        {"CCircle.Multiply(3), c.Multiply(3, y=3)", "(6.0, 9.0)"},
        {"CCircle()", "TypeError"},
        {"CCircle(2, count=1).Kind()", "'circle'"},
    };
    for (const auto& [expression, result] : cases) EXPECT_EQ(eval(expression), result) << expression;
}

TEST_F(ScriptMethodTest, ErrorsNameTheArgument) {
    run("def error(function, *arguments, **named):\n"
        "  try: function(*arguments, **named)\n"
        "  except Exception, e: return str(e)");
    const std::pair<const char*, const char*> cases[] = {
        {"error(c.Write, 5, 1, 2, [])", "'text must be a string, not int'"},
        {"error(c.Write, '', 1, '2', [])", "'y must be a float'"},
        {"error(c.Write, '', 1, 2, 3)", "'sizes must be a sequence, not int'"},
        {"error(c.Write, '', 1, 2, [3, None])", "'sizes: each item must be a float'"},
        {"error(c.Write, '', 1, 2, [], count='')", "'count must be an integer'"},
        {"error(c.Write, '')", "'Write(text, x, y, sizes, count) takes at least 4 arguments (1 given)'"},
        {"error(c.SetInner, 5)", "'inner must be CShape, not int'"},
    };
    for (const auto& [expression, text] : cases) EXPECT_EQ(eval(expression), text) << expression;
}

TEST_F(ScriptMethodTest, EngineObjectsAreCheckedByTheirClass) {
    const std::pair<const char*, const char*> cases[] = {
        {"c.SetInner(s), c.GetInner() is s", "(None, True)"},
        {"c.SetInner(CCircle(1)), c.GetInner().Kind()", "(None, 'shape')"},
        {"c.SetInner(None), c.GetInner()", "(None, None)"},
        {"c.SetInner(gone), c.GetInner()", "(None, None)"},
        {"c.SetInner(CSound())", "TypeError"},
        {"c.SetInner(5)", "TypeError"},
        {"c.NeedInner(s)", "None"},
        {"c.NeedInner(None)", "SystemError"},
        {"c.NeedInner(gone)", "SystemError"},
        {"c.NeedInner(CSound())", "TypeError"},
        {"CCircle.Kind(s)", "TypeError"},
        {"gone.Kind(1, 2, 3)", "TypeError"},
        {"gone.SetInner(5)", "None"},
    };
    for (const auto& [expression, result] : cases) EXPECT_EQ(eval(expression), result) << expression;
}

TEST_F(ScriptMethodTest, WhatCantBeCalledLeavesTheCallbackAsItWas) {
    run("calls = []\nc.SetCallback(calls.append)");
    auto* circle = static_cast<Circle*>(PyWrapper::from(PyDict_GetItemString(names.get(), "c"))->object);
    testing::internal::CaptureStdout();
    EXPECT_EQ(eval("c.SetCallback(5)"), "None");
    EXPECT_THAT(testing::internal::GetCapturedStdout(), testing::HasSubstr("Can't call SetCallback!!"));
    EXPECT_TRUE(circle->callback.call("(i)", 7));
    EXPECT_EQ(eval("calls"), "[7]");
    run("c.SetCallback(None)");
    EXPECT_FALSE(circle->callback);
}
