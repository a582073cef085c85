// The forms of the older containers that read files: base/ itself knows no files.
#include "base/Value.h"
#include "base/legacy/__Array.h"
#include "base/legacy/__String.h"
#include "files/FileUtils.h"

namespace engine {

__Array* __Array::createWithContentsOfFile(const std::string& fileName) {
    __Array* array = create();
    for (const Value& value : FileUtils::getInstance()->getValueVectorFromFile(fileName)) {
        array->addObject(__String::create(value.asString()));
    }
    return array;
}

__String* __String::createWithContentsOfFile(const std::string& fileName) {
    return create(FileUtils::getInstance()->getStringFromFile(fileName));
}

}  // namespace engine
