#include <cstdio>

#include "scene/Director.h"
#include "services/ServiceTest.h"
#include "services/plugins/PluginManager.h"
#include "services/plugins/applicationOpenURL.h"
#include "support/damage.h"
#include "support/files.h"

using namespace engine;
using namespace engine::plugin;
using testing::AllOf;
using testing::HasSubstr;
using testing::Not;

namespace {

class PluginsTest : public ServiceTest {
protected:
    static void SetUpTestSuite() {
        ServiceTest::SetUpTestSuite();
        for (const std::string name : {"Shop", "DeafShop", "Social", "SocialShop", "Counter", "Idler", "../Shop"}) {
            writeFile(tempFolder() + "Contents/PlugIns/" + name + ".so", readFile(TEST_ADAPTER));
        }
        writeFile(tempFolder() + "Contents/PlugIns/Broken.so", "no library");
    }
    void TearDown() override {
        PluginManager::end();
        ServiceTest::TearDown();
    }

    static PluginProtocol& load(const char* name) { return *PluginManager::getInstance()->loadPlugin(name); }
    /// Reports as that adapter would.
    static auto reporterOf(const char* name) {
        void *function = nullptr, *plugin = nullptr;
        EXPECT_EQ(std::sscanf(load(name).callFuncWithParam("reporter").c_str(), "%p %p", &function, &plugin), 2);
        return std::bind_front(reinterpret_cast<adapter_report>(function), plugin);
    }
};

}  // namespace

TEST_F(PluginsTest, AreLibrariesOfTheBundleThatKeepAContract) {
    expect({
        {"CPluginIAP.Create('Shop').GetSDKVersion()", "'1.2'"},
        {"[(a == b, a is b) for a, b in [(CPluginIAP.Create('Shop'), CPluginIAP.Create('Shop'))]]", "[(True, False)]"},
        {"CPluginShare.Create('Shop'), CPluginIAP.Create('SocialShop'), CPluginIAP.Create('')", "(None, None, None)"},
        {"type(CPluginShare.Create('SocialShop')).__name__", "'CPluginShare'"},
    });
    const std::pair<const char*, const char*> failures[] = {
        {"assert not CPluginIAP.Create('Absent')", "Engine: Unable to load class 'Absent'."},
        {"assert not CPluginIAP.Create('Broken')", "Unable to load class 'Broken'."},
        {"assert not CPluginIAP.Create('../Shop')", "Unable to load class '../Shop'."},
        {"assert not CPluginIAP.Create('Idler')", "Plugin Idler not implements a right protocol\n<released>"},
        {"CPluginIAP.Create('DeafShop').SetDebugMode(1)", "Can't find function 'setDebugMode' in class 'DeafShop'"},
        {"assert CPluginShare().GetSDKVersion() == ''", "Plugin  not right initilized"},
    };
    for (const auto& [lines, output] : failures) EXPECT_THAT(outputOf(lines), HasSubstr(output));
}

