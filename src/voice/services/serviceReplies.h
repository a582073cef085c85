#pragma once

#include <optional>
#include <string>
#include <string_view>

// What the voice web services answer. Any bytes may come instead.

namespace engine {

/// "status,URL"; with status 0 the file is stored there.
struct UploadReply {
    int status = 0;
    std::string url;
};
std::optional<UploadReply> readUploadReply(std::string_view reply);

/// Empty when there is none.
std::string readTokenReply(std::string_view reply);

struct RecognitionReply {
    /// The first of the results; none after an error.
    std::optional<std::string> text;
    bool tokenWasRefused = false;
};
RecognitionReply readRecognitionReply(std::string_view reply);

/// The dictation's lines, as the results of a recognition reply.
std::string rebuildResult(std::string_view lines);

}  // namespace engine
