#include "audio/banks/BankLibrary.h"

#include <map>

#include "audio/banks/BankReader.h"
#include "audio/decoding/AudioReader.h"
#include "base/log.h"
#include "files/lowerCase.h"

namespace engine::wwise {

static constexpr std::string_view bankExtension = ".bnk";

static std::string withoutExtension(const std::string& name) {
    return lowerCase(name).ends_with(bankExtension) ? name.substr(0, name.size() - bankExtension.size()) : name;
}

/// Only a mono sound can be placed.
static void mixToMono(PcmData& pcm) {
    if (pcm.channels == 1) return;
    auto* samples = reinterpret_cast<int16_t*>(pcm.bytes.data());
    const size_t frames = pcm.bytes.size() / (2 * sizeof(int16_t));
    for (size_t i = 0; i < frames; ++i) samples[i] = static_cast<int16_t>((samples[2 * i] + samples[2 * i + 1]) / 2);
    pcm.bytes.resize(frames * sizeof(int16_t));
    pcm.channels = 1;
}

/// The slow work for one bank. It touches nothing of the library.
struct BankLibrary::Decoding {
    BankFiles files;
    std::shared_ptr<const SoundBank> text;
    std::map<size_t, PcmData> sounds;  // Those that are wanted, by their places in the text.

    Result readText(const std::string& fileName) {
        const std::optional<Data> content = files.read(fileName);
        if (!content) {
            logError("WWISEERROR: %s is not found", fileName.c_str());
            return FILE_NOT_FOUND;
        }
        std::optional<SoundBank> bank = BankReader::read(fileName, content->text());
        if (!bank) return WRONG_FORMAT;
        text = std::make_shared<const SoundBank>(std::move(*bank));
        return DONE;
    }

