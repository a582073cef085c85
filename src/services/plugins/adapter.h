#pragma once

/* What a library in "Contents/PlugIns" exports to serve as a plug-in; docs/services.md lists the selectors and results.
   The client calls these on its main thread. This header is plain C and needs no other. */

#ifdef __cplusplus
extern "C" {
#endif

/* Hands a result to the game, from any thread: its name, such as "onPayResult", and its arguments as a JSON array. Both
   texts are copied at once. */
typedef void (*adapter_report)(void* plugin, const char* result, const char* arguments);

/* A new adapter, or null. `plugin` is only to be passed back to `report`. */
void* adapter_create(adapter_report report, void* plugin);
/* Is it an "InterfaceShare", "InterfaceAnalytics" or "InterfaceIAP"? */
int adapter_conforms(void* adapter, const char* contract);
/* Does it know a selector, such as "logEvent:withParam:"? */
int adapter_responds(void* adapter, const char* selector);
/* `arguments` is a JSON array, and lives until the call returns. The answer is a JSON value or null; it stays the
   adapter's own, and is copied at once. */
const char* adapter_perform(void* adapter, const char* selector, const char* arguments);
/* Later reports are dropped. The library stays loaded. */
void adapter_release(void* adapter);

#ifdef __cplusplus
}
#endif
