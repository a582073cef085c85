#pragma once

#include <deque>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "script/py.h"

namespace engine {

/// The items of a replaceable string, found where their placeholders stand: a "$" and the item's key.
///
/// A joined string has up to ten thousand items with the keys "0@", "1@" and so on. Those are found by their number,
/// and only the others by their name; so a text is gone through once, however many items there are.
class Placeholders {
public:
    struct Item {
        PyObject* key;
        PyObject* value;
        std::string_view expansion = {};  // Made when it is first asked for.
    };

    /// The dictionary must stay as it is meanwhile.
    explicit Placeholders(PyObject* items);
    Placeholders(const Placeholders&) = delete;
    Placeholders& operator=(const Placeholders&) = delete;

    /// Tells the texts between placeholders, and the items in their places, from left to right.
    template <typename OnText, typename OnItem>
    void walk(std::string_view text, OnText onText, OnItem onItem) {
        size_t told = 0;
        for (size_t at = 0; (at = text.find('$', at)) != std::string_view::npos;) {
            size_t end = ++at;
            Item* item = findKey(text, end);
            if (!item) continue;
            onText(text.substr(told, at - 1 - told));
            onItem(*item);
            told = at = end;
        }
        onText(text.substr(told));
    }

    std::string_view expansionOf(Item& item);

private:
    /// The item whose key stands at this place, of several the one with the longest key; `at` moves behind it.
    Item* findKey(std::string_view text, size_t& at);

    std::vector<Item> _items;
    std::vector<Item*> _byNumber;
    std::map<std::string_view, Item*> _byName;
    std::deque<std::string> _expansions;
};

}  // namespace engine
