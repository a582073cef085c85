#pragma once

#include "network/link/ServerLink.h"
#include "script/ScriptType.h"
#include "script/guarded.h"

// What the script types of the game link and of the IM link share.

namespace engine {

// "C_net" and "C_imnet". An error stays pending.
void makeNetModule();
void makeImNetModule();

/// Gives the wrapper this new link in place of any it had, with the script object's "OnServerCmd" as its handler.
void attachLink(PyObject* self, const RefPtr<ServerLink>& link);

template <typename Link>
int initialiseLink(PyObject* self, PyObject*, PyObject*) {
    PyWrapper::enter(self);
    attachLink(self, RefPtr<ServerLink>::adopt(new Link));
    return 0;
}

/// Logs the refusal for a callback that can't be called.
void connectLinkAsync(ServerLink& link, const char* host, int port, int timeOut, PyObject* callback,
                      const char* refusal);

}  // namespace engine
