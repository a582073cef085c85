#include "armature/files/CsbDocument.h"

#include <zlib.h>

#include <algorithm>
#include <utility>

#include "base/ByteReader.h"

namespace engine::armature {

static constexpr size_t headerTextSize = 64;
static constexpr size_t largestInflatedBody = size_t{64} << 20;
static constexpr uint64_t objectSize = 12, attributeSize = 8, nodeSize = 16;

bool CsbDocument::load(std::string_view bytes) {
    if (!_body.empty()) return ok();
    ByteReader file(bytes);
    file.skip(headerTextSize);
    const auto size = file.read<uint32_t>();
    const auto packedSize = file.read<uint32_t>();
    file.skip(sizeof(uint32_t));  // The number of objects.
    _attributeArea = file.read<uint32_t>();
    _nodeArea = file.read<uint32_t>();
    _stringPool = file.read<uint32_t>();
    _body = file.text(packedSize ? packedSize : size);
    _failed = !file.ok() || (packedSize && !inflate(_body, size)) || _nodeArea > _body.size();
    if (_failed) return false;

    uint64_t nodesEnd = _body.size();
    for (const uint64_t area : {_attributeArea, _stringPool}) {
        if (area > _nodeArea) nodesEnd = std::min(nodesEnd, area);
    }
    _recordsLeft = (nodesEnd - _nodeArea) / nodeSize;
    _root = nodeAt(_nodeArea);
    return ok();
}

bool CsbDocument::inflate(std::string_view packed, size_t size) {
    if (size > largestInflatedBody) return false;
    _inflated = std::make_unique_for_overwrite<char[]>(size);
    _body = {_inflated.get(), size};
    uLongf inflatedSize = size;
    const int status = uncompress(reinterpret_cast<Bytef*>(_inflated.get()), &inflatedSize,
                                  reinterpret_cast<const Bytef*>(packed.data()), packed.size());
    return status == Z_OK && inflatedSize == size;
}

template <typename T>
T CsbDocument::fieldAt(uint64_t offset) {
    ByteReader body(_body);
    body.seek(offset);
    const T field = body.read<T>();
    _failed |= !body.ok();
    return field;
}

std::string_view CsbDocument::textAt(uint32_t offset) {
    const uint64_t start = _stringPool + offset;
    const size_t end = _failed ? _body.npos : _body.find('\0', start);
    _failed = end == _body.npos;
    if (_failed) return "";
    spend(end - start);
    return _body.substr(start, end - start);
}

void CsbDocument::spend(size_t bytes) {
    _failed |= bytes > _bytesLeft;
    if (!_failed) _bytesLeft -= bytes;
}

bool CsbDocument::countRecord() {
    _failed |= _recordsLeft == 0;
    if (!_failed) --_recordsLeft;
    return ok();
}

CsbNode CsbDocument::nodeAt(uint64_t offset) {
    spend(nodeSize);
    const auto objectIndex = fieldAt<int16_t>(offset);
    const auto attributeIndex = fieldAt<int16_t>(offset + 2);
    CsbNode node;
    node.childCount = fieldAt<uint8_t>(offset + 4);
    node.value = textAt(fieldAt<uint32_t>(offset + 8));
    node.childrenOffset = fieldAt<uint32_t>(offset + 12);

    if (objectIndex >= 0 && attributeIndex >= 0) {
        describeMember(node, objectIndex * objectSize, attributeIndex);
    } else if (objectIndex >= 0) {
        node.type = CsbType::OBJECT;
        node.name = node.value.empty() ? textAt(fieldAt<uint32_t>(objectIndex * objectSize + 4)) : node.value;
    } else if (attributeIndex >= 0) {
        // A value without a descriptor has no children, and keeps its type and name in their fields.
        node.type = static_cast<CsbType>(std::exchange(node.childCount, 0));
        node.name = textAt(node.childrenOffset);
    } else {
        node.type = CsbType::ARRAY;
        node.name = node.value;
    }

    if (node.type == CsbType::BOOL_FALSE || node.type == CsbType::BOOL_TRUE) {
        node.type = node.value.starts_with('0') ? CsbType::BOOL_FALSE : CsbType::BOOL_TRUE;
    }
    if (node.type == CsbType::STRING && node.value == "null") node.value = "";
    return node;
}

void CsbDocument::describeMember(CsbNode& node, uint64_t objectOffset, unsigned attributeIndex) {
    _failed |= attributeIndex >= fieldAt<uint8_t>(objectOffset);
    const uint64_t attribute = _attributeArea + fieldAt<uint32_t>(objectOffset + 8) + attributeIndex * attributeSize;
    node.type = static_cast<CsbType>(fieldAt<uint8_t>(attribute) - 'N');
    node.name = textAt(fieldAt<uint32_t>(attribute + 4));
}

std::vector<CsbNode> CsbDocument::getChildren(const CsbNode& parent) {
    std::vector<CsbNode> children;
    children.reserve(parent.childCount);
    for (unsigned i = 0; i < parent.childCount && ok(); ++i) {
        children.push_back(nodeAt(_nodeArea + parent.childrenOffset + i * nodeSize));
    }
    if (_failed) children.clear();
    return children;
}

}  // namespace engine::armature
