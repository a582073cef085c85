#pragma once

#include "base/Ref.h"
#include "base/RefPtr.h"
#include "base/legacy/PointerArray.h"

namespace engine {

/// An array that holds a reference to each of its objects. New code uses Vector.
using ccArray = PointerArray<RefPtr<Ref>>;

inline ccArray* ccArrayNew(int64_t capacity) {
    return new ccArray(capacity);
}
/// Sets the caller's pointer to null.
inline void ccArrayFree(ccArray*& array) {
    delete std::exchange(array, nullptr);
}

inline void ccArrayDoubleCapacity(ccArray* array) {
    array->doubleCapacity();
}
inline void ccArrayEnsureExtraCapacity(ccArray* array, int64_t extra) {
    array->ensureExtraCapacity(extra);
}
inline void ccArrayShrink(ccArray* array) {
    array->shrink();
}

inline int64_t ccArrayGetIndexOfObject(const ccArray* array, const Ref* object) {
    return array->indexOf(object);
}
inline bool ccArrayContainsObject(const ccArray* array, const Ref* object) {
    return array->contains(object);
}

inline void ccArrayAppendObject(ccArray* array, Ref* object) {
    array->append(object);
}
inline void ccArrayAppendObjectWithResize(ccArray* array, Ref* object) {
    array->append(object);
}
inline void ccArrayAppendArray(ccArray* array, const ccArray* other) {
    array->appendAll(*other);
}
inline void ccArrayAppendArrayWithResize(ccArray* array, const ccArray* other) {
    array->ensureExtraCapacity(other->count());
    array->appendAll(*other);
}
inline void ccArrayInsertObjectAtIndex(ccArray* array, Ref* object, int64_t index) {
    array->insert(object, index);
}
inline void ccArraySwapObjectsAtIndexes(ccArray* array, int64_t first, int64_t second) {
    std::swap(array->items[first], array->items[second]);
}

/// Without `release` the caller takes over the array's reference.
inline void ccArrayRemoveObjectAtIndex(ccArray* array, int64_t index, bool release = true) {
    const RefPtr<Ref> object = array->take(index);
    if (!release && object) object->retain();
}
inline void ccArrayRemoveObject(ccArray* array, const Ref* object, bool release = true) {
    const int64_t index = array->indexOf(object);
    if (index >= 0) ccArrayRemoveObjectAtIndex(array, index, release);
}
inline void ccArrayRemoveAllObjects(ccArray* array) {
    array->removeAll();
}
inline void ccArrayRemoveArray(ccArray* array, const ccArray* other) {
    array->removeEach(*other);
}
inline void ccArrayFullRemoveArray(ccArray* array, const ccArray* other) {
    array->removeEvery(*other);
}
// These two don't keep the order.
inline void ccArrayFastRemoveObjectAtIndex(ccArray* array, int64_t index) {
    array->fastRemove(index);
}
inline void ccArrayFastRemoveObject(ccArray* array, const Ref* object) {
    const int64_t index = array->indexOf(object);
    if (index >= 0) array->fastRemove(index);
}

}  // namespace engine
