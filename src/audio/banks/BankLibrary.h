#pragma once

#include <optional>
#include <unordered_set>

#include "audio/banks/BankFiles.h"
#include "audio/banks/BankSound.h"
#include "audio/banks/BankTaskQueue.h"
#include "audio/banks/SoundBank.h"

namespace engine::wwise {

/// The banks that are loaded, and their decoded sounds. Where two name the same event, parameter or bus, the one loaded
/// later counts. Main thread only.
class BankLibrary {
public:
    struct LoadedBank {
        Id id;
        std::shared_ptr<const SoundBank> text;
        BankFiles files = {};  // Where its sounds were found.
        /// One for each of the text's sounds; null while no event needs it.
        std::vector<std::shared_ptr<BankSound>> sounds = {};
        /// Of a bank that was loaded with its sounds all events play, of another only the prepared ones.
        bool isWhole = false;
        std::unordered_set<Id> preparedEvents = {};

        bool canPlay(Id event) const { return isWhole || preparedEvents.contains(event); }
    };

    /// The context is null on a machine without sound.
    explicit BankLibrary(AudioContext context) : _context(std::move(context)) {}

    /// With or without ".bnk".
    static Id idOfBank(const std::string& name);

    // Tasks for `tasks()`. Each succeeds whole or changes nothing.
    BankTask load(const BankFiles& files, const std::string& name, bool withSounds);
    BankTask unload(Id bank);
    BankTask prepareEvents(const BankFiles& files, std::vector<Id> events);
    BankTask releaseEvents(std::vector<Id> events);
    /// Decodes again all sounds, for another device. Those that can't be had any more are silent.
    BankTask moveTo(AudioContext context);
    BankTaskQueue& tasks() { return _tasks; }

    std::shared_ptr<LoadedBank> findBank(Id bank) const;
    std::shared_ptr<LoadedBank> findBankOfEvent(Id event) const;
    /// 0 for one that no bank names.
    float parameterDefault(Id parameter) const;
    std::optional<float> busSeconds(Id bus) const;

    /// Called when events can't be played any more.
    std::function<void()> onEventsGone;

private:
    struct Decoding;

    std::optional<float> findNumber(std::unordered_map<Id, float> SoundBank::*table, Id id) const;
    bool knowsAll(const std::vector<Id>& events) const;
    void attach(const Decoding& decoding, LoadedBank& bank) const;

    AudioContext _context;
    std::vector<std::shared_ptr<LoadedBank>> _banks;  // The latest first.
    BankTaskQueue _tasks;
};

}  // namespace engine::wwise
