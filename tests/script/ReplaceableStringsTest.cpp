#include "script/rplstr.h"

#include "support/ScriptTest.h"

using namespace engine;

namespace {

class ReplaceableStringsTest : public ScriptTest {
protected:
    void SetUp() override {
        ScriptTest::SetUp();
        PyRplStr_Enable();
        run("r = '%s!'.rplformat('ab')\n"
            "greeting = '%s has %d%%'.rplformat('Tom', 5)\n"
            "long = ''\n"
            "for i in range(3000): long = long.rpladd('x')\n");
    }
    void expect(const std::vector<std::array<const char*, 2>>& cases) {
        for (const auto& [expression, answer] : cases) EXPECT_EQ(eval(expression), answer) << expression;
    }
};

}  // namespace

TEST_F(ReplaceableStringsTest, ReadersSeeTheItemsInTheirPlaces) {
    expect({
        {"str(greeting), '%s' % greeting, len(greeting)", "('Tom has 5%', 'Tom has 5%', 10)"},
        {"r[0], r[-1], list(r), r[0:2], r[-2:]", "('a', '!', ['a', 'b', '!'], 'ab', 'b!')"},
        {"r[3]", "IndexError"},
        {"'b' in r, '1' in r, r in 'xab!', u'b' in r", "(True, False, True, True)"},
        {"type('S', (str,), {})('xab!').__contains__(r), r in type('S', (str,), {})('xab!')", "(True, True)"},
        {"r.find('!'), r.rfind('a', 1), r.index('b', 0, 2), 'xab!'.find(r), 'xab!'.rindex(r)", "(2, -1, 1, 1, 1)"},
        {"r.index('$')", "ValueError"},
        {"r.find()", "TypeError"},
        {"len(long), str(long) == 'x' * 3000", "(3000, True)"},
    });
}

TEST_F(ReplaceableStringsTest, ItemsAreTextsAndNoTemplates) {
    run("names = '%s, %s'.rplformat('$2@', 'b')\n"
        "both = 'a $name and $names'.xreplace('$names', 'all', '$name', 'Ann')");
    expect({
        {"str(names), str(both)", "('$2@, b', 'a Ann and all')"},
        {"str(rplstr('$')), str('$$1@$$3@%s'.rplformat('x'))", "('$', '$x$$3@x')"},
    });
}

TEST_F(ReplaceableStringsTest, GoingThroughTheCharactersTakesOneExpansion) {
    expect({
        {"type(iter(r)) is type(iter('a')), ''.join(reversed(r)), [c for c in r] == list(str(r))",
         "(True, '!ba', True)"},
    });
}

TEST_F(ReplaceableStringsTest, CopiesKeepTheItemsAndPicklesTheText) {
    run("import copy, cPickle, pickle");
    expect({
        {"copy.copy(greeting).packet() == copy.deepcopy([greeting])[0].packet() == greeting.packet()", "True"},
        {"set(module.loads(module.dumps({1: greeting}, protocol))[1] for module in (pickle, cPickle) for protocol in "
         "range(3))",
         "set(['Tom has 5%'])"},
    });
}

TEST_F(ReplaceableStringsTest, AllElseSeesTheTemplate) {
    expect({
        {"greeting", "'$1@ has $2@%'"},
        {"'%d'.rplformat(5) == '$1@', '%d'.rplformat(5) == '5', {'$1@!': 1}[r]", "(True, False, 1)"},
        {"r[::1], r.count('$'), r + 'x', r.replace('$', '%')", "('$1@!', 1, '$1@!x', '%1@!')"},
        {"type(r + '') is str, type(r[::1]) is str, type(r.strip()) is str", "(True, True, True)"},
        {"type(r) is rplstr, isinstance(r, str), hasattr(r, '__iter__')", "(True, True, False)"},
    });
}

TEST_F(ReplaceableStringsTest, PacketTellsTemplateAndItems) {
    expect({
        {"greeting.packet()", "('$1@ has $2@%', {'1@': 'Tom', '2@': '5'})"},
        {"'<%s>'.rplformat(r).packet()", "('<$1@>', {'1@': ('$1@!', {'1@': 'ab'})})"},
        {"'abc'.packet(), rplstr('abc').packet(), type(rplstr('abc').packet()) is str", "('abc', 'abc', True)"},
        {"rplstr(), rplstr(r), rplstr(object=5).packet(), rplstr(r).packet()", "('', 'ab!', '5', 'ab!')"},
        {"type('Mine', (rplstr,), {})", "TypeError"},
    });
}

