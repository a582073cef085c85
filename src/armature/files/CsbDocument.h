#pragma once

#include <cstdint>
#include <memory>
#include <string_view>
#include <vector>

namespace engine::armature {

enum class CsbType { NONE, BOOL_FALSE, BOOL_TRUE, OBJECT, ARRAY, STRING, NUMBER };

/// A node of a CsbDocument, which owns its texts. A zero byte follows each of them.
struct CsbNode {
    CsbType type = CsbType::NONE;
    std::string_view name = "";
    /// Numbers are text too.
    std::string_view value = "";
    unsigned childCount = 0;
    uint32_t childrenOffset = 0;
};

/// The tree of a ".csb" file: tables of nodes, of descriptors that name them, and of texts. The first offset that leads
/// outside makes the document fail for good; from then on no node has children, so a reader may check once, at the end.
class CsbDocument {
public:
    /// Once for a document. The bytes must outlive it.
    bool load(std::string_view bytes);
    bool ok() const { return !_failed; }

    const CsbNode& getRoot() const { return _root; }
    std::vector<CsbNode> getChildren(const CsbNode& parent);
    /// Nodes may share their children, and so describe far more than the file holds. A reader counts each record that
    /// it makes, and the document fails at more records than nodes.
    bool countRecord();

private:
    bool inflate(std::string_view packed, size_t size);
    CsbNode nodeAt(uint64_t offset);
    void describeMember(CsbNode& node, uint64_t objectOffset, unsigned attributeIndex);
    template <typename T>
    T fieldAt(uint64_t offset);
    std::string_view textAt(uint32_t offset);
    void spend(size_t bytes);

    std::unique_ptr<char[]> _inflated;
    std::string_view _body;
    // From the start of the body.
    uint64_t _attributeArea = 0;
    uint64_t _nodeArea = 0;
    uint64_t _stringPool = 0;
    CsbNode _root;
    size_t _recordsLeft = 0;
    /// Of nodes and texts handed out. One long text can be the value of every node.
    size_t _bytesLeft = size_t{256} << 20;
    bool _failed = false;
};

}  // namespace engine::armature
