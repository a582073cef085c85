#include "files/BinaryPlistReader.h"

#include "base/unicode.h"

namespace engine {

/// A big-endian number of 1 to 16 bytes; of a longer one the lower 64 bits.
static uint64_t readNumber(ByteReader& reader, size_t size) {
    uint64_t number = 0;
    const uint8_t* bytes = reader.take(size);
    for (size_t i = 0; bytes && i < size; ++i) number = number << 8 | bytes[i];
    return number;
}

template <typename Real, typename Bits>
static Real readReal(ByteReader& reader) {
    const Bits bits = reader.readBigEndian<Bits>();
    Real value;
    std::memcpy(&value, &bits, sizeof(value));
    return value;
}

Value BinaryPlistReader::fail() {
    _failed = true;
    return {};
}

Value BinaryPlistReader::read() {
    const size_t trailerSize = 32;
    if (_bytes.size() < 8 + trailerSize) return {};
    ByteReader trailer(_bytes.substr(_bytes.size() - trailerSize));
    trailer.skip(6);
    _placeSize = trailer.read<uint8_t>();
    _referenceSize = trailer.read<uint8_t>();
    const auto count = trailer.readBigEndian<uint64_t>();
    const auto top = trailer.readBigEndian<uint64_t>();
    const auto places = trailer.readBigEndian<uint64_t>();
    if (_placeSize < 1 || _placeSize > 8 || _referenceSize < 1 || _referenceSize > 8) return {};
    if (places > _bytes.size() || count > (_bytes.size() - places) / _placeSize) return {};

    _places = _bytes.substr(places, count * _placeSize);
    Value value = readObject(top, 0);
    return _failed ? Value() : std::move(value);
}

Value BinaryPlistReader::readObject(uint64_t number, int depth) {
    const int deepest = 512;
    if (_failed || depth > deepest || number >= _places.size() / _placeSize) return fail();
    ByteReader place(_places.substr(number * _placeSize, _placeSize));
    ByteReader reader(_bytes);
    reader.seek(readNumber(place, _placeSize));

    const auto marker = reader.read<uint8_t>();
    const int kind = marker >> 4;
    uint64_t size = marker & 15;
    if (kind >= 4 && size == 15) size = readNumber(reader, size_t{1} << (reader.read<uint8_t>() & 3));
    // Every object is paid for by its size, however often it is referred to.
    const uint64_t cost = size + sizeof(Value);
    if (!reader.ok() || cost < size || cost > _budget) return fail();
    _budget -= cost;

    switch (kind) {
        case 0:
            return marker == 8 || marker == 9 ? Value(marker == 9 ? 1 : 0) : Value();
        case 1:
            return static_cast<int>(readNumber(reader, size_t{1} << (size & 7)));
        case 2:
            return size == 2 ? Value(readReal<float, uint32_t>(reader)) : Value(readReal<double, uint64_t>(reader));
        case 5:
        case 6:
            return readText(reader, size, kind == 6);
        case 10:
            return readArray(reader, size, depth);
        case 13:
            return readMap(reader, size, depth);
        default:
            return {};
    }
}

std::string BinaryPlistReader::readText(ByteReader& reader, uint64_t length, bool utf16) {
    if (!utf16) {
        const std::string_view text = reader.text(length);
        if (!reader.ok()) fail();
        return std::string(text);
    }
    std::u16string units;
    if (length > reader.left() / 2) return fail().asString();
    units.reserve(length);
    while (units.size() < length) units += reader.readBigEndian<uint16_t>();
    std::string text;
    StringUtils::UTF16ToUTF8(units, text);
    return text;
}

Value BinaryPlistReader::readArray(ByteReader& reader, uint64_t count, int depth) {
    if (count > reader.left() / _referenceSize) return fail();
    ValueVector vector;
    for (uint64_t i = 0; i < count && !_failed; ++i) {
        Value value = readObject(readNumber(reader, _referenceSize), depth + 1);
        if (!value.isNull()) vector.push_back(std::move(value));
    }
    return vector;
}

/// All keys come first, then all values.
Value BinaryPlistReader::readMap(ByteReader& keys, uint64_t count, int depth) {
    if (count > keys.left() / _referenceSize / 2) return fail();
    ByteReader values = keys;
    values.skip(count * _referenceSize);
    ValueMap map;
    for (uint64_t i = 0; i < count && !_failed; ++i) {
        const Value key = readObject(readNumber(keys, _referenceSize), depth + 1);
        Value value = readObject(readNumber(values, _referenceSize), depth + 1);
        if (!value.isNull()) map.insert_or_assign(key.asString(), std::move(value));
    }
    return map;
}

}  // namespace engine
