#pragma once

#include <initializer_list>
#include <string>

#include "base/Clonable.h"
#include "base/legacy/ccArray.h"

namespace engine {

class DataVisitor;

/// An array of objects that is an object itself. New code uses Vector.
class __Array : public Ref, public Clonable {
public:
    static __Array* create() { return createWithCapacity(0); }
    /// Up to the first null; null when it comes first.
    static __Array* create(std::initializer_list<Ref*> objects);
    static __Array* createWithObject(Ref* object) { return create({object}); }
    static __Array* createWithCapacity(int64_t capacity);
    /// One __String for each element of a property list.
    static __Array* createWithContentsOfFile(const std::string& fileName);

    // Each starts the array anew.
    bool init() { return initWithCapacity(0); }
    bool initWithCapacity(int64_t capacity);
    bool initWithObject(Ref* object);
    bool initWithObjects(std::initializer_list<Ref*> objects);
    bool initWithArray(const __Array* other);

    int64_t count() const { return _data.count(); }
    Ref* getObjectAtIndex(int64_t index) const { return _data.items[index]; }
    /// Null when the array is empty.
    Ref* randomObject() const;
    /// -1 when the object isn't in here.
    int64_t getIndexOfObject(const Ref* object) const { return _data.indexOf(object); }
    bool containsObject(const Ref* object) const { return _data.contains(object); }
    /// The other array begins with the very same objects.
    bool isEqualToArray(const __Array* other) const;

    void addObject(Ref* object) { _data.append(object); }
    void addObjectsFromArray(const __Array* other) { _data.appendAll(other->_data); }
    void insertObject(Ref* object, int64_t index) { _data.insert(object, index); }
    void replaceObjectAtIndex(int64_t index, Ref* object) { _data.items[index] = object; }
    void replaceByInsertAtIndex(int64_t index, Ref* object) { replaceObjectAtIndex(index, object); }

    // Without `release` the caller takes over the array's reference.
    void removeLastObject(bool release = true);
    void removeObject(const Ref* object, bool release = true) { ccArrayRemoveObject(&_data, object, release); }
    void removeObjectAtIndex(int64_t index, bool release = true) { ccArrayRemoveObjectAtIndex(&_data, index, release); }
    void removeObjectsInArray(const __Array* other) { _data.removeEach(other->_data); }
    void removeAllObjects() { _data.removeAll(); }
    // These two don't keep the order.
    void fastRemoveObject(const Ref* object) { ccArrayFastRemoveObject(&_data, object); }
    void fastRemoveObjectAtIndex(int64_t index) { _data.fastRemove(index); }

    void exchangeObject(const Ref* first, const Ref* second);
    void exchangeObjectAtIndex(int64_t first, int64_t second) { ccArraySwapObjectsAtIndexes(&_data, first, second); }
    void reverseObjects();
    void reduceMemoryFootprint() { _data.shrink(); }

    virtual void acceptVisitor(DataVisitor& visitor) const;
    /// Clones the objects too, and leaves out those that can't be cloned.
    __Array* clone() const override;
    __Array* copy() const { return clone(); }

protected:
    __Array() = default;

private:
    ccArray _data{0};
};

}  // namespace engine