TEST_F(PluginsTest, SendRequestsAsJson) {
    run("counter, social, shop = CPluginAnalytics.Create('Counter'), CPluginShare.Create('Social'), "
        "CPluginIAP.Create('Shop')");
    const std::pair<const char*, const char*> requests[] = {
        {"counter.StartSession(1); counter.StopSession()", "<startSession []>\n<stopSession []>"},
        {"counter.SetDebugMode(1)", "<setDebugMode: [true]>"},
        {"counter.LogEvent('won')", R"(<logEvent:withParam: ["won",{}]>)"},
        {R"(counter.LogEvent('"', paramInfo={'b': '\n', 'a': u'\xe9'}))", R"(["\"",{"a":"é","b":"\n"}]>)"},
        {"social.ConfigDeveloperInfo({'id': '7'})", R"(<configDeveloperInfo: [{"id":"7"}]>)"},
        {"social.Share({'text': 'hi', 'count': 3})", R"(<share: [{"count":"","text":"hi"}]>)"},
        {"social.Login(None, {}); social.Logout()", "<login: [{}]>\n<logout []>"},
        {"shop.GetProductList(['b', 'a', 'b'], None)", R"(<requestProducts: [["a","b"]]>)"},
        {"shop.RestoreProducts(None, None, appUserName='me')",
         R"(<restoreCompletedTransactionsWithAppUserName: ["me"]>)"},
    };
    for (const auto& [lines, output] : requests) EXPECT_THAT(outputOf(lines), HasSubstr(output));
    expect({{"social.ConfigDeveloperInfo({'id': 7})", "TypeError"},
            {"social.Share([])", "TypeError"},
            {"social.Share({1: ''})", "TypeError"}});

    const PluginProtocol& counter = load("Counter");
    EXPECT_EQ(counter.callFuncWithParam("echo", {1, true, PluginParam(), "x"}),
              R"({"Param1":1,"Param2":true,"Param4":"x"})");
    EXPECT_EQ(counter.callFloatFuncWithParam("echo", {0.5f}), 0.5f);
    EXPECT_EQ(counter.callIntFuncWithParam("echo", {-7}), -7);
    EXPECT_TRUE(counter.callBoolFuncWithParam("echo", {true}));
    EXPECT_EQ(counter.callStringFuncWithParam("unknown"), "");
}

TEST_F(PluginsTest, HandReportsToTheirListenersInOrder) {
    run("social, shop = CPluginShare.Create('Social'), CPluginIAP.Create('Shop')\n"
        "social.SetResultListener(hear); social.Login(hear, {}); social.DoMiscFunc({}, hear)\n"
        "shop.GetProductList([], hear); shop.RestoreProducts(hear, hear)");
    const auto social = reporterOf("Social"), shop = reporterOf("Shop");
    social("onLoginResult", R"([0, {"name": ["é", 1.5]}])");
    social("onLoginResult", "[1, null]");
    social("onShareResult", R"([0, "sent"])");
    shop("onRequestProduct", R"([true, ["gem"]])");
    shop("onRestoreOneProduct", R"(["gem"])");
    shop("onRestoreAllFinished", R"([false, "late"])");
    EXPECT_EQ(eval("calls"), "[]");
    EXPECT_EQ(
        heard(),
        R"([(2, None), (0, {'name': ['\xc3\xa9', 1.5]}), (1, None), (0, 'sent'), (1, ['gem']), ('gem',), (0, 'late')])");

    run("social.Share({}); shop.GetOrderID('gem', hear)");
    EXPECT_EQ(heard(), "[(1, 'Share info error'), (0, 'ios plugin not support GetOrderId.')]");

    const std::pair<const char*, const char*> malformed[] = {{"onShareResult", "[0]"},
                                                             {"onShareResult", "{}"},
                                                             {"onShareResult", "[0, 1"},
                                                             {"onPayResult", R"([0, ""])"},
                                                             {nullptr, nullptr}};
    for (const auto& [result, arguments] : malformed) {
        social(result, arguments);
        EXPECT_THAT(outputOf(endFrame), HasSubstr("malformed report"));
    }
    EXPECT_EQ(heard(), "[]");
    outputOf([&] {
        damage(R"([0, {"name": ["a\u00e9", 1.5, null]}])", [&](const std::string& bytes) {
            social("onLoginResult", bytes.c_str());
            return heard() != "[]";
        });
    });
}

TEST_F(PluginsTest, PayForOneProductAtATime) {
    run("shop = CPluginIAP.Create('Shop')\n"
        "def paid(*result):\n"
        "    hear(*result)\n"
        "    if result[2] == {'id': 'gem'}: shop.PayForProduct({'id': 'sword'})\n"
        "shop.SetResultListener(paid)\n"
        // Neither is sent, so neither stands in the way.
        "CPluginIAP().PayForProduct({'id': 'a'}); CPluginIAP.Create('DeafShop').PayForProduct({'id': 'b'})\n"
        "shop.PayForProduct({}); shop.PayForProduct({'id': 'gem'})");
    EXPECT_THAT(outputOf("shop.PayForProduct({'id': 'hat'})"),
                AllOf(HasSubstr("Now is paying"), Not(HasSubstr("hat"))));
    EXPECT_EQ(heard(), "[(1, 'Product info error', {}), (0, 'paid', {'id': 'gem'})]");
    EXPECT_EQ(heard(), "[(0, 'paid', {'id': 'sword'})]");
}

TEST_F(PluginsTest, ForgetListenersAndThePurchaseAtARestart) {
    run("old = CPluginIAP.Create('Shop'); old.SetResultListener(hear); old.PayForProduct({'id': 'gem'})");
    const auto late = reporterOf("Shop");
    Director::getInstance()->reset();
    run("shop = CPluginIAP.Create('Shop'); shop.SetResultListener(hear); shop.PayForProduct({'id': 'hat'})");
    EXPECT_EQ(heard(), "[(0, 'paid', {'id': 'hat'})]");

    run("old.SetResultListener(hear); del old");
    EXPECT_THAT(outputOf(endFrame), HasSubstr("<released>"));
    late("onPayResult", R"([0, "paid"])");
    EXPECT_EQ(heard(), "[]");
}

TEST_F(PluginsTest, AreAskedAboutAnAddressBeforeTheScripts) {
    load("Social");
    ScriptHooks& hooks = Director::getInstance()->getScriptHooks();
    run("def refuse(*arguments): hear(*arguments); return 0");
    hooks.set(ScriptHooks::OPEN_URL, PyDict_GetItemString(names.get(), "refuse"));
    EXPECT_TRUE(applicationOpenURL("social://back", "browser"));
    EXPECT_TRUE(applicationOpenURL({}, "social://back", "browser", "note"));
    EXPECT_FALSE(applicationOpenURL("game://room", "browser"));
    EXPECT_EQ(heard(), "[('room', 'browser')]");
    hooks.clear();
}
