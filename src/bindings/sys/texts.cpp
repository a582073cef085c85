#include <tuple>

#include "base/UTF8String.h"
#include "base/chineseVariants.h"
#include "base/findKeys.h"
#include "base/gbk.h"
#include "base/unicode.h"
#include "base/utils.h"
#include "bindings/modules/addTradToSimplDict.h"
#include "bindings/sys/sysFunctions.h"
#include "files/UserDefault.h"
#include "platform/GLView.h"
#include "platform/MessageBox.h"
#include "script/textCipher.h"

// Encodings and ciphers of texts, the player's small settings, the clipboard, alerts.

namespace engine {

/// Four bytes for each character, the lowest first.
static PyObject* toCodePoints(const char* text) {
    UTF8String::Characters characters;
    UTF8String::split(text, characters, UTF8String::EveryCodePoint);
    std::string result(characters.size() * 4, '\0');
    for (size_t i = 0; i < characters.size(); ++i) {
        decodeUTF8(characters[i].data(), static_cast<int>(characters[i].size()), &result[i * 4]);
    }
    return toScript(std::string_view(result));
}

static std::string fromCodePoints(std::string_view bytes) {
    std::string result;
    for (; bytes.size() >= 4; bytes.remove_prefix(4)) {
        int32_t codePoint;
        std::memcpy(&codePoint, bytes.data(), sizeof codePoint);
        char character[6];
        result.append(character, encodeUTF8(codePoint, character));
    }
    return result;
}

static std::string toTraditional(std::string_view text, Opt<bool, false> isUtf8) {
    std::string result(text);
    simplifiedToTraditional(result, isUtf8);
    return result;
}

static std::tuple<std::string, int> toSimplified(std::string_view text, Opt<uint8_t, uint8_t{Simplify}> options,
                                                 Opt<bool, false> isUtf8) {
    std::string result(text);
    const int unknown = traditionalToSimplified(result, options, isUtf8);
    return {result, unknown};
}

static std::string encipher(const char* key, const char* text) {
    std::string result;
    DesEncryptToHex(text, result, key, "");
    return result;
}

static std::string decipher(const char* key, const char* digits) {
    std::string result;
    DesDecryptFromHex(key, digits, result);
    return result;
}

/// Games put whole addresses through this, so what divides an address stays as it is.
static std::string encodeURL(const char* text) {
    std::string result;
    for (; *text; ++text) {
        const bool isPlain = static_cast<unsigned char>(*text) < 128 && *text != ' ';
        result += isPlain ? std::string(1, *text) : "%" + BytesToHex({text, 1});
    }
    return result;
}

/// Keys that are no texts are left out.
static PyObject* findKeysInList(const char* text, PyObject* keys, Opt<int, 5> distance) {
    const PyOwned list = openSequence(keys, true);
    if (!list) return nullptr;
    std::vector<std::string> texts;
    for (Py_ssize_t i = 0; i < PySequence_Fast_GET_SIZE(list.get()); ++i) {
        const char* key;
        if (parseArgument(PySequence_Fast_GET_ITEM(list.get(), i), "s", &key)) {
            texts.emplace_back(key);
        } else {
            PyErr_Clear();
        }
    }
    return toScript(findKeys(text, texts, distance));
}

static PyObject* loadUserData(const char* key, Opt<bool, false>) {
    const std::string value = UserDefault::getInstance()->getStringForKey(key);
    if (value.empty()) Py_RETURN_NONE;
    return toScript(value);
}

static constexpr ScriptMethod encodingMethods[] = {
    function<[](bool on) { setGBKBypass(on); }>("SetEncodeMode(enabled)"),
    function<[](const char* text) { return UTF8ToGBK(text); }>("UTF8_to_GBK(text)"),
    function<[](const char* text) { return GBKToUTF8(text); }>("GBK_to_UTF8(text)"),
    function<toCodePoints>("UTF8_to_Unicode(text)"),
    function<fromCodePoints>("Unicode_to_UTF8(codePoints)"),
    function<toTraditional>("Simpl2Trad(text)", "isUtf8"),
    function<toSimplified>("Trad2Simpl(text)", "option", "isUtf8"),
    function<[](PyObject* list, Opt<bool, false> isUtf8) { return addTradToSimplDict(list, isUtf8); }>(
        "AddTrad2SimplDict(pairs)", "isUtf8"),
    function<encipher>("StrDesEncrypt(key, text)"),
    function<decipher>("StrDesDecrypt(key, digits)"),
    function<encodeURL>("StrURLEncode(url)"),

    function<[](const char* key, const char* value, Opt<bool, false>, Opt<bool, false>) {
        UserDefault::getInstance()->setStringForKey(key, value);
    }>("SaveUserData(key, value)", "coreData", "toSharedPreferences")
        .about("Keeps a text on the player's machine, for the next start too."),
    function<loadUserData>("LoadUserData(key)", "coreData"),

    function<[] { return gameWindow().getClipboardText(); }>("GetClipboardString"),
    function<[](const char* text) { gameWindow().setClipboardText(text); }>("SetClipboardString(text)"),
    function<[](const char* text) { MessageBox(text, ""); }>("ShowAlert(text)"),

    function<findKeysInList>("KeyFind(text, keys)", "distance")
        .about("For chat filters: finds keys that stand one after another, with up to this many characters between two "
               "of them."),
};

std::span<const ScriptMethod> textFunctions() {
    return encodingMethods;
}

}  // namespace engine
