#pragma once

#include <span>

#include "particle3d/script/PSAbstractNode.h"
#include "particle3d/script/PSScriptLexer.h"

namespace engine {

/// Arranges tokens into statements. What it can't place it passes over, at times with a word on the standard output.
class PSScriptParser {
public:
    static constexpr int mostBraces = 64;

    /// Nothing when the braces nest too deeply. An object that is never closed counts as a property.
    static PSAbstractNode::List parse(std::span<const PSScriptToken> tokens);
    /// An atom for each word, quote and variable.
    static PSAbstractNode::List parseChunk(std::span<const PSScriptToken> tokens);

private:
    explicit PSScriptParser(std::span<const PSScriptToken> tokens) : _rest(tokens) {}
    /// Up to and including the closing brace; false when there is none.
    bool readStatements(PSAbstractNode::List& statements, const PSAbstractNode* parent, int depth);
    void readStatement(PSAbstractNode& node, int depth);
    void readBody(PSAbstractNode& node, int depth);
    void skipBaseNames(int line);
    bool readImport(PSAbstractNode& node);
    bool readAssignment(PSAbstractNode& node);

    bool nextIs(PSScriptToken::Type type) const { return !_rest.empty() && _rest.front().type == type; }
    bool nextIsText() const { return nextIs(PSScriptToken::TID_WORD) || nextIs(PSScriptToken::TID_QUOTE); }
    /// Empty at the end.
    std::string take();
    /// Takes the next token, and gives it to the node if it is what is wanted.
    bool takeValue(PSAbstractNode& node, bool wanted);

    std::span<const PSScriptToken> _rest;
    bool _tooDeep = false;
};

}  // namespace engine