TEST_F(ReplaceableStringsTest, Formatting) {
    expect({
        {"'x=%5d'.rplformat(3)", "'x=    3'"},
        {"'%s and %s'.rplformat('a')", "TypeError"},
        {"'%s'.rplformat('a', 'b').packet()", "('$1@', {'1@': 'a'})"},
        {"'%d'.rplformat('5')", "TypeError"},
        {"'%s'.rplformat(u'a')", "TypeError"},
        {"'50%'.rplformat(1)", "ValueError"},
        {"str('%d %d %d %s'.rplformat(2.9, 10 ** 20, True, None))", "'2 100000000000000000000 1 None'"},
        {"str('%s costs $1@'.rplformat('x'))", "'x costs x'"},
    });
}

TEST_F(ReplaceableStringsTest, SplittingUndoesJoining) {
    run("a, b, c = 'a1', 'b1', 'c1'\n"
        "joined = ', '.rpljoin([a, b, c])\n"
        "parts = joined.split(', ')");
    expect({
        {"joined, str(joined)", "('$1@$0@$2@$0@$3@', 'a1, b1, c1')"},
        {"parts[0] is a, parts[1] is b, parts[2] is c, len(parts)", "(True, True, True, 3)"},
        {"map(str, joined.split(', ', 1))", "['a1', 'b1, c1']"},
        {"map(str, 'Hi %s and %s'.rplformat('A B', 'C').split())", "['Hi', 'A B', 'and', 'C']"},
        {"joined.split(u', '), joined.split('')", "ValueError"},
        {"joined.split(u', ')", "[u'a1', u'b1', u'c1']"},
        {"','.rpljoin(x for x in 'ab').packet()[1]['2@']", "'b'"},
        {"'-'.rpljoin([a]) is a, '-'.rpljoin([7]), '-'.rpljoin([]), '-'.rpljoin(iter('a'))", "(True, 7, '', 'a')"},
        {"'-'.rpljoin(['a', 7])", "TypeError"},
        {"'-'.rpljoin(5)", "TypeError"},
        {"'-'.rpljoin(x for x in ['a', u'b'])", "u'a-b'"},
        {"type(''.rpljoin(['a'] * 10000)) is str, type(''.rpljoin(['a'] * 9999)) is rplstr", "(True, True)"},
        {"str('-'.rpljoin(map(str, range(12))))", "'0-1-2-3-4-5-6-7-8-9-10-11'"},
    });
}

TEST_F(ReplaceableStringsTest, Replacing) {
    run("hi = 'Hi $name'.rplreplace('$name', 'Bob')");
    expect({
        {"hi.packet(), str(hi)", "(('Hi $name', {'name': 'Bob'}), 'Hi Bob')"},
        {"str(hi.rplreplace('$name', 'Ann'))", "'Hi Bob'"},
        {"type('Hi $who'.rplreplace('$name', 'Bob')) is rplstr", "True"},
        {"str('<%s>'.rplformat('Hi $name').rplreplace('$name', 'Bob'))", "'<Hi Bob>'"},
        {"r.rplreplace('a', 'x'), type(r.rplreplace('a', 'x')) is str", "('xb!', True)"},
        {"'aaa'.rplreplace('a', r, 2), 'aaa'.rplreplace('a', 'b', 1)", "('ab!ab!a', 'baa')"},
        {"'abc'.xreplace('a', 'x', 'c'), 'abc'.xreplace()", "('xbc', 'abc')"},
        {"'abc'.xreplace('a', u'x', 'c', 'y')", "u'xby'"},
        {"str('$a$b'.xreplace('$a', '1', '$b', '2'))", "'12'"},
        {"'a'.rpladd('b').packet()", "('$1@$2@', {'1@': 'a', '2@': 'b'})"},
        {"'a'.rpladd(5)", "SystemError"},
    });
}

TEST_F(ReplaceableStringsTest, TooManyInsideEachOtherAreAnErrorNotACrash) {
    run("for i in range(100000): long = long.rpladd('x')");
    expect({
        {"str(long)", "RuntimeError"},
        {"len(long)", "RuntimeError"},
        {"long.packet()", "RuntimeError"},
        {"long.rplreplace('$x', 'y')", "RuntimeError"},
        {"str(r)", "'ab!'"},
    });
}
