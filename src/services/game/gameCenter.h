#pragma once

namespace engine {

class GameCenterManager;

/// Does the game describe a service in "Contents/Resources/GameService.json"?
bool GameCenterIsSupported();
/// Only the first call counts.
void GameCenterInit();
/// No request made so far is answered; the player stays signed in.
void GameCenterReset();
/// Null before GameCenterInit, and for a game without a service. It lives as long as the process.
GameCenterManager* gameCenter();

}  // namespace engine
