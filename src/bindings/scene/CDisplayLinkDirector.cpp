#include "scene/Director.h"
#include "script/ScriptType.h"

namespace engine {

static constexpr ScriptMethod directorMethods[] = {
    function<[] { return Director::getInstance(); }>("GetInstance"),
    method<"DisplayLinkDirector", "startAnimation", [](Director& director) { director.startAnimation(); }>("StartAnimation"),
};

extern ScriptType cDisplayLinkDirector;
ScriptType cDisplayLinkDirector{
    .name = "CDisplayLinkDirector",
    .wraps = &scriptTypeOf<Director>,
    .methods = directorMethods,
};

}  // namespace engine
