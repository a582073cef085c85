// Writes docs/scripts.md from the binding tables: describe-scripts FILE
#include <cctype>
#include <cstdio>
#include <fstream>
#include <regex>
#include <set>

#include "script/ScriptType.h"
#include "script/interpreter.h"
#include "script/scriptCatalog.h"

using namespace engine;
using Words = std::vector<std::string>;

static constexpr char introduction[] = R"(# All that scripts can call

`build/release/bin/describe-scripts docs/scripts.md` writes this page from the client's own tables. The pages of the
[areas](README.md) tell what the calls do.

Behind an argument's name stands its kind, unless it is a text or a number with a point, as the name tells. One with `=`
may be left out, or given by its name. Behind `->` stands the result; a `flag` comes back as 0 or 1, and an object may be
None.
)";

// --- From C++ types to words ---

/// At the commas outside of brackets.
static Words split(const std::string& list) {
    Words items(!list.empty());
    int depth = 0;
    for (const char letter : list) {
        depth += (letter == '<' || letter == '(' || letter == '{') - (letter == '>' || letter == ')' || letter == '}');
        if (letter == ',' && depth == 0) {
            items.emplace_back();
        } else if (letter != ' ' || !items.back().empty()) {
            items.back() += letter;
        }
    }
    return items;
}

static std::string join(const Words& items) {
    std::string list;
    for (const std::string& item : items) list += (list.empty() ? "" : ", ") + item;
    return list;
}

/// A C++ type without namespaces and decoration, and its template arguments.
struct Type {
    explicit Type(const std::string& spelling) {
        const size_t open = spelling.find('<'), close = spelling.rfind('>');
        const bool endsInArguments = open != std::string::npos && spelling.find("::", close) == std::string::npos;
        if (endsInArguments) arguments = split(spelling.substr(open + 1, close - open - 1));
        static const std::regex decoration(R"(^.*::|const | *[*&]| +$)");
        name = std::regex_replace(endsInArguments ? spelling.substr(0, open) : spelling, decoration, "");
        isPointer = spelling.ends_with('*') || spelling.ends_with('&');
    }

    std::string name;
    Words arguments;
    bool isPointer;
};

/// The arguments that scripts give for a parameter of this type.
static Words wordsFor(const std::string& spelling) {
    static const std::map<std::string, std::string> plain = {
        {"bool", "flag"},
        {"float", "float"},
        {"double", "float"},
        {"unsigned char", "byte"},
        {"char", "str"},
        {"basic_string", "str"},
        {"basic_string_view", "bytes"},
        {"TextOrNone", "str or None"},
        {"OptString", "str"},
        {"_object", "object"},
        {"ScriptCallback", "callable"},
        {"AnyArguments", ""},
        {"Numbers", "[float]"},
        {"TextList", "[str]"},
        {"RequiredTextList", "[str]"},
        {"Vec2", "x, y"},
        {"Cell", "x, y"},
        {"Vec3", "x, y, z"},
        {"Vec4", "x, y, z, w"},
        {"Quaternion", "x, y, z, w"},
        {"Size", "width, height"},
        {"Rect", "x, y, width, height"},
        {"Color3B", "red, green, blue"},
        {"Color4B", "red, green, blue, alpha"},
        {"Color4F", "red, green, blue, alpha"},
        {"BlendFunc", "source, destination"},
        {"Mat4", "16 floats"},
        {"Ref", "object"},
        {"Director", "CDisplayLinkDirector"},
        {"GLProgramState", "CShaderState"},
        {"CCKvMap", "CMapObject"},
        {"CCKvMapSceneManager", "CMapSceneManager"},
        {"SimpleAudioEngine", "CAudioEngine"},
        {"FiniteTimeAction", "action"},
        {"ActionInterval", "action"},
        {"Action", "action"},
    };
    const Type type(spelling);
    if (const auto known = plain.find(type.name); known != plain.end()) return split(known->second);
    if (type.name == "tuple") {
        Words items;
        for (const std::string& item : type.arguments) items.push_back(join(wordsFor(item)));
        return items;
    }
    if (!type.arguments.empty()) {
        const std::string inner = join(wordsFor(type.arguments[0]));
        if (type.name == "Grouped" || type.name == "InTuple") return {"(" + inner + ")"};
        if (type.name == "vector" || type.name == "Vector" || type.name == "ListOrNone") return {"[" + inner + "]"};
        return {inner};
    }
    if (!type.isPointer && spelling.find("::") == std::string::npos) return {"int"};
    static const std::regex scriptName("C[A-Z][a-z].*");
    const std::string name = std::regex_match(type.name, scriptName) ? type.name : "C" + type.name;
    for (const auto& [_, module] : scriptCatalog()) {
        if (module.types.contains(name)) return {name};
    }
    return {type.isPointer ? "object" : "int"};  // An enumeration.
}

