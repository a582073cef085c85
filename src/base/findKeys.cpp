#include "base/findKeys.h"

#include <algorithm>
#include <iterator>
#include <set>

#include "base/UTF8String.h"

namespace engine {

int findKeys(const std::string& text, const std::vector<std::string>& keys, int distance) {
    const UTF8String whole(text);
    const UTF8String::Characters& characters = whole.getCharList();
    auto from = characters.begin(), previous = characters.end();
    for (const std::string& key : keys) {
        const UTF8String wanted(key);
        const auto found =
            std::search(from, characters.end(), wanted.getCharList().begin(), wanted.getCharList().end());
        if (found == characters.end()) return -1;
        if (previous != characters.end() && distance >= 0) {
            const std::set<std::string> between(from, found);
            if (std::ssize(between) > distance) return -1;
        }
        previous = found;
        from = std::next(found);
    }
    return previous == characters.end() ? -1 : static_cast<int>(previous - characters.begin());
}

}  // namespace engine
