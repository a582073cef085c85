#include "voice/services/serviceReplies.h"

#include <rapidjson/stringbuffer.h>
#include <rapidjson/writer.h>

#include <charconv>

#include "files/JsonValue.h"

namespace engine {

std::optional<UploadReply> readUploadReply(std::string_view reply) {
    const size_t comma = reply.find(',');
    if (reply.size() <= 2 || comma == reply.npos) return {};
    int status = 0;
    const char* start = reply.data() + reply.find_first_not_of(" \t\r\n");
    if (std::from_chars(start, reply.data() + comma, status).ec != std::errc()) return {};
    return UploadReply{status, std::string(reply.substr(comma + 1))};
}

std::string readTokenReply(std::string_view reply) {
    const rapidjson::Document document = parseJson(reply);
    return JsonValue(document)["access_token"].text();
}

RecognitionReply readRecognitionReply(std::string_view reply) {
    constexpr int tokenRefused = 3401;
    const rapidjson::Document document = parseJson(reply);
    const int error = JsonValue(document)["err_no"].integer(-1);
    const auto results = JsonValue(document)["result"].items();
    return {.text = error == 0 && !results.empty() ? JsonValue(results.front()).textIfAny() : std::nullopt,
            .tokenWasRefused = error == tokenRefused};
}

std::string rebuildResult(std::string_view lines) {
    rapidjson::StringBuffer results;
    rapidjson::Writer writer(results);
    writer.StartArray();
    for (size_t start = 0; start <= lines.size();) {
        const std::string_view line = lines.substr(start, lines.find('\n', start) - start);
        writer.String(line.data(), line.size());
        start += line.size() + 1;
    }
    writer.EndArray();
    return std::string(R"({"err_msg":"success.","err_no":0,"result":)") + results.GetString() + "}";
}

}  // namespace engine