/// "=10", only "=" where the value can't be shown, and empty for one that must be given.
static std::string defaultOf(const Type& type) {
    if (type.name == "optional" || type.name == "OptString" || type.name == "TextList") {
        return "=";
    }
    if (type.name != "Opt") return "";
    const std::string kind = wordsFor(type.arguments[0])[0];
    const std::string value = type.arguments.size() > 1 ? type.arguments[1] : "0";
    if (kind == "flag") return value.starts_with("true") ? "=1" : "=0";
    if (kind != "float" && kind != "int" && kind != "byte") return "=";
    const char* digits = &value[value.rfind(')') + 1];
    if (std::isalpha(static_cast<unsigned char>(*digits))) return "=";  // The name of an enumerator.
    char number[32];
    std::snprintf(number, sizeof number, "=%.*g", kind == "float" ? 6 : 10, std::atof(digits));
    return number;
}

/// "camera: int", but "x" and "text": numbers and texts need no kind.
static std::string describeArgument(const std::string& name, const std::string& kind) {
    static const std::set<std::string> told = {"str",   "float",  "x",   "y",     "z",    "w",
                                               "width", "height", "red", "green", "blue", "alpha"};
    return told.contains(kind) || kind == name ? name : name + ": " + kind;
}

static std::string describe(const ScriptSignature& signature, bool withResult) {
    if (!signature.spelling) return signature.arguments.empty() ? "(...)" : std::string(signature.arguments);

    const std::string spelling = signature.spelling;
    // "... [with Signature = RESULT(PARAMETERS)]"
    const size_t start = spelling.find("= ") + 2, open = spelling.find('(', start), close = spelling.rfind(')');
    Words kinds, defaults;
    for (const std::string& parameter : split(spelling.substr(open + 1, close - open - 1))) {
        for (const std::string& kind : wordsFor(parameter)) {
            kinds.push_back(kind);
            defaults.push_back(defaultOf(Type(parameter)));
        }
    }
    const int total = static_cast<int>(kinds.size());
    for (int i = 0; i < total; ++i) {
        kinds[i] = describeArgument(std::string(signature.argumentName(i, total)), kinds[i]) + defaults[i];
    }

    const std::string result = spelling.substr(start, open - start);
    if (!withResult || result == "void") return "(" + join(kinds) + ")";
    const Words results = wordsFor(
        Type(result).name == "Owned" || Type(result).name == "RefPtr" ? Type(result).arguments[0] + "*" : result);
    return "(" + join(kinds) + ") -> " + (results.size() > 1 ? "(" + join(results) + ")" : join(results));
}

// --- The page ---

static void writeMethods(std::ostream& page, std::span<const ScriptMethod> methods, const std::string& owner) {
    for (const ScriptMethod& method : methods) {
        const bool isBare = !method.signature.spelling && (method.flags & METH_NOARGS);
        page << "    " << (method.isStatic ? owner : "") << method.signature.callName()
             << (isBare ? "()" : describe(method.signature, true));
        if (method.documentation) page << "  # " << method.documentation;
        page << '\n';
    }
}

/// Empty for an ancestor that only lends its methods.
static std::string headingOf(const ScriptType* type) {
    if (type == &cRef) return "every object";
    for (const auto& [_, module] : scriptCatalog()) {
        for (const auto& [name, listed] : module.types) {
            if (listed == type) return name;
        }
    }
    return type->name == std::string_view("CAction") ? "every action" : "";
}

static void writeType(std::ostream& page, const std::string& name, const ScriptType& type) {
    page << "\n### " << name << "\n\n";
    if (type.creator.initialise) page << "    " << name << describe(type.creator.signature, false) << '\n';
    const ScriptType* from = &type;
    do {
        writeMethods(page, from->methods, name + ".");
        from = from->ancestor;
    } while (from && headingOf(from).empty());
    if (from) page << "\nAnd the methods of " << headingOf(from) << ".\n";
}

int main(int count, char** arguments) {
    if (count != 2) return std::fputs("describe-scripts FILE\n", stderr), 2;
    StartPython(3);
    std::ofstream page(arguments[1]);
    page << introduction << "\n## What many types share\n";
    writeType(page, "every object", cRef);
    writeType(page, "every action", *scriptCatalog()["C_object"].types.at("CMoveTo")->ancestor);
    for (const auto& [name, module] : scriptCatalog()) {
        if (name.starts_with('_')) continue;
        page << "\n## " << name << '\n';
        for (const auto functions : module.functions) {
            if (!functions.empty()) writeMethods(page << '\n', functions, "");
        }
        for (const auto& [typeName, type] : module.types) writeType(page, typeName, *type);
    }
    page.close();
    std::_Exit(!page);
}
