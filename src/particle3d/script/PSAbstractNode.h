#pragma once

#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <vector>

namespace engine {

using PSValues = std::vector<std::string>;

/// A statement of a particle or material script:
///
///     keyword                              an atom
///     keyword value value ...              a property
///     keyword name value ... { children }  an object
class PSAbstractNode {
public:
    enum Type { ATOM, OBJECT, PROPERTY };
    using List = std::vector<std::unique_ptr<PSAbstractNode>>;

    Type type = ATOM;
    int line = 0;
    std::string keyword;
    /// Only a bare word is a name: a quoted one is the first value.
    std::string name;
    PSValues values;
    List children;
    /// Owns this one.
    const PSAbstractNode* parent = nullptr;

    bool isObject(std::string_view classWord) const { return type == OBJECT && keyword == classWord; }
    std::unique_ptr<PSAbstractNode> clone() const;

    /// Leaves one that is there as it is.
    void addVariable(const std::string& variable) { _variables.try_emplace(variable); }
    void setVariable(const std::string& variable, const std::string& value) { _variables[variable] = value; }
    /// The node's own, or that of the nearest object around it.
    std::optional<std::string> getVariable(const std::string& variable) const;

    // While a file is new, its readers note what they understand of it. Then the log tells its author of the rest.

    void noteUnderstood() const;
    /// In a block: a word that can begin a statement in it.
    void noteKnownWord(std::string_view word) const;
    /// The statement isn't as it should be. Always false.
    bool refuse(const std::string& expected) const;
    /// Once for each statement, with what may stand in its place.
    void logMisunderstood(const std::string& file, const std::set<std::string_view>& knownWords) const;

private:
    struct Notes {
        bool isUnderstood = false;
        std::string expected;
        std::set<std::string_view> knownWords;
    };

    mutable std::unique_ptr<Notes> _notes = std::make_unique<Notes>();
    std::map<std::string, std::string> _variables;
};

}  // namespace engine
