#pragma once

#include <optional>
#include <string_view>

#include "audio/banks/SoundBank.h"

namespace engine::wwise {

/// Reads the text of a bank, line by line. Any thread.
class BankReader {
public:
    /// Nothing, with the file and the line in the error log, unless every line is understood.
    static std::optional<SoundBank> read(const std::string& fileName, std::string_view text);

private:
    BankReader() = default;

    void readLine();
    void readParameter();
    void readBus();
    void readEvent();
    void readPlay(SoundBank::Event& event);
    void readOption(SoundBank::Play& play);
    size_t placeOfSound(std::string_view file, bool asMono);

    // These take from the line. What isn't there, or is wrong, sets the fault.
    bool hasWord();
    std::string_view word();
    Id name() { return GetIDFromString(std::string(word())); }
    float number();
    SoundBank::Condition condition() { return {name(), name()}; }
    SoundBank::Curve curve() { return {name(), number(), number(), number(), number()}; }
    void require(bool holds, const char* fault);

    SoundBank _bank;
    SoundBank::Event* _event = nullptr;  // The one that the actions belong to.
    std::string_view _rest;              // Of the line.
    int _line = 0;
    const char* _fault = nullptr;  // The first.
};

/// The line in the error log for what is wrong with a bank.
void logBankFault(const std::string& fileName, int line, const std::string& fault);

}  // namespace engine::wwise
