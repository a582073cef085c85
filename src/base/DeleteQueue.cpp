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

bool DeleteQueue::condemn(Ref* object) {
    if (object->_pendingDelete) {
        logError("ERROR: %s was released after its last reference had gone", typeName(*object).c_str());
        return false;
    }
    object->_pendingDelete = true;
    object->detachPythonObject();
    return true;
}

void DeleteQueue::add(Ref* object) {
    if (!object) return;
    if (!isMainThread()) {
        std::lock_guard lock(_mutex);
        _fromWorkers.push_back(object);
        return;
    }
    if (!condemn(object)) return;
    if (_flushing) {
        delete object;
    } else {
        _objects.push_back(object);
    }
}

void DeleteQueue::takeFromWorkers() {
    std::vector<Ref*> objects;
    {
        std::lock_guard lock(_mutex);
        objects.swap(_fromWorkers);
    }
    for (Ref* object : objects) {
        if (condemn(object)) _objects.push_back(object);
    }
}

void DeleteQueue::flush() {
    takeFromWorkers();
    if (_objects.empty()) return;
    std::vector<Ref*> objects;
    objects.swap(_objects);
    {
        ImmediateSection section;
        for (Ref* object : objects) delete object;
    }
    objects.clear();
    if (_objects.empty()) _objects.swap(objects);  // Keeps the memory for the next frame.
}

}  // namespace engine
