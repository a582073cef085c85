#include "particle3d/script/PSScriptCompiler.h"

#include "files/FileUtils.h"
#include "particle3d/script/PSScriptParser.h"

namespace engine {

PSScriptCompiler* PSScriptCompiler::getInstance() {
    static PSScriptCompiler compiler;
    return &compiler;
}

const PSAbstractNode::List* PSScriptCompiler::compile(const std::string& file, bool& isFirstCompile) {
    const auto found = _compiledScripts.find(file);
    isFirstCompile = found == _compiledScripts.end();
    if (!isFirstCompile) return &found->second;

    const std::string text = FileUtils::getInstance()->getStringFromFile(file);
    PSAbstractNode::List statements = PSScriptParser::parse(PSScriptLexer::tokenize(text));
    if (statements.empty()) return nullptr;
    return &(_compiledScripts[file] = std::move(statements));
}

}  // namespace engine
