#include "network/hostLookUp.h"

#include <thread>

#include "base/log.h"
#include "network/Errand.h"
#include "network/HostAddresses.h"

namespace engine {

namespace {

struct LookUp {
    explicit LookUp(const std::string& name) : host(name) {
        if (host.empty()) return;
        const HostAddresses found = HostAddresses::find(host, 0, SOCK_STREAM);
        error = found.error;
        if (!found.all.empty()) address = found.all.front().text();
    }

    const std::string& report() const {
        if (!error.empty()) log("GetIP getaddrinfo error for %s: %s", host.c_str(), error.c_str());
        return address;
    }

    std::string host, address, error;
};

}  // namespace

std::string GetIP(const std::string& host) {
    return LookUp(host).report();
}

void GetHostByNameThread(const std::string& host, ScriptCallback callback) {
    std::thread([host, errand = Errands<ScriptCallback>::ofScripts().start(std::move(callback))] {
        errand.finish(
            [found = LookUp(host)](const ScriptCallback& asker) { asker.call("(s)", found.report().c_str()); });
    }).detach();
}

}  // namespace engine
