#include "files/plist.h"

#include <plist/plist.h>

#include <climits>
#include <cstdlib>
#include <memory>

#include "files/BinaryPlistReader.h"

namespace engine {

using Node = std::unique_ptr<void, decltype(&plist_free)>;

/// Whether elements are nested deeper than any real list: the library would exhaust the stack on them.
static bool nestsTooDeep(std::string_view xml) {
    const int deepest = 512;
    int depth = 0;
    for (size_t i = xml.find('<'); i + 1 < xml.size(); i = xml.find('<', i + 1)) {
        if (xml[i + 1] == '/') {
            --depth;
        } else if (xml[i + 1] != '!' && xml[i + 1] != '?') {
            const size_t end = xml.find('>', i);
            if (end == std::string_view::npos) return false;
            if (xml[end - 1] != '/' && ++depth > deepest) return true;
        }
    }
    return false;
}

static std::string takeText(char* text) {
    std::string result = text ? text : "";
    std::free(text);
    return result;
}

static Value valueOf(plist_t node);

static ValueMap mapOf(plist_t dictionary) {
    ValueMap map;
    plist_dict_iter position = nullptr;
    plist_dict_new_iter(dictionary, &position);
    while (position) {
        char* key = nullptr;
        plist_t item = nullptr;
        plist_dict_next_item(dictionary, position, &key, &item);
        if (!key) break;
        Value value = valueOf(item);
        std::string name = takeText(key);
        if (!value.isNull()) map.insert_or_assign(std::move(name), std::move(value));
    }
    std::free(position);
    return map;
}

static ValueVector vectorOf(plist_t array) {
    ValueVector vector;
    plist_array_iter position = nullptr;
    plist_array_new_iter(array, &position);
    while (position) {
        plist_t item = nullptr;
        plist_array_next_item(array, position, &item);
        if (!item) break;
        Value value = valueOf(item);
        if (!value.isNull()) vector.push_back(std::move(value));
    }
    std::free(position);
    return vector;
}

static Value valueOf(plist_t node) {
    switch (plist_get_node_type(node)) {
        case PLIST_BOOLEAN: {
            uint8_t value = 0;
            plist_get_bool_val(node, &value);
            return value ? 1 : 0;
        }
        case PLIST_UINT: {
            uint64_t value = 0;
            plist_get_uint_val(node, &value);
            return static_cast<int>(value);
        }
        case PLIST_REAL: {
            double value = 0;
            plist_get_real_val(node, &value);
            return value;
        }
        case PLIST_STRING: {
            char* value = nullptr;
            plist_get_string_val(node, &value);
            return takeText(value);
        }
        case PLIST_ARRAY:
            return vectorOf(node);
        case PLIST_DICT:
            return mapOf(node);
        default:
            return {};
    }
}

static bool isContainer(const Value& value) {
    return value.getType() == Value::Type::MAP || value.getType() == Value::Type::VECTOR;
}

Value readPlist(std::string_view bytes) {
    Value value;
    if (BinaryPlistReader::accepts(bytes)) {
        value = BinaryPlistReader(bytes).read();
    } else if (bytes.size() <= UINT32_MAX && !nestsTooDeep(bytes)) {
        plist_t root = nullptr;
        plist_from_memory(bytes.data(), static_cast<uint32_t>(bytes.size()), &root);
        const Node owner(root, plist_free);
        if (root) value = valueOf(root);
    }
    return isContainer(value) ? std::move(value) : Value();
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
    std::string result(text ? text : "", text ? length : 0);
    std::free(text);
    return result;
}

}  // namespace engine
