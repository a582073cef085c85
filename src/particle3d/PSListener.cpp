#include "particle3d/PSListener.h"

#include "particle3d/PSParticleSystem3D.h"

namespace engine {

void PSListener::listenTo(PSParticleSystem3D* system) {
    if (system == _source) return;
    if (_source) std::erase(_source->_listeners, this);
    _source = system;
    if (_source) _source->_listeners.push_back(this);
}

}  // namespace engine
