#pragma once

namespace engine {

/// How far an object is that loads files, or waits for them. Scripts get the number from "GetResState".
enum ResState : int { RES_LOADING = 0, RES_READY = 2, RES_FAILED = 3 };

}  // namespace engine
