#include "base/UTF8String.h"
#include "script/ScriptType.h"

namespace engine {

static constexpr ScriptMethod textMethods[] = {
    method<"UTF8String", "length", [](UTF8String& s) { return s.getLength(); }>("Length"),
    method<"UTF8String", "getCharAt", [](UTF8String& s, unsigned index) { return s.getCharAt(index); }>("GetCharAt"),
    method<"UTF8String", "GetCharList", [](UTF8String& s) { return s.getCharList(); }>("GetCharList"),
    method<"UTF8String", "getSubString", [](UTF8String& s, int start, int end) { return s.getSubString(start, end); }>(
        "GetSubString"),
    method<"UTF8String", "getString", [](UTF8String& s) { return s.getString(); }>("GetString"),
    method<"UTF8String", "insertString",
           [](UTF8String& s, const char* text, unsigned index) { s.insertString(text, index); }>("InsertString"),
    method<"UTF8String", "appendString", [](UTF8String& s, const char* text) { s.appendString(text); }>("AppendString"),
    method<"UTF8String", "deleteCharactersInRange",
           [](UTF8String& s, unsigned start, unsigned count) { s.deleteChars(start, count); }>("DeleteChars"),
    method<"UTF8String", "toGBK", [](UTF8String& s) { return s.toGBK(); }>("ToGBK"),
    method<"UTF8String", "hasChineseChar", [](UTF8String& s, bool flag) { return s.hasChineseChar(flag); }>(
        "HasChineseChar"),
};

ScriptType cUTF8String{
    .name = "CUTF8String",
    .wraps = &scriptTypeOf<UTF8String>,
    .methods = textMethods,
    .creator = creator<[](const char* text) { return RefPtr<UTF8String>::adopt(new UTF8String(text)); }>(),
    .creationError = "UTF8String",
};

}  // namespace engine
