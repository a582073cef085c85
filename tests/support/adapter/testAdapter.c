/* An adapter for tests. The name of its file says which contracts it keeps: "Shop", "Social", "Counter", or several.
   It prints each request. "doMiscFunc:" and "payForProduct:" are answered; for other reports a test asks for
   "reporter". */

#define _GNU_SOURCE
#include <dlfcn.h>
#include <pthread.h>
#include <stdio.h>
#include <stdlib.h>
#include <string.h>

#include "services/plugins/adapter.h"

typedef struct {
    adapter_report report;
    void* plugin;
    char answer[256];
} Adapter;

static int isNamed(const char* word) {
    static const char here = 0;
    Dl_info library;
    return dladdr(&here, &library) && strstr(strrchr(library.dli_fname, '/'), word);
}

void* adapter_create(adapter_report report, void* plugin) {
    Adapter* adapter = calloc(1, sizeof(Adapter));
    adapter->report = report;
    adapter->plugin = plugin;
    return adapter;
}

int adapter_conforms(void* adapter, const char* contract) {
    (void)adapter;
    if (strcmp(contract, "InterfaceIAP") == 0) return isNamed("Shop");
    return isNamed(strcmp(contract, "InterfaceShare") == 0 ? "Social" : "Counter");
}

int adapter_responds(void* adapter, const char* selector) {
    (void)adapter;
    return !isNamed("Deaf") && strcmp(selector, "unknown") != 0;
}

static void* pay(void* argument) {
    const Adapter* adapter = argument;
    adapter->report(adapter->plugin, "onPayResult", "[0, \"paid\"]");
    return NULL;
}

const char* adapter_perform(void* object, const char* selector, const char* arguments) {
    Adapter* adapter = object;
    printf("<%s %s>\n", selector, arguments);
    if (strcmp(selector, "getSDKVersion") == 0) return "\"1.2\"";
    if (strncmp(selector, "handle", 6) == 0) return strstr(arguments, "social://") ? "true" : "false";
    if (strcmp(selector, "payForProduct:") == 0) {
        pthread_t thread;
        pthread_create(&thread, NULL, pay, adapter);
        pthread_join(thread, NULL);
    }
    if (strcmp(selector, "doMiscFunc:") == 0) {
        for (int i = 0; i < 2; ++i) adapter->report(adapter->plugin, "onMiscResult", "[2, null]");
    }
    /* Gives the test what it needs to report in this adapter's place. */
    if (strcmp(selector, "reporter") == 0) {
        snprintf(adapter->answer, sizeof adapter->answer, "%p %p", (void*)adapter->report, adapter->plugin);
        return adapter->answer;
    }
    if (strcmp(selector, "echo:") != 0) return NULL;
    snprintf(adapter->answer, sizeof adapter->answer, "%.*s", (int)strlen(arguments) - 2, arguments + 1);
    return adapter->answer;
}

void adapter_release(void* adapter) {
    puts("<released>");
    free(adapter);
}
