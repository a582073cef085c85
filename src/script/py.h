#pragma once

// The only file that brings the interpreter's C interface in. Its headers still use the keyword `register`.
#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wregister"
#define PY_SSIZE_T_CLEAN
#include <Python.h>
#include <frameobject.h>
#include <structmember.h>
#pragma GCC diagnostic pop
