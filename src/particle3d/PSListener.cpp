#include "particle3d/PSListener.h"

#include "particle3d/PSTechnique.h"

namespace engine {

void PSListener::listenTo(PSTechnique* technique) {
    if (technique == _source) return;
    if (_source) _source->removeListener(*this);
    _source = technique;
    if (_source) _source->addListener(*this);
}

}  // namespace engine
