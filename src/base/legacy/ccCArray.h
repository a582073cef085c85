#pragma once

#include "base/legacy/PointerArray.h"

namespace engine {

/// An array of plain pointers, which it never looks into.
using ccCArray = PointerArray<void*>;

inline ccCArray* ccCArrayNew(int64_t capacity) {
    return new ccCArray(capacity);
}
/// Null does nothing.
inline void ccCArrayFree(ccCArray* array) {
    delete array;
}

inline void ccCArrayDoubleCapacity(ccCArray* array) {
    array->doubleCapacity();
}
inline void ccCArrayEnsureExtraCapacity(ccCArray* array, int64_t extra) {
    array->ensureExtraCapacity(extra);
}

inline int64_t ccCArrayGetIndexOfValue(const ccCArray* array, const void* value) {
    return array->indexOf(value);
}
inline bool ccCArrayContainsValue(const ccCArray* array, const void* value) {
    return array->contains(value);
}

/// Grows when it is full afterwards, to be ready for the next one.
inline void ccCArrayAppendValue(ccCArray* array, void* value) {
    array->append(value);
    array->ensureExtraCapacity(1);
}
inline void ccCArrayAppendValueWithResize(ccCArray* array, void* value) {
    ccCArrayAppendValue(array, value);
}
inline void ccCArrayAppendArray(ccCArray* array, const ccCArray* other) {
    array->appendAll(*other);
}
inline void ccCArrayAppendArrayWithResize(ccCArray* array, const ccCArray* other) {
    array->ensureExtraCapacity(other->count());
    array->appendAll(*other);
}
inline void ccCArrayInsertValueAtIndex(ccCArray* array, void* value, int64_t index) {
    array->ensureExtraCapacity(2);
    array->insert(value, index);
}

inline void ccCArrayRemoveAllValues(ccCArray* array) {
    array->removeAll();
}
inline void ccCArrayRemoveValueAtIndex(ccCArray* array, int64_t index) {
    array->take(index);
}
inline void ccCArrayRemoveValue(ccCArray* array, const void* value) {
    array->remove(value);
}
inline void ccCArrayRemoveArray(ccCArray* array, const ccCArray* other) {
    array->removeEach(*other);
}
inline void ccCArrayFullRemoveArray(ccCArray* array, const ccCArray* other) {
    array->removeEvery(*other);
}
/// Moves the last value into the hole.
inline void ccCArrayFastRemoveValueAtIndex(ccCArray* array, int64_t index) {
    array->fastRemove(index);
}

}  // namespace engine
