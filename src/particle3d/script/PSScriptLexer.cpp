#include "particle3d/script/PSScriptLexer.h"

#include <cstdio>

#include "files/withoutByteOrderMark.h"

namespace engine {

using enum PSScriptToken::Type;

std::vector<PSScriptToken> PSScriptLexer::tokenize(std::string_view text) {
    PSScriptLexer lexer(withoutByteOrderMark(text));
    while (!lexer._rest.empty()) lexer.readNext();
    return std::move(lexer._tokens);
}

void PSScriptLexer::readNext() {
    const char first = _rest.front();
    if (_rest.starts_with("//")) {
        take(_rest.find_first_of("\r\n"));
    } else if (_rest.starts_with("/*")) {
        take(_rest.find("*/"));
        take(2);
    } else if (first == ' ' || first == '\t') {
        take(1);
    } else if (first == '\r' || first == '\n') {
        addToken(TID_NEWLINE, 1);
    } else if (first == '{' || first == '}' || first == ':') {
        addToken(first == '{' ? TID_LBRACKET : first == '}' ? TID_RBRACKET : TID_COLON, 1);
    } else if (first == '"') {
        readQuote();
    } else {
        addToken(first == '$' ? TID_VARIABLE : TID_WORD, _rest.find_first_of(" \t\r\n{}:"));
    }
}

void PSScriptLexer::readQuote() {
    take(1);
    std::string text;
    for (bool escaped = false; !_rest.empty();) {
        const char next = take(1).front();
        if (next == '"' && !escaped) return _tokens.push_back({TID_QUOTE, std::move(text), _line});
        if (escaped && next != '"' && next != '\\') text += '\\';
        escaped = next == '\\';
        if (!escaped) text += next;
    }
    std::printf("Exception");
}

std::string_view PSScriptLexer::take(size_t count) {
    const std::string_view taken = _rest.substr(0, count);
    for (size_t i = 0; i < taken.size(); ++i) {
        _line += taken[i] == '\n' || (taken[i] == '\r' && !_rest.substr(i).starts_with("\r\n"));
    }
    _rest.remove_prefix(taken.size());
    return taken;
}

void PSScriptLexer::addToken(PSScriptToken::Type type, size_t length) {
    const int line = _line;
    const std::string_view lexeme = take(length);
    if (type == TID_NEWLINE && !_tokens.empty() && _tokens.back().type == TID_NEWLINE) return;
    _tokens.push_back({type, std::string(lexeme), line});
}

}  // namespace engine
