#pragma once

#include "base/Ref.h"

namespace engine {

/// Hand devices record the screen with it. Here scripts only hold it.
class VideoRecordManager : public Ref {};

}  // namespace engine
