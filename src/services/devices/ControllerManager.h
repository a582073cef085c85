#pragma once

#include "scene/Node.h"

namespace engine {

class EventListenerController;

/// Tells a script object what the game controllers do. It needs no place in a scene.
class ControllerManager : public Node {
public:
    ControllerManager();
    /// Ends the search for wireless controllers, whoever started it.
    ~ControllerManager() override;

    /// Doesn't keep the object alive. Null for none.
    void setDelegate(PyObject* delegate);
    void startDiscoveryController();
    void stopDiscoveryController();

private:
    RefPtr<EventListenerController> _listener;
};

}  // namespace engine
