#pragma once

#include <memory>
#include <string>
#include <vector>

namespace engine {

class Mat4;
class Quaternion;
class Vec2;
class Vec3;
class Vec4;

/// A tree of named blocks with name and value pairs, as material files write it:
///
///     sampler stone : base      // keyword, id, and the id of the block it inherits from
///     {
///         path = stone.png
///         ${size} = 2           // a variable, seen in this block and those inside it
///     }
///
/// Every getter takes a property's name; null stands for the one that getNextProperty gave last.
class Properties {
public:
    struct Property {
        std::string name;
        std::string value;
    };
    enum Type { NONE, STRING, NUMBER, VECTOR2, VECTOR3, VECTOR4, MATRIX };

    /// Reads a file, or with "file#id/id" one block of it; null when there is no such block.
    static std::unique_ptr<Properties> createNonRefCounted(const std::string& url);
    Properties(const Properties&) = delete;
    Properties& operator=(const Properties&) = delete;
    std::unique_ptr<Properties> clone() const;

    const std::string& getNamespace() const { return _namespace; }
    const std::string& getId() const { return _id; }

    // Null after the last one; the next call starts again.
    Properties* getNextNamespace();
    const char* getNextProperty();
    void rewind();
    /// The first block with that id, or with that keyword; a block's inside comes before its next neighbour.
    Properties* findNamespace(const std::string& id, bool byKeyword = false, bool recurse = true) const;

    bool exists(const char* name) const;
    Type getType(const char* name = nullptr) const;
    /// The value with its variable put in; `${name}` reads a variable itself.
    const char* getString(const char* name = nullptr, const char* defaultValue = nullptr) const;
    bool setString(const char* name, const char* value);
    const char* getVariable(const std::string& name, const char* defaultValue = nullptr) const;
    void setVariable(const std::string& name, const std::string& value);

    bool getBool(const char* name = nullptr, bool defaultValue = false) const;
    int getInt(const char* name = nullptr) const;
    float getFloat(const char* name = nullptr) const;
    long getLong(const char* name = nullptr) const;

    // These write zeros, or the identity, when there is no such value, and return false.
    bool getMat4(const char* name, Mat4* out) const;
    bool getVec2(const char* name, Vec2* out) const { return parseVec2(getString(name), out); }
    bool getVec3(const char* name, Vec3* out) const { return parseVec3(getString(name), out); }
    bool getVec4(const char* name, Vec4* out) const { return parseVec4(getString(name), out); }
    bool getQuaternion(const char* name, Quaternion* out) const { return parseAxisAngle(getString(name), out); }
    bool getColor(const char* name, Vec3* out) const { return parseColor(getString(name), out); }
    bool getColor(const char* name, Vec4* out) const { return parseColor(getString(name), out); }

    static bool parseVec2(const char* text, Vec2* out);
    static bool parseVec3(const char* text, Vec3* out);
    static bool parseVec4(const char* text, Vec4* out);
    /// An axis and an angle in degrees.
    static bool parseAxisAngle(const char* text, Quaternion* out);
    /// #RRGGBB
    static bool parseColor(const char* text, Vec3* out);
    /// #RRGGBBAA
    static bool parseColor(const char* text, Vec4* out);

    /// A value that names an existing file, as it stands or below the folder of this block or of one around it.
    bool getPath(const char* name, std::string* path) const;
    void setDirectoryPath(const std::string& path) { _directoryPath = path; }

private:
    friend class PropertiesReader;
    using Children = std::vector<std::unique_ptr<Properties>>;

    explicit Properties(Properties* parent) : _parent(parent) {}
    /// A copy to live in another place: variables of the old place are put into the values.
    Properties(const Properties& source, Properties* parent);

    void resolveInheritance();
    void completeFromParent(Properties& heir);
    bool isInheriting() const;
    void mergeWith(const Properties& overrides);
    const Property* find(const char* name) const;

    std::string _namespace;
    std::string _id;
    std::string _parentId;
    std::vector<Property> _properties;
    Children _namespaces;
    std::vector<Property> _variables;
    std::string _directoryPath;
    // The block around this one; it owns this one.
    Properties* _parent;
    // One past the property or block given last; 0 before the first.
    size_t _nextProperty = 0;
    size_t _nextNamespace = 0;
    bool _inheriting = false;
};

}  // namespace engine
