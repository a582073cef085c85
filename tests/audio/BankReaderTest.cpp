#include "audio/banks/BankReader.h"

#include <gmock/gmock.h>

#include "support/damage.h"

using namespace engine::wwise;

static const std::string wholeBank =
    "soundbank 1 # cars\r\n"
    "\r\n"
    "parameter Speed 2.5\r\n"
    "bus hall 1\n"
    "event Drive\n"
    "\tstop idle\n"
    "  play motor.wav range 9 pitch speed 10 2 0 1 loop gain 0.5 switch road wet state time day volume speed 1 0 1 1\n"
    "  play motor.wav#unplaced\n"
    "event idle\n"
    "  play motor.wav";

TEST(BankReader, ReadsEveryKindOfLine) {
    const auto bank = BankReader::read("cars.bnk", "\xEF\xBB\xBF" + wholeBank);
    ASSERT_TRUE(bank);
    EXPECT_EQ(bank->parameterDefaults.at(GetIDFromString("SPEED")), 2.5f);
    EXPECT_EQ(bank->sounds.size(), 2u) << "placed and not";
    const SoundBank::Play& play = bank->events.at(GetIDFromString("drive")).plays.at(0);
    const SoundBank::Curve pitch = play.pitches.at(0), step = play.volumes.at(0);
    EXPECT_EQ((std::array{pitch.at(-1), pitch.at(5), pitch.at(11)}), (std::array{1.0f, 1.5f, 2.0f}));
    EXPECT_EQ((std::array{step.at(0), step.at(1)}), (std::array{0.0f, 1.0f}));
}

TEST(BankReader, NamesTheLineThatItDoesNotUnderstand) {
    const std::pair<std::string, std::string> cases[] = {
        {"", "line 1: a bank is a text"},
        {"soundbank 2", "line 1: a bank is a text"},
        {"soundbank 1\n\nplay a.wav", "line 3: an action needs an event"},
        {"soundbank 1\nevnt a", "line 2: unknown keyword"},
        {"soundbank 1\nevent a b", "line 2: too many words"},
        {"soundbank 1\nevent a\nevent A", "line 3: there is an event"},
        {"soundbank 1\nparameter a", "line 2: a word is missing"},
        {"soundbank 1\nparameter a nan", "line 2: a number"},
        {"soundbank 1\nbus a 1,5", "line 2: a number"},
        {"soundbank 1\nevent a\nplay a.wav loops", "line 3: unknown option"},
        {"soundbank 1\nevent a\nplay a.wav range 0", "line 3: a range"},
    };
    for (const auto& [text, fault] : cases) {
        testing::internal::CaptureStdout();
        const bool isRead = BankReader::read("x.bnk", text).has_value();
        EXPECT_THAT(testing::internal::GetCapturedStdout(), testing::HasSubstr("x.bnk, " + fault));
        EXPECT_FALSE(isRead) << text;
    }
}

TEST(BankReader, AnyBytes) {
    damage(wholeBank, [](const std::string& bytes) { return BankReader::read("any.bnk", bytes).has_value(); });
}
