#include "scene/events/TouchInput.h"

#include "support/ScriptTest.h"

using namespace engine;

namespace {

using Contact = TouchInput::Contact;

class TouchInputTest : public ScriptTest {
protected:
    void TearDown() override {
        for (intptr_t id = 0; id < 20; ++id) input->handleTouchesEnd({{id, {}}});
        input->setTouchFilterCallback(nullptr);
        input->setTouchForceFilterCallback(nullptr);
        ScriptTest::TearDown();
    }
    PyObject* function(const char* name) { return PyDict_GetItemString(names.get(), name); }
    std::vector<int> numbers() const {
        std::vector<int> result;
        for (const Touch* touch : input->getAllTouches()) result.push_back(touch->getID());
        return result;
    }

    TouchInput* input = TouchInput::getInstance();
};

}  // namespace

TEST_F(TouchInputTest, FilterHearsOfEverythingAndHidesWhatItRefuses) {
    ASSERT_TRUE(run(R"(
heard = []
refused = None
def filter(code, number, x, y):
    heard.append((code, number, x, y))
    return code != refused
)"));
    input->setTouchFilterCallback(function("filter"));
    input->handleTouchesBegin({{7, {1, 2}, 1}});
    input->handleTouchesMove({{7, {3, 4}}});
    ASSERT_TRUE(run("refused = 1"));
    input->handleTouchesMove({{7, {5, 6}}});
    ASSERT_EQ(input->getAllTouches().size(), 1u);
    EXPECT_EQ(input->getAllTouches()[0]->getLocationInView(), Vec2(3, 4));
    EXPECT_EQ(input->getAllTouches()[0]->getMode(), 1);
    ASSERT_TRUE(run("refused = 2"));
    input->handleTouchesCancel({{7, {7, 8}}});
    EXPECT_TRUE(numbers().empty());
    EXPECT_EQ(eval("heard"), "[(0, 0, 1.0, 2.0), (1, 0, 3.0, 4.0), (1, 0, 5.0, 6.0), (2, 0, 7.0, 8.0)]");

    ASSERT_TRUE(run("refused = 0\ndel heard[:]"));
    input->handleTouchesBegin({{7, {1, 2}}});
    input->handleTouchesMove({{7, {3, 4}}});
    input->handleTouchesEnd({{7, {3, 4}}});
    EXPECT_EQ(eval("heard"), "[(0, 0, 1.0, 2.0)]");
}

TEST_F(TouchInputTest, ForceFilterDecidesAndFailingFiltersDont) {
    ASSERT_TRUE(run("no = lambda *values: 0\nyes = lambda *values: 1\nnone = lambda *values: None"));
    input->setTouchFilterCallback(function("no"));
    input->setTouchForceFilterCallback(function("yes"));
    input->handleTouchesBegin({{1, {}}});
    EXPECT_EQ(numbers(), std::vector<int>{0});
    input->setTouchForceFilterCallback(function("none"));
    input->handleTouchesBegin({{2, {}}});
    EXPECT_EQ(numbers(), std::vector<int>{0});
    input->setTouchFilterCallback(function("none"));
    input->handleTouchesBegin({{2, {}}});
    EXPECT_EQ(numbers(), (std::vector<int>{0, 1}));
}

TEST_F(TouchInputTest, TakesFifteenTouchesAndTheLowestFreeNumber) {
    for (intptr_t id = 0; id < 16; ++id) input->handleTouchesBegin({{id, {}}});
    EXPECT_EQ(numbers().size(), 15u);
    input->handleTouchesEnd({{4, {}}, {9, {}}});
    input->handleTouchesBegin({{15, {}}});
    EXPECT_EQ(numbers().size(), 14u);
    EXPECT_EQ(numbers()[4], 4);
}

TEST_F(TouchInputTest, TouchesOfScriptsKeepOutOfTheWay) {
    for (int index : {-1, 15, 1000000}) input->sendSimulateTouchEvent(0, index, 0, 0);
    input->sendSimulateTouchEvent(0, 0, 0, 0);
    EXPECT_TRUE(numbers().empty());
    // The finger gets a place of its own, and a script can't take that.
    input->handleTouchesBegin({{8, {}}});
    EXPECT_EQ(numbers(), std::vector<int>{1});
    input->sendSimulateTouchEvent(0, 1, 0, 0);
    EXPECT_EQ(input->getAllTouches()[0]->getMode(), 0);
    input->sendSimulateTouchEvent(2, 0, 0, 0);
    input->handleTouchesBegin({{9, {}}});
    EXPECT_EQ(numbers(), (std::vector<int>{0, 1}));
}