    /// All that can be, and the first failure.
    Result decodeSounds() {
        Result result = DONE;
        for (auto& [place, pcm] : sounds) {
            const SoundBank::Sound& sound = text->sounds[place];
            const std::optional<Data> content = files.read(sound.file);
            if (const auto reader = content ? AudioReader::open(content->text()) : nullptr) pcm = reader->readAll();
            if (pcm.empty()) {
                logBankFault(text->fileName, sound.line,
                             sound.file + (content ? " can't be decoded" : " is not found"));
                if (result == DONE) result = content ? WRONG_FORMAT : FILE_NOT_FOUND;
            } else if (sound.asMono) {
                mixToMono(pcm);
            }
        }
        return result;
    }
};

Id BankLibrary::idOfBank(const std::string& name) {
    return GetIDFromString(withoutExtension(name));
}

BankTask BankLibrary::load(const BankFiles& files, const std::string& name, bool withSounds) {
    struct Load : Decoding {
        Result result = DONE;
    };
    const auto load = std::make_shared<Load>();
    load->files = files;
    const Id id = idOfBank(name);
    const auto begin = [this, load, id, withSounds] {
        const auto bank = findBank(id);
        if (!bank) return;
        // One that was loaded without its sounds gets them now.
        load->text = bank->text;
        if (bank->isWhole || !withSounds) load->result = ALREADY_LOADED;
    };
    const auto work = [load, fileName = withoutExtension(name).append(bankExtension), withSounds] {
        if (!load->text) load->result = load->readText(fileName);
        if (load->result != DONE || !withSounds) return;
        for (size_t place = 0; place < load->text->sounds.size(); ++place) load->sounds.try_emplace(place);
        load->result = load->decodeSounds();
    };
    const auto finish = [this, load, id, withSounds] {
        if (load->result != DONE) return load->result;
        if (!findBank(id)) _banks.insert(_banks.begin(), std::make_shared<LoadedBank>(LoadedBank{id, load->text}));
        LoadedBank& bank = *findBank(id);
        attach(*load, bank);
        bank.isWhole = withSounds;
        return DONE;
    };
    return {begin, work, finish};
}

BankTask BankLibrary::unload(Id id) {
    return {.finish = [this, id] {
        const auto bank = findBank(id);
        if (!bank) return UNKNOWN;
        std::erase(_banks, bank);
        bank->isWhole = false;
        bank->preparedEvents.clear();
        if (onEventsGone) onEventsGone();
        return DONE;
    }};
}

BankTask BankLibrary::prepareEvents(const BankFiles& files, std::vector<Id> events) {
    struct Preparation {
        std::map<Id, Decoding> banks;
        Result result = DONE;
    };
    const auto preparation = std::make_shared<Preparation>();
    const auto begin = [this, preparation, files, events] {
        if (!knowsAll(events)) {
            preparation->result = UNKNOWN;
            return;
        }
        for (const Id event : events) {
            const auto bank = findBankOfEvent(event);
            Decoding& decoding = preparation->banks[bank->id];
            decoding.files = files;
            decoding.text = bank->text;
            for (const SoundBank::Play& play : bank->text->events.at(event).plays) {
                if (!bank->sounds[play.sound]) decoding.sounds.try_emplace(play.sound);
            }
        }
    };
    const auto work = [preparation] {
        for (auto& [id, decoding] : preparation->banks) {
            if (preparation->result == DONE) preparation->result = decoding.decodeSounds();
        }
    };
    const auto finish = [this, preparation, events] {
        if (preparation->result != DONE) return preparation->result;
        for (const auto& [id, decoding] : preparation->banks) attach(decoding, *findBank(id));
        for (const Id event : events) findBankOfEvent(event)->preparedEvents.insert(event);
        return DONE;
    };
    return {begin, work, finish};
}

static void dropUnneededSounds(BankLibrary::LoadedBank& bank) {
    if (bank.isWhole) return;
    std::vector<std::shared_ptr<BankSound>> needed(bank.sounds.size());
    for (const Id event : bank.preparedEvents) {
        for (const auto& play : bank.text->events.at(event).plays) needed[play.sound] = bank.sounds[play.sound];
    }
    bank.sounds = std::move(needed);
}

BankTask BankLibrary::releaseEvents(std::vector<Id> events) {
    return {.finish = [this, events = std::move(events)] {
        if (!knowsAll(events)) return UNKNOWN;
        for (const auto& bank : _banks) {
            for (const Id event : events) bank->preparedEvents.erase(event);
            dropUnneededSounds(*bank);
        }
        if (onEventsGone) onEventsGone();
        return DONE;
    }};
}

BankTask BankLibrary::moveTo(AudioContext context) {
    const auto decodings = std::make_shared<std::map<std::shared_ptr<LoadedBank>, Decoding>>();
    const auto begin = [this, decodings] {
        for (const auto& bank : _banks) {
            Decoding& decoding = (*decodings)[bank];
            decoding.files = bank->files;
            decoding.text = bank->text;
            for (size_t place = 0; place < bank->sounds.size(); ++place) {
                if (bank->sounds[place]) decoding.sounds.try_emplace(place);
            }
        }
    };
    const auto work = [decodings] {
        for (auto& [bank, decoding] : *decodings) decoding.decodeSounds();
    };
    const auto finish = [this, decodings, context = std::move(context)] {
        _context = context;
        for (const auto& [bank, decoding] : *decodings) attach(decoding, *bank);
        return DONE;
    };
    return {begin, work, finish};
}

void BankLibrary::attach(const Decoding& decoding, LoadedBank& bank) const {
    bank.files = decoding.files;
    bank.sounds.resize(bank.text->sounds.size());
    for (const auto& [place, pcm] : decoding.sounds) bank.sounds[place] = std::make_shared<BankSound>(_context, pcm);
}

// --- Looking up ---

std::shared_ptr<BankLibrary::LoadedBank> BankLibrary::findBank(Id id) const {
    const auto found = std::ranges::find(_banks, id, &LoadedBank::id);
    return found != _banks.end() ? *found : nullptr;
}

std::shared_ptr<BankLibrary::LoadedBank> BankLibrary::findBankOfEvent(Id event) const {
    const auto hasIt = [event](const auto& bank) { return bank->text->events.contains(event); };
    const auto found = std::ranges::find_if(_banks, hasIt);
    return found != _banks.end() ? *found : nullptr;
}

bool BankLibrary::knowsAll(const std::vector<Id>& events) const {
    return std::ranges::all_of(events, [this](Id event) { return findBankOfEvent(event) != nullptr; });
}

std::optional<float> BankLibrary::findNumber(std::unordered_map<Id, float> SoundBank::*table, Id id) const {
    for (const auto& bank : _banks) {
        const auto& numbers = *bank->text.*table;
        if (const auto found = numbers.find(id); found != numbers.end()) return found->second;
    }
    return std::nullopt;
}

float BankLibrary::parameterDefault(Id parameter) const {
    return findNumber(&SoundBank::parameterDefaults, parameter).value_or(0);
}

std::optional<float> BankLibrary::busSeconds(Id bus) const {
    return findNumber(&SoundBank::busSeconds, bus);
}

}  // namespace engine::wwise
