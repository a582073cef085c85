#pragma once

#include <string>

#include "base/Data.h"
#include "base/Value.h"

namespace engine {

/// The player's small settings, kept from run to run. A value is on disk as soon as it is set.
/// What an older client left in "UserDefault.xml" moves over key by key, whenever one is read or set.
class UserDefault {
public:
    static UserDefault* getInstance();
    static void destroyInstance();

    bool getBoolForKey(const std::string& key, bool otherwise = false);
    int getIntegerForKey(const std::string& key, int otherwise = 0);
    float getFloatForKey(const std::string& key, float otherwise = 0);
    double getDoubleForKey(const std::string& key, double otherwise = 0);
    std::string getStringForKey(const std::string& key, const std::string& otherwise = {});
    Data getDataForKey(const std::string& key, const Data& otherwise = {});

    void setBoolForKey(const std::string& key, bool value);
    void setIntegerForKey(const std::string& key, int value);
    void setFloatForKey(const std::string& key, float value);
    void setDoubleForKey(const std::string& key, double value);
    void setStringForKey(const std::string& key, const std::string& value);
    void setDataForKey(const std::string& key, const Data& value);
    /// The older client's value, if there is one, stays and is found again.
    void deleteValueForKey(const std::string& key);

    static const std::string& getXMLFilePath();
    static bool isXMLFileExist();

private:
    UserDefault() { load(); }

    /// Null when neither this store nor the older file has the key.
    const Value* find(const std::string& key, Value (*convert)(const std::string& oldText));
    void set(const std::string& key, Value value);
    bool store(const std::string& key, Value value);
    void load();
    bool save() const;

    ValueMap _values;
};

}  // namespace engine
