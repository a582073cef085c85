#pragma once

#include <string>

#include "audio/banks/bankTypes.h"
#include "script/ScriptCallback.h"

namespace engine::wwise {

/// A script's callback that waits for its one call.
class WWISE_CB_STRUCT {
public:
    /// With `extra` the callback gets that object in place of the subject's number.
    WWISE_CB_STRUCT(PyObject* callback, PyObject* extra);
    ~WWISE_CB_STRUCT();
    WWISE_CB_STRUCT(const WWISE_CB_STRUCT&) = delete;
    WWISE_CB_STRUCT& operator=(const WWISE_CB_STRUCT&) = delete;

    void call(uint32_t subject, uint32_t outcome) const;

    PlayingId playingId = 0;  // Of the posting whose end it waits for.

private:
    ScriptCallback _callback;
    PyObject* _extra;
    // Only for the debug log.
    const void* _target;
    std::string _methodName;
};

}  // namespace engine::wwise
