#include <gtest/gtest.h>

#include <fstream>

#include "base/DeleteQueue.h"
#include "base/RefPtr.h"
#include "files/XmlDocument.h"
#include "files/parseXml.h"
#include "support/damage.h"
#include "support/tempFolder.h"

using namespace engine;

namespace {

std::string write(const std::string& text) {
    const std::string path = tempFolder() + "test.xml";
    std::ofstream(path) << text;
    return path;
}

}  // namespace

TEST(XmlDocument, ElementsOutliveIt) {
    auto* document = new XmlDocument;
    ASSERT_TRUE(document->loadFile(write("<game><level name='1'/><x/><level name='&lt;2'>text</level></game>")));
    const auto game = RefPtr<XmlElement>::adopt(document->firstChildElement("game"));
    document->loadFile("nowhere.xml");
    document->release();
    DeleteQueue::getInstance().flush();

    EXPECT_EQ(game->getText(), nullptr);
    EXPECT_EQ(game->firstChildElement("none"), nullptr);
    const auto first = RefPtr<XmlElement>::adopt(game->firstChildElement("level"));
    const auto second = RefPtr<XmlElement>::adopt(first->nextSiblingElement("level"));
    EXPECT_STREQ(second->attribute("name"), "<2");
    EXPECT_EQ(second->attribute("none"), nullptr);
    EXPECT_STREQ(second->getText(), "text");
    EXPECT_EQ(second->nextSiblingElement("level"), nullptr);
}

TEST(XmlDocument, TellsWhatItCannotRead) {
    const auto document = RefPtr<XmlDocument>::adopt(new XmlDocument);
    EXPECT_FALSE(document->loadFile("nowhere.xml"));
    EXPECT_FALSE(document->loadFile(write("<a><b></a>")));
    EXPECT_FALSE(document->loadFile(write("")));
    EXPECT_EQ(document->firstChildElement("a"), nullptr);
}

TEST(XmlDocument, AnyBytes) {
    const auto document = RefPtr<XmlDocument>::adopt(new XmlDocument);
    damage("<?xml version='1.0'?><!-- c --><a b='&lt;&#65;'><![CDATA[d]]><e/></a>", [&](const std::string& bytes) {
        if (!document->loadFile(write(bytes))) return false;
        const auto root = RefPtr<XmlElement>::adopt(document->firstChildElement("a"));
        return root && root->attribute("b") && root->getText();
    });
}

TEST(ParseXml, MalformedTextIsNoCatastrophe) {
    rapidxml::xml_document<> document;
    std::string good = "<a><b/></a>", bad = "<a><b</a>";
    ASSERT_TRUE(parseXml(document, good.data(), "good.xml"));
    EXPECT_NE(document.first_node("a")->first_node("b"), nullptr);
    testing::internal::CaptureStdout();
    EXPECT_FALSE(parseXml(document, bad.data(), "bad.xml"));
    for (const char* level : {"<a>", "<a b='/>'>", "<a><!-- </a> -->"}) {
        std::string deep;
        for (int i = 0; i < 300000; ++i) deep += level;
        EXPECT_FALSE(parseXml(document, deep.data(), "deep.xml"));
    }
    EXPECT_NE(testing::internal::GetCapturedStdout().find("bad.xml:Parse ERROR: expected >"), std::string::npos);
    EXPECT_EQ(document.first_node(), nullptr);
}
