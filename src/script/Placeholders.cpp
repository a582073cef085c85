#include "script/Placeholders.h"

#include <algorithm>
#include <charconv>
#include <iterator>

#include "script/rplstr.h"

namespace engine {

/// The length of a key such as "17@" at the start of a text, 0 when none stands there.
static size_t readNumberedKey(std::string_view text, size_t& number) {
    const char* const end = text.data() + text.size();
    const auto [behind, error] = std::from_chars(text.data(), end, number);
    if (error != std::errc() || behind == end || *behind != '@') return 0;
    const size_t digits = behind - text.data();
    return digits > 1 && text[0] == '0' ? 0 : digits + 1;
}

Placeholders::Placeholders(PyObject* items) : _byNumber(PyDict_Size(items) + 1) {
    _items.reserve(_byNumber.size());
    PyObject *key, *value;
    for (Py_ssize_t at = 0; PyDict_Next(items, &at, &key, &value);) {
        Item* item = &_items.emplace_back(Item{key, value});
        const std::string_view name = charactersOf(key);
        size_t number;
        if (readNumberedKey(name, number) == name.size() && number < _byNumber.size()) {
            _byNumber[number] = item;
        } else {
            _byName[name] = item;
        }
    }
}

Placeholders::Item* Placeholders::findKey(std::string_view text, size_t& at) {
    text.remove_prefix(at);
    size_t number;
    const size_t length = readNumberedKey(text, number);
    if (length && number < _byNumber.size() && _byNumber[number]) {
        at += length;
        return _byNumber[number];
    }
    for (auto next = _byName.upper_bound(text); next != _byName.begin(); next = _byName.upper_bound(text)) {
        const auto& [name, item] = *std::prev(next);
        if (text.starts_with(name)) {
            at += name.size();
            return item;
        }
        // Only what both begin with can still be a name.
        text = text.substr(0, std::ranges::mismatch(text, name).in1 - text.begin());
    }
    return nullptr;
}

std::string_view Placeholders::expansionOf(Item& item) {
    if (item.expansion.data()) return item.expansion;
    const bool isPlain = !isReplaceable(item.value);
    return item.expansion = isPlain ? charactersOf(item.value) : _expansions.emplace_back(expandedText(item.value));
}

}  // namespace engine
