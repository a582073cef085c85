#include "particle3d/script/PSScriptParser.h"

#include <cstdio>

namespace engine {

using enum PSScriptToken::Type;

static std::unique_ptr<PSAbstractNode> atomOf(const PSScriptToken& token) {
    auto atom = std::make_unique<PSAbstractNode>();
    atom->keyword = token.lexeme;
    atom->line = token.line;
    return atom;
}

PSAbstractNode::List PSScriptParser::parse(std::span<const PSScriptToken> tokens) {
    PSScriptParser parser(tokens);
    PSAbstractNode::List statements;
    // Goes on after each brace that closes nothing.
    while (!parser._rest.empty()) parser.readStatements(statements, nullptr, 0);
    if (parser._tooDeep) statements.clear();
    return statements;
}

PSAbstractNode::List PSScriptParser::parseChunk(std::span<const PSScriptToken> tokens) {
    PSAbstractNode::List atoms;
    for (const PSScriptToken& token : tokens) {
        if (token.type == TID_WORD || token.type == TID_QUOTE || token.type == TID_VARIABLE) {
            atoms.push_back(atomOf(token));
        } else {
            std::printf("unexpected token,%s,%d\n", token.lexeme.c_str(), token.line);
        }
    }
    return atoms;
}

bool PSScriptParser::readStatements(PSAbstractNode::List& statements, const PSAbstractNode* parent, int depth) {
    while (!_rest.empty()) {
        const PSScriptToken& first = _rest.front();
        take();
        if (first.type == TID_RBRACKET) return true;
        if (first.type != TID_WORD) continue;

        auto node = atomOf(first);
        node->parent = parent;
        if (node->keyword == "import") {
            if (!readImport(*node)) continue;
        } else if (node->keyword == "set") {
            if (!readAssignment(*node)) continue;
        } else {
            readStatement(*node, depth);
        }
        statements.push_back(std::move(node));
    }
    return false;
}

void PSScriptParser::readStatement(PSAbstractNode& node, int depth) {
    const bool named = nextIs(TID_WORD);
    while (!_rest.empty() && !nextIs(TID_NEWLINE) && !nextIs(TID_LBRACKET) && !nextIs(TID_RBRACKET)) {
        const PSScriptToken& value = _rest.front();
        takeValue(node, true);
        if (value.type == TID_COLON) skipBaseNames(value.line);
    }
    // The brace may stand on the next line.
    if (nextIs(TID_NEWLINE)) take();
    if (nextIs(TID_LBRACKET)) readBody(node, depth + 1);
    if (node.type != PSAbstractNode::OBJECT || !named) return;
    node.name = std::move(node.values.front());
    node.values.erase(node.values.begin());
}

void PSScriptParser::readBody(PSAbstractNode& node, int depth) {
    take();
    if (depth > mostBraces) {
        _tooDeep = true;
        _rest = {};
    }
    const bool isClosed = readStatements(node.children, &node, depth);
    node.type = isClosed ? PSAbstractNode::OBJECT : PSAbstractNode::PROPERTY;
    if (!isClosed) node.refuse("a \"}\" at its end");
}

/// Objects inherit nothing.
void PSScriptParser::skipBaseNames(int line) {
    if (nextIs(TID_NEWLINE)) take();
    if (!nextIsText()) std::printf("expected object identifier at line %d ScriptParser::parse\n", line);
    while (nextIsText()) take();
}

bool PSScriptParser::readImport(PSAbstractNode& node) {
    if (!takeValue(node, nextIsText())) {
        std::printf("Except,expected import target at line :%d,ScriptParser::parse", node.line);
        return false;
    }
    take();  // "from"
    if (takeValue(node, nextIsText())) return true;
    std::printf("expected import source at line :%d,ScriptParser::parse", node.line);
    return false;
}

bool PSScriptParser::readAssignment(PSAbstractNode& node) {
    if (!takeValue(node, nextIs(TID_VARIABLE))) {
        std::printf("Exception");
        return false;
    }
    if (takeValue(node, nextIsText())) return true;
    std::printf("expected variable value at line %d ScriptParser::parse\n", node.line);
    return false;
}

std::string PSScriptParser::take() {
    if (_rest.empty()) return {};
    std::string lexeme = _rest.front().lexeme;
    _rest = _rest.subspan(1);
    return lexeme;
}

bool PSScriptParser::takeValue(PSAbstractNode& node, bool wanted) {
    std::string value = take();
    if (!wanted) return false;
    node.type = PSAbstractNode::PROPERTY;
    node.values.push_back(std::move(value));
    return true;
}

}  // namespace engine
