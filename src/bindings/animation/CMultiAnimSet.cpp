#include "animation/CMultiAnimSet.h"

#include "script/ScriptType.h"
#include "script/forgivingMethod.h"

namespace engine {

using extension::CMultiAnimSet;

extern ScriptType cAnimSet;

static constexpr ScriptMethod multiAnimSetMethods[] = {
    forgivingMethod<"CMultiAnimSet", "SetParent",
                    [](CMultiAnimSet& set, Node& parent, Opt<int> z, Opt<int, -1> tag) {
                        set.setParent(&parent, z, tag);
                    }>("SetParent(parent)", "z", "tag"),
    forgivingMethod<"CMultiAnimSet", "DelParent",
                    [](CMultiAnimSet& set, Opt<bool, true> cleanup) { set.delParent(cleanup); }>("DelParent",
                                                                                                 "bCleanup"),
    method<"CMultiAnimSet", "Clone",
           [](CMultiAnimSet& set, AnyArguments) { return Owned<CMultiAnimSet>{set.clone()}; }>("Clone"),
};

extern ScriptType cMultiAnimSet;
ScriptType cMultiAnimSet{
    .name = "CCMultiAnimSet",
    .wraps = &scriptTypeOf<CMultiAnimSet>,
    .methods = multiAnimSetMethods,
    .ancestor = &cAnimSet,
    .creator = creator<[](AnyArguments) { return CMultiAnimSet::create(); }>(),
};

}  // namespace engine
