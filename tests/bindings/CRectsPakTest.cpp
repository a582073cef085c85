#include "support/ScriptTest.h"

using CRectsPakTest = ScriptTest;

TEST_F(CRectsPakTest, PacksForScripts) {
    run("from C_publicEx import CRectsPak\n"
        "p = CRectsPak(256, 256)\n"
        "p.AddNewRect(100, 50, 7)\n"
        "p.AddNewRect('not numbers')\n"
        "p.InsertRects()");
    EXPECT_EQ(eval("p.GetRectInBox(), p.GetRectNumOutBox()"), "(((100, 50, 7, 0, 0, 0),), 0)");

    run("p.AddNewRect(10, 300, 8)\np.InsertRects()");
    EXPECT_EQ(eval("p.GetRectKeyOutBox(), p.GetRectOutBox()"), "((8,), ((10, 300, 8),))");
    EXPECT_EQ(eval("p.TestInsert('ignored'), p.GetTestOutBox()"), "(0, ((10, 300, 8),))");
    run("p.Pot2SizeInsert()");
    EXPECT_EQ(eval("p.GetBoxSize(), p.GetRectNumOutBox(), p.TestInsert()"), "((512, 16), 1, 0)");
    EXPECT_EQ(eval("p.SetBoxSize(300, 10), p.TestInsert(), p.Occupancy()"), "(None, 1, 1.0)");
    EXPECT_EQ(eval("p.GetRectInBox()"), "((300, 10, 8, 0, 0, 1),)");
    EXPECT_EQ(eval("p.Reset(8, 8), p.GetRectInBox()"), "(None, ())");

    EXPECT_EQ(eval("CRectsPak(-1, 5)"), "SystemError");
    EXPECT_EQ(eval("p.SetBoxSize(5, -1)"), "SystemError");
    EXPECT_EQ(eval("p.Reset('wide')"), "TypeError");
    EXPECT_EQ(eval("CRectsPak.Occupancy.__doc__"), "'Get the use rate'");
}
