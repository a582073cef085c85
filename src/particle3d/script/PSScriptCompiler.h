#pragma once

#include "particle3d/script/PSAbstractNode.h"

namespace engine {

/// Reads each particle or material script once and keeps its statements. Main thread only.
class PSScriptCompiler {
public:
    static PSScriptCompiler* getInstance();

    /// Null, and nothing kept, for a file without statements. They last until the scripts are cleared.
    const PSAbstractNode::List* compile(const std::string& file, bool& isFirstCompile);
    void clearCompiledScripts() { _compiledScripts.clear(); }

private:
    std::map<std::string, PSAbstractNode::List> _compiledScripts;
};

}  // namespace engine
