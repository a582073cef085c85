#include "script/ScriptType.h"
#include "text/LabelAtlas.h"

namespace engine {

extern ScriptType cNode;

static constexpr ScriptMethod labelAtlasMethods[] = {
    method<"LabelAtlas", "setString", [](LabelAtlas& label, const std::string& text) { label.setString(text); }>(
        "SetString(text)"),
    method<"LabelAtlas", "getString", [](LabelAtlas& label) { return label.getString(); }>("GetString"),
    method<"LabelAtlas", "getDescription", [](LabelAtlas& label) { return label.getDescription(); }>("GetDescription"),
};

extern ScriptType cLabelAtlas;
ScriptType cLabelAtlas{
    .name = "CLabelAtlas",
    .wraps = &scriptTypeOf<LabelAtlas>,
    .methods = labelAtlasMethods,
    .ancestor = &cNode,
    .creator =
        creator<[](const std::string& text, const std::string& plist) { return LabelAtlas::create(text, plist); }>(
            "(text, plist)"),
    .creationError = "LabelAtlas",
};

}  // namespace engine
