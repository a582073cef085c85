#include <gmock/gmock.h>

#include "script/rplstr.h"
#include "support/ScriptTest.h"
#include "support/damage.h"
#include "support/tempFolder.h"

using namespace engine;

namespace {

class CMarshalTest : public ScriptTest {
protected:
    void SetUp() override {
        ScriptTest::SetUp();
        set("path", PyString_FromString((tempFolder() + "values").c_str()));
        run("from C_marshal import *\n"
            "def error(function, *arguments):\n"
            "  try: return function(*arguments)\n"
            "  except Exception, e: return type(e).__name__ + ': ' + str(e)\n"
            "def nested(depth):\n"
            "  value = []\n"
            "  for i in range(depth - 1): value = [value]\n"
            "  return value\n");
    }
};

}  // namespace

TEST_F(CMarshalTest, WritesTextThatReadsBackTheSame) {
    const char* const cases[][2] = {
        {"(1, 'a,b', [None, True], {'k': 2.5})", "(1,a\\,b,[\\N,\\T,],{k:2.5,},)"},
        {"(False, Ellipsis, StopIteration)", "(\\F,\\.,\\S,)"},
        {"[-5, '-5', '5', '', 'a-5']", "[-5,\\-5,\\5,,a-5,]"},
        {"['(x', 'x)', '<a', '\\t\\n\\r:\\\\']", "[\\(x,x),\\<a,\\t\\n\\r\\:\\\\,]"},
        {"[10L, -2L ** 63, 2.0, 0.1, -1.5e-7]", "[10L,-9223372036854775808L,2.0,0.1,-1.5e-07,]"},
        {"[1e16, float('inf'), -float('inf'), -float('nan')]", "[1.0e+16,1.0e+999,-1.0e+999,-nan,]"},
        {"{(1, 2): ()}", "{(1,2,):(),}"},
        {"''", ""},
    };
    for (const auto& [value, text] : cases) {
        run(std::string("value = ") + value);
        set("text", PyString_FromString(text));
        EXPECT_EQ(eval("dumps(value)"), eval("text"));
        EXPECT_EQ(eval("loads(text)"), eval("value"));
    }
    run("big = ['\\0' * 2000000, tuple(range(5000))]");
    EXPECT_EQ(eval("loads(dumps(big)) == big"), "True");
}

TEST_F(CMarshalTest, ReadsOlderTexts) {
    EXPECT_EQ(eval("loads('(1e+16,-inf,007,12L,)')"), "(1e+16, -inf, 7, 12L)");
    EXPECT_EQ(eval("loads('a\\\\'), loads('x:y', 1), loads('\\\\L'), loads(')')"), "('a', 'x', '', '')");
}

TEST_F(CMarshalTest, TellsWhatItCantWriteOrRead) {
    const char* const cases[][2] = {
        {"dumps, u'a'", "ValueError: unmarshallable object"},
        {"dumps, [2L ** 63]", "ValueError: unmarshallable object"},
        {"dumps, nested(5001)", "ValueError: object too deeply nested to marshal"},
        {"loads, '[' * 1000000", "ValueError: object too deeply nested to marshal"},
        {"loads, '[1,2'", "TypeError: TYPE_LIST:"},
        {"loads, '([1,]2,3,)'", "TypeError: TYPE_TUPLE:2,3,)"},
        {"loads, '{a:1,b,c}'", "TypeError: TYPE_DICT:,c}"},
        {"loads, '(\\\\L,)'", "TypeError: TYPE_TUPLE:,)"},
        {"dump, 1, 2", "TypeError: marshal.dump() 2nd arg must be file"},
        {"load, 1", "TypeError: marshal.load() arg must be file"},
    };
    for (const auto& [call, message] : cases) {
        EXPECT_EQ(eval(std::string("error(") + call + ")"), std::string("'") + message + "'") << call;
    }
    EXPECT_EQ(eval("loads(dumps(nested(5000))) == nested(1)"), "False");
    run("twice = []; twice += [twice, twice]");
    EXPECT_EQ(eval("dumps(twice)"), "ValueError");
}

TEST_F(CMarshalTest, FilesHoldOneValueAfterTheOther) {
    run("f = open(path, 'w+')\n"
        "for value in [1, 'a'], {'b': 2}, '<c,d': dump(value, f)\n"
        "f.seek(0)\n");
    EXPECT_EQ(eval("load(f), load(f), load(f), load(f)"), "([1, 'a'], {'b': 2}, '<c,d', '')");
    run("f.seek(0); f.write('<a,b:c>rest'); f.seek(0)");
    EXPECT_EQ(eval("load(f), f.read(9)"), "('<a', ',b:c>rest')") << "what wasn't part of the value is still there";
    run("f.close(); closed = open(path, 'r')");
    EXPECT_EQ(eval("load(f)"), "ValueError");
    EXPECT_EQ(eval("dump(1, closed)"), "IOError");
}

TEST_F(CMarshalTest, ReplaceableStringsKeepTheirItems) {
    run("use_rplstr()\n"
        "r = '%s has %d%%'.rplformat('Tom', 5)\n"
        "text = dumps([r, '<%s'.rplformat('1:2').rpladd('x')])\n");
    EXPECT_EQ(eval("text"), "'[<$1@ has $2@%,1@:Tom,2@:\\\\5,>,<$1@$2@,1@:<\\\\<$1@,1@:\\\\1\\\\:2,>,2@:x,>,]'");
    EXPECT_EQ(eval("loads(text)[0].packet() == r.packet(), map(str, loads(text))"), "(True, ['Tom has 5%', '<1:2x'])");
    EXPECT_EQ(eval("str(loads('<$a$b,a:1,b:[2,],>'))"), "'1[2]'") << "items are always strings";
    // What only begins like one is plain text.
    EXPECT_EQ(eval("loads('<a'), loads('[<a,b,]'), loads('<a,b:c')"), "('<a', ['<a', 'b'], '<a')");
    EXPECT_EQ(eval("loads('[' + '<a,b:' * 500 + ']')"), "TypeError");
    EXPECT_EQ(eval("len(loads('<$a$a$a$a,a:' * 20 + 'x' + ',>' * 20))"), "RuntimeError") << "a terabyte";
}

TEST_F(CMarshalTest, SurvivesDamage) {
    damage(R"((1,-2.5,10L,a\,b,[\N,\T,],{k:<$1@ has $2@,1@:Tom,2@:<$a,a:\5,>,>,(1,):\S,},))",
           [&](const std::string& text) {
               set("text", PyString_FromStringAndSize(text.data(), static_cast<Py_ssize_t>(text.size())));
               return eval("len(loads(text))") == "6";
           });
}
