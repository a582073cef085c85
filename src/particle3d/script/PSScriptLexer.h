#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace engine {

struct PSScriptToken {
    enum Type { TID_LBRACKET, TID_RBRACKET, TID_COLON, TID_VARIABLE, TID_WORD, TID_QUOTE, TID_NEWLINE };

    Type type;
    /// Of a quote: what stands between the marks.
    std::string lexeme;
    int line;
};

/// Cuts the text of a script into tokens. Comments are dropped, and line ends that follow each other count as one.
class PSScriptLexer {
public:
    static std::vector<PSScriptToken> tokenize(std::string_view text);

private:
    explicit PSScriptLexer(std::string_view text) : _rest(text) {}
    void readNext();
    void readQuote();
    /// The next characters, or as many as are left.
    std::string_view take(size_t count);
    void addToken(PSScriptToken::Type type, size_t length);

    std::string_view _rest;
    int _line = 1;
    std::vector<PSScriptToken> _tokens;
};

}  // namespace engine
