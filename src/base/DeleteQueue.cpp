#include "base/DeleteQueue.h"

#include "base/Ref.h"
#include "base/log.h"
#include "base/mainThread.h"
#include "base/typeName.h"

namespace engine {

DeleteQueue& DeleteQueue::getInstance() {
    static DeleteQueue* queue = new DeleteQueue;  // Never destroyed: objects may outlive main().
    return *queue;
}

void DeleteQueue::add(Ref* object) {
    if (!object) return;
    if (!isMainThread()) {
        // The wrapper link belongs to the main thread: it is cut when the main thread takes the object over.
        std::lock_guard lock(_mutex);
        _fromWorkers.push_back(object);
        return;
    }
    if (_flushing) {
        delete object;
        return;
    }
    if (object->_pendingDelete) {
        logError("ERROR: %s was released after its last reference had gone", typeName(*object).c_str());
        return;
    }
    object->detachPythonObject();
    object->_pendingDelete = true;
    _objects.push_back(object);
}

void DeleteQueue::takeFromWorkers() {
    std::lock_guard lock(_mutex);
    for (Ref* object : _fromWorkers) {
        if (object->_pendingDelete) continue;
        object->detachPythonObject();
        object->_pendingDelete = true;
        _objects.push_back(object);
    }
    _fromWorkers.clear();
}

void DeleteQueue::flush() {
    takeFromWorkers();
    if (_objects.empty()) return;
    _flushing = true;
    std::vector<Ref*> objects;
    objects.swap(_objects);
    for (Ref* object : objects) delete object;
    _flushing = false;
    objects.clear();
    _objects.swap(objects);  // Keeps the memory for the next frame.
}

}  // namespace engine
