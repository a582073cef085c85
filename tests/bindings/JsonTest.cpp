#include <gmock/gmock.h>

#include "script/json.h"
#include "support/ScriptTest.h"
#include "support/damage.h"

using namespace engine;

namespace {

class JsonTest : public ScriptTest {
protected:
    void SetUp() override {
        ScriptTest::SetUp();
        run("from ujson import *\n"
            "class File(object):\n"
            "  text = ''\n"
            "  def write(self, text): self.text += text\n"
            "  def read(self): return self.text\n"
            "file = File()\n");
    }
    std::string engineText(const char* expression) {
        const PyOwned value(PyRun_String(expression, Py_eval_input, names.get(), names.get()));
        return pythonToJsonString(value.get());
    }
};

}  // namespace

TEST_F(JsonTest, ScriptsWriteJson) {
    const char* const cases[][2] = {
        {R"(dumps([None, True, -5, 2L ** 70, 1.0, 0.1, 1e300, (), set([2]), {}]))",
         R"('[null,true,-5,1180591620717411303424,1.0,0.1,1e+300,[],[2],{}]')"},
        {R"(dumps('a"\\\n\x01/'))", R"('"a\\"\\\\\\n\\u0001\\/"')"},
        {R"(dumps(u'\u4e2d\U0001f600'), dumps('\xe4\xb8\xad', ensure_ascii=False))",
         R"(('"\\u4e2d\\ud83d\\ude00"', '"\xe4\xb8\xad"'))"},
        {R"(dumps('</a>', encode_html_chars=True, escape_forward_slashes=False))", R"('"\\u003c/a\\u003e"')"},
        {R"(dumps([2 / 3.0, 0.5], double_precision=3))", R"('[0.667,0.5]')"},
        {R"(dumps({'b': 1, 'a': [2], 3: 4}, sort_keys=True, indent=1))",
         R"('{\n "3": 4,\n "a": [\n  2\n ],\n "b": 1\n}')"},
        {R"(dumps('\xff'))", "ValueError"},
        {R"(dumps([float('nan')]))", "OverflowError"},
        {R"(dumps(file))", "TypeError"},
    };
    for (const auto& [expression, answer] : cases) EXPECT_EQ(eval(expression), answer) << expression;
    run("circle = []; circle.append(circle)");
    EXPECT_EQ(eval("encode(circle)"), "RuntimeError");
}

TEST_F(JsonTest, ScriptsReadJson) {
    const char* const cases[][2] = {
        {R"(loads('{"a": [1, -2.5, 3000000000, 1e3, true, null], "\\u4e2d": {}}'))",
         R"({u'a': [1, -2.5, 3000000000, 1000.0, True, None], u'\u4e2d': {}})"},
        {R"(loads(u'["\u4e2d\\u0000", 123456789012345678901234567890]'))",
         R"([u'\u4e2d\x00', 123456789012345678901234567890L])"},
        {R"(decode(' 5 ', precise_float=True))", "5"},
        {"loads('[1')", "ValueError"},
        {"loads('')", "ValueError"},
        {"loads('1 2')", "ValueError"},
        {"loads(5)", "TypeError"},
        {R"(loads('"\xff"'))", "UnicodeDecodeError"},
        {"len(loads('[' * 200000 + ']' * 200000))", "1"},
        {"dump({'a': 1}, file, indent=0), load(file)", "(None, {u'a': 1})"},
        {"dump(1, 2)", "AttributeError"},
    };
    for (const auto& [expression, answer] : cases) EXPECT_EQ(eval(expression), answer) << expression;
}

TEST_F(JsonTest, ReadingSurvivesDamage) {
    damage(R"({"a": [1, -2.5e3, 30000000000000000000, true, null], "\ud83d\ude00": {"b": "中\n"}})",
           [](const std::string& text) {
               const PyOwned value(readJson(text, true));
               EXPECT_NE(bool(value), bool(PyErr_Occurred()));
               PyErr_Clear();
               return bool(value);
           });
}

TEST_F(JsonTest, TheEngineReadsIntoStrings) {
    set("a", stringToPythonDict(R"({"a": 1, "b": [1.5, "x\u0000\u4e2d", true, null, 3000000000]})"));
    EXPECT_EQ(eval("a"), R"({'a': 1, 'b': [1.5, 'x\x00\xe4\xb8\xad', True, None, 3000000000]})");
    set("b", stringToPythonDict("[]"));
    EXPECT_EQ(eval("b"), "[]");
    EXPECT_EQ(stringToPythonDict("5"), nullptr);
    testing::internal::CaptureStdout();
    EXPECT_EQ(stringToPythonDict("{1}"), nullptr);
    EXPECT_EQ(testing::internal::GetCapturedStdout(),
              "stringToPythonDict-->jsonParseToPaythonError Missing a name for object member.\n\n");
}

TEST_F(JsonTest, TheEngineWritesPlainNumbers) {
    EXPECT_EQ(engineText(R"([{}, [], {'s': 'a"/'}, 1.25, True, None, 3000000000])"),
              R"([{},[],{"s":"a\"/"},1.250000,1,null,3000000000])");
    EXPECT_EQ(engineText("file"), "");
}
