#pragma once

#include <cstring>
#include <map>
#include <string>

#include "files/fileHash.h"
#include "files/pakFormat.h"

/// Puts an archive together from stored bytes, as any tool might.
class PakBuilder {
public:
    PakBuilder& add(const std::string& name, const std::string& stored, uint32_t size, uint32_t kind) {
        _index[engine::hashFileName(name)] = {engine::hashFileName(name), static_cast<uint32_t>(32 + _data.size()),
                                              size, static_cast<uint32_t>(stored.size()) | kind};
        _data += stored;
        return *this;
    }
    PakBuilder& add(const std::string& name, const std::string& content) {
        return add(name, content, content.size(), engine::PakIndexEntry::PLAIN);
    }

    std::string bytes() const {
        engine::PakHeader header{{'P', 'A', 'C', 'K'},
                                 static_cast<uint32_t>(_index.size()),
                                 static_cast<uint32_t>(32 + _data.size()),
                                 32,
                                 0,
                                 0,
                                 {}};
        std::string bytes(reinterpret_cast<const char*>(&header), sizeof(header));
        bytes += _data;
        for (const auto& [id, entry] : _index) bytes.append(reinterpret_cast<const char*>(&entry), sizeof(entry));
        return bytes;
    }

private:
    std::string _data;
    std::map<uint32_t, engine::PakIndexEntry> _index;
};
