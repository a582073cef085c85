#include "scene/nodeUtils.h"

#include <gtest/gtest.h>

#include "scene/Node.h"

using namespace engine;

static Node* childWithSize(Node* parent, float x, float width, float height) {
    Node* child = Node::create();
    child->setPosition(x, 0);
    child->setContentSize({width, height});
    parent->addChild(child);
    return child;
}

TEST(NodeUtils, BoundsHoldWhatIsVisible) {
    Node* root = Node::create();
    EXPECT_TRUE(utils::getCascadeBoundingBox(root).equals(Rect::ZERO));

    root->setPosition(100, 0);
    root->setScale(2);
    childWithSize(root, 10, 5, 6);
    childWithSize(root, -90, 5, 60)->setVisible(false);
    childWithSize(root, -90, 5, 0);
    EXPECT_TRUE(utils::getCascadeBoundingBox(root).equals({120, 0, 10, 12}));
    root->setContentSize({1, 20});
    EXPECT_TRUE(utils::getCascadeBoundingBox(root).equals({100, 0, 30, 40}));
}

TEST(NodeUtils, FindsAllChildrenOfAName) {
    Node* root = Node::create();
    for (const char* name : {"tree", "stone", "tree"}) root->addChild(Node::create(), 0, std::string(name));
    EXPECT_EQ(utils::findChildren(root, "tree").size(), 2u);
    EXPECT_TRUE(utils::findChildren(root, "river").empty());
}

TEST(NodeUtils, TheFirstNodeOfANameIsTheOneMetFirst) {
    Node* root = Node::create();
    Node* branch = Node::create();
    root->addChild(branch, 0, std::string("branch"));
    branch->addChild(Node::create(), 0, std::string("leaf"));
    root->addChild(Node::create(), 0, std::string("leaf"));
    EXPECT_EQ(FindNodeByName(root, "leaf"), branch->getChildren().at(0));
    EXPECT_EQ(FindNodeByName(branch, "branch"), branch);
    EXPECT_EQ(FindNodeByName(root, "river"), nullptr);
}
