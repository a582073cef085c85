#include "files/plist.h"

#include <plist/plist.h>

#include <cstdlib>
#include <memory>

#include "files/BinaryPlistReader.h"
#include "files/DictMaker.h"
#include "files/FileUtils.h"

namespace engine {

using Node = std::unique_ptr<void, decltype(&plist_free)>;

Value readPlist(std::string_view bytes) {
    // The library only writes: its readers exhaust the stack on deep nesting and take hours over a binary list of 200
    // bytes whose objects share each other.
    Value value = BinaryPlistReader::accepts(bytes) ? BinaryPlistReader(bytes).read() : DictMaker::valueOf(bytes);
    const bool isContainer = value.getType() == Value::Type::MAP || value.getType() == Value::Type::VECTOR;
    return isContainer ? std::move(value) : Value();
}

bool IsParticlePlist(const std::string& name) {
    return FileUtils::getInstance()->getValueMapFromFile(name).contains("maxParticles");
}

static plist_t nodeOf(const ValueMap& map);

/// Null for a value that a list can't hold.
static plist_t nodeOf(const Value& value) {
    switch (value.getType()) {
        case Value::Type::INTEGER:
            return plist_new_uint(static_cast<int64_t>(value.asInt()));
        case Value::Type::FLOAT:
        case Value::Type::DOUBLE:
            return plist_new_real(value.asDouble());
        case Value::Type::BOOLEAN:
            return plist_new_bool(value.asBool());
        case Value::Type::STRING:
            return plist_new_string(value.asString().c_str());
        case Value::Type::MAP:
            return nodeOf(value.asValueMap());
        case Value::Type::VECTOR: {
            plist_t array = plist_new_array();
            for (const Value& element : value.asValueVector()) {
                if (plist_t item = nodeOf(element)) plist_array_append_item(array, item);
            }
            return array;
        }
        default:
            return nullptr;
    }
}

static plist_t nodeOf(const ValueMap& map) {
    plist_t dictionary = plist_new_dict();
    for (const auto& [key, value] : map) {
        if (plist_t item = nodeOf(value)) plist_dict_set_item(dictionary, key.c_str(), item);
    }
    return dictionary;
}

std::string plistText(const ValueMap& map) {
    const Node root(nodeOf(map), plist_free);
    char* text = nullptr;
    uint32_t length = 0;
    plist_to_xml(root.get(), &text, &length);
    std::string result;
    for (const char character : std::string_view(text, text ? length : 0)) {
        // Readers of XML take a bare carriage return for a line feed.
        result += character == '\r' ? "&#13;" : std::string_view(&character, 1);
    }
    std::free(text);
    return result;
}

}  // namespace engine
