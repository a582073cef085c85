#include "services/game/gameCenter.h"

#include <cstdlib>

#include "base/once.h"
#include "files/plainFiles.h"
#include "network/whenScriptsEnd.h"
#include "platform/Host.h"
#include "services/game/GameCenterManager.h"
#include "services/game/LocalGameService.h"

namespace engine {

static GameCenterManager* manager = nullptr;

static std::unique_ptr<GameService> openService() {
    const auto description = readPlainFile(host::bundleFolder() + "/Contents/Resources/GameService.json");
    return description ? LocalGameService::create(*description, host::configFolder() + "GameProgress.json") : nullptr;
}

bool GameCenterIsSupported() {
    return manager || openService();
}

void GameCenterInit() {
    once([] {
        std::unique_ptr<GameService> service = openService();
        if (!service) return;
        manager = new GameCenterManager(std::move(service));
        whenScriptsEnd(GameCenterReset);
        // A score from the game's last frame counts too.
        std::atexit([] { manager->finishRequests(); });
    });
}

void GameCenterReset() {
    if (manager) manager->resetManager();
}

GameCenterManager* gameCenter() {
    return manager;
}

}  // namespace engine
