#include "audio/banks/BankReader.h"

#include <charconv>
#include <cmath>

#include "base/log.h"
#include "files/withoutByteOrderMark.h"

namespace engine::wwise {

static constexpr char blanks[] = " \t\r";

void logBankFault(const std::string& fileName, int line, const std::string& fault) {
    logError("WWISEERROR: %s, line %d: %s", fileName.c_str(), line, fault.c_str());
}

std::optional<SoundBank> BankReader::read(const std::string& fileName, std::string_view text) {
    BankReader reader;
    reader._bank.fileName = fileName;
    text = withoutByteOrderMark(text);
    do {
        const std::string_view line = text.substr(0, text.find('\n'));
        text.remove_prefix(std::min(line.size() + 1, text.size()));
        reader._rest = line.substr(0, line.find('#'));
        ++reader._line;
        reader.readLine();
    } while (!text.empty() && !reader._fault);

    if (!reader._fault) return std::move(reader._bank);
    logBankFault(fileName, reader._line, reader._fault);
    return std::nullopt;
}

void BankReader::readLine() {
    const std::string_view keyword = hasWord() ? word() : "";
    if (_line == 1) {
        require(keyword == "soundbank" && hasWord() && word() == "1", "a bank is a text that begins \"soundbank 1\"");
    } else if (keyword == "parameter") {
        readParameter();
    } else if (keyword == "bus") {
        readBus();
    } else if (keyword == "event") {
        readEvent();
    } else if (_event && keyword == "stop") {
        _event->stops.push_back(name());
    } else if (_event && keyword == "play") {
        readPlay(*_event);
    } else {
        require(keyword != "stop" && keyword != "play", "an action needs an event above it");
        require(keyword.empty(), "unknown keyword");
    }
    require(!hasWord(), "too many words");
}

void BankReader::readParameter() {
    const Id id = name();
    _bank.parameterDefaults[id] = number();
}

void BankReader::readBus() {
    float& seconds = _bank.busSeconds[name()];
    seconds = number();
    require(seconds > 0, "a bus needs more than 0 seconds");
}

void BankReader::readEvent() {
    const auto [entry, isNew] = _bank.events.try_emplace(name());
    require(isNew, "there is an event of this name already");
    _event = &entry->second;
}

void BankReader::readPlay(SoundBank::Event& event) {
    const std::string_view file = word();
    SoundBank::Play& play = event.plays.emplace_back();
    while (hasWord()) readOption(play);
    play.sound = placeOfSound(file, play.range > 0);
}

void BankReader::readOption(SoundBank::Play& play) {
    const std::string_view option = word();
    if (option == "loop") {
        play.loop = true;
    } else if (option == "gain") {
        play.gain = number();
        require(play.gain >= 0, "a gain can't be below 0");
    } else if (option == "range") {
        play.range = number();
        require(play.range > 0, "a range must be above 0");
    } else if (option == "switch" || option == "state") {
        (option == "switch" ? play.switches : play.states).push_back(condition());
    } else if (option == "volume" || option == "pitch") {
        (option == "volume" ? play.volumes : play.pitches).push_back(curve());
    } else {
        require(false, "unknown option");
    }
}

size_t BankReader::placeOfSound(std::string_view file, bool asMono) {
    std::vector<SoundBank::Sound>& sounds = _bank.sounds;
    const auto isIt = [&](const SoundBank::Sound& sound) { return sound.asMono == asMono && sound.file == file; };
    const size_t place = std::find_if(sounds.begin(), sounds.end(), isIt) - sounds.begin();
    if (place == sounds.size()) sounds.push_back({std::string(file), asMono, _line});
    return place;
}

bool BankReader::hasWord() {
    _rest.remove_prefix(std::min(_rest.find_first_not_of(blanks), _rest.size()));
    return !_rest.empty();
}

std::string_view BankReader::word() {
    require(hasWord(), "a word is missing");
    const std::string_view result = _rest.substr(0, _rest.find_first_of(blanks));
    _rest.remove_prefix(result.size());
    return result;
}

float BankReader::number() {
    const std::string_view text = word();
    float value = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    require(error == std::errc() && end == text.data() + text.size() && std::isfinite(value), "a number is expected");
    return value;
}

void BankReader::require(bool holds, const char* fault) {
    if (!holds && !_fault) _fault = fault;
}

}  // namespace engine::wwise
