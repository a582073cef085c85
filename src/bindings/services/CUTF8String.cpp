#include "base/UTF8String.h"
#include "script/ScriptType.h"

namespace engine {

static constexpr ScriptMethod textMethods[] = {
    method<"UTF8String", "length", [](UTF8String& s) { return s.getLength(); }>("Length"),
    method<"UTF8String", "getCharAt", [](UTF8String& s, unsigned index) { return s.getCharAt(index); }>(
        "GetCharAt(index)"),
    method<"UTF8String", "GetCharList", [](UTF8String& s) { return s.getCharList(); }>("GetCharList"),
    method<"UTF8String", "getSubString", [](UTF8String& s, int start, int end) { return s.getSubString(start, end); }>(
        "GetSubString(start, end)"),
    method<"UTF8String", "getString", [](UTF8String& s) { return s.getString(); }>("GetString"),
    method<"UTF8String", "insertString",
           [](UTF8String& s, const char* text, unsigned index) { s.insertString(text, index); }>(
        "InsertString(text, index)"),
    method<"UTF8String", "appendString", [](UTF8String& s, const char* text) { s.appendString(text); }>(
        "AppendString(text)"),
    method<"UTF8String", "deleteCharactersInRange",
           [](UTF8String& s, unsigned start, unsigned count) { s.deleteChars(start, count); }>(
        "DeleteChars(start, count)"),
    method<"UTF8String", "toGBK", [](UTF8String& s) { return s.toGBK(); }>("ToGBK"),
    method<"UTF8String", "hasChineseChar", [](UTF8String& s, bool flag) { return s.hasChineseChar(flag); }>(
        "HasChineseChar(unused)"),
};

ScriptType cUTF8String{
    .name = "CUTF8String",
    .wraps = &scriptTypeOf<UTF8String>,
    .methods = textMethods,
    .creator = creator<[](const char* text) { return RefPtr<UTF8String>::adopt(new UTF8String(text)); }>("(text)"),
    .creationError = "UTF8String",
};

}  // namespace engine
