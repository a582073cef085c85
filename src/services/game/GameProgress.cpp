#include "services/game/GameProgress.h"

#include <rapidjson/stringbuffer.h>
#include <rapidjson/writer.h>

#include "files/JsonValue.h"

namespace engine {

GameProgress GameProgress::fromJson(std::string_view json) {
    const rapidjson::Document document = parseJson(json);
    GameProgress progress;
    for (const auto& [id, stored] : JsonValue(document).members()) {
        OfPlayer& player = progress.players[id];
        for (const auto& [category, score] : stored["scores"].members()) player.scores[category] = score.integer();
        for (const auto& [name, percent] : stored["achievements"].members()) {
            player.achievements[name] = percent.preciseNumber();
        }
    }
    return progress;
}

std::string GameProgress::toJson() const {
    rapidjson::StringBuffer json;
    rapidjson::Writer writer(json);
    const auto writeNumbers = [&writer](const char* key, const auto& numbers) {
        writer.Key(key);
        writer.StartObject();
        for (const auto& [name, number] : numbers) {
            writer.Key(name.c_str());
            rapidjson::Value(number).Accept(writer);
        }
        writer.EndObject();
    };
    writer.StartObject();
    for (const auto& [id, player] : players) {
        writer.Key(id.c_str());
        writer.StartObject();
        writeNumbers("scores", player.scores);
        writeNumbers("achievements", player.achievements);
        writer.EndObject();
    }
    writer.EndObject();
    return json.GetString();
}

}  // namespace engine
