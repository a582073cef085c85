#include "particle3d/script/readValue.h"

#include <cmath>
#include <cstdio>

#include "base/utils.h"
#include "math/Vec4.h"
#include "particle3d/attributes/PSDynamicAttribute.h"
#include "particle3d/script/PSKeyword.h"

namespace engine {

bool readWord(const std::string& word, float& result) {
    float number;
    if (utils::readNumbers(word.c_str(), {&number, 1}) == 0 || !std::isfinite(number)) return false;
    result = number;
    return true;
}

bool readWord(const std::string& word, uint32_t& result) {
    return std::sscanf(word.c_str(), "%u", &result) == 1;
}

bool readWord(const std::string& word, uint16_t& result) {
    uint32_t number;
    if (!readWord(word, number)) return false;
    result = static_cast<uint16_t>(number);
    return true;
}

bool readWord(const std::string& word, bool& result) {
    result = word == "true";
    return true;
}

bool readWord(const std::string& word, std::string& result) {
    result = word;
    return true;
}

bool readReals(const PSValues& values, std::span<float> results) {
    if (values.size() < results.size()) return false;
    for (size_t i = 0; i < results.size(); ++i) {
        if (!readWord(values[i], results[i])) return false;
    }
    return true;
}

void readRealsOrZeros(const PSValues& values, std::span<float> results) {
    for (size_t i = 0; i < results.size(); ++i) {
        if (i >= values.size() || !readWord(values[i], results[i])) results[i] = 0;
    }
}

bool isNumber(const std::string& word) {
    const char* end;
    utils::strtod(word.c_str(), &end);
    return end == word.c_str() + word.size();
}

template <size_t Count, typename Vector>
static bool readVector(const PSAbstractNode& node, Vector& result) {
    float components[Count];
    const bool isRead =
        node.type == PSAbstractNode::PROPERTY && node.values.size() == Count && readReals(node.values, components);
    if (isRead) result = Vector(components);
    if (!isRead || !std::ranges::all_of(node.values, isNumber)) node.refuse(std::to_string(Count) + " numbers");
    return isRead;
}

bool readValue(const PSAbstractNode& node, Vec2& result) {
    return readVector<2>(node, result);
}

bool readValue(const PSAbstractNode& node, Vec3& result) {
    return readVector<3>(node, result);
}

bool readValue(const PSAbstractNode& node, Vec4& result) {
    return readVector<4>(node, result);
}

bool readValue(const PSAbstractNode& node, Quaternion& result) {
    Vec4 written;
    if (!readValue(node, written)) return false;
    result = {written.y, written.z, written.w, written.x};
    return true;
}

bool readValue(const PSAbstractNode& node, PSValues& result) {
    if (node.type != PSAbstractNode::PROPERTY || node.values.empty()) return node.refuse("one or more words");
    result = node.values;
    return true;
}

// --- Dynamic attributes ---

static constexpr PSKeyword<PSDynamicAttributeRandom> randomKeywords[] = {
    keyword<&PSDynamicAttributeRandom::min>("min"),
    keyword<&PSDynamicAttributeRandom::max>("max"),
};

static constexpr PSKeyword<PSDynamicAttributeCurved> curveKeywords[] = {
    keyword<&PSDynamicAttributeCurved::addControlPoint>("control_point"),
};

static constexpr PSKeyword<PSDynamicAttributeOscillate> oscillationKeywords[] = {
    keyword<&PSDynamicAttributeOscillate::oscillationType>("oscillate_type"),
    keyword<&PSDynamicAttributeOscillate::frequency>("oscillate_frequency"),
    keyword<&PSDynamicAttributeOscillate::phase>("oscillate_phase"),
    keyword<&PSDynamicAttributeOscillate::base>("oscillate_base"),
    keyword<&PSDynamicAttributeOscillate::amplitude>("oscillate_amplitude"),
};

template <typename Source>
static PSDynamicAttribute attributeOf(const PSAbstractNode& block, PSKeywords<Source> keywords) {
    Source source;
    applyKeywords(keywords, source, block);
    return PSDynamicAttribute(std::move(source));
}

static PSDynamicAttribute attributeOf(const PSAbstractNode& block) {
    if (block.name == "dyn_random") return attributeOf<PSDynamicAttributeRandom>(block, randomKeywords);
    if (block.name == "dyn_oscillate") return attributeOf<PSDynamicAttributeOscillate>(block, oscillationKeywords);
    // Scripts are tuned to straight lines under both names.
    if (block.name == "dyn_curved_linear" || block.name == "dyn_curved_spline") {
        return attributeOf<PSDynamicAttributeCurved>(block, curveKeywords);
    }
    block.refuse("dyn_random, dyn_curved_linear, dyn_curved_spline or dyn_oscillate");
    return 0;
}

bool readValue(const PSAbstractNode& node, PSDynamicAttribute& result) {
    if (node.type == PSAbstractNode::OBJECT) {
        result = attributeOf(node);
        return true;
    }
    float fixed;
    if (!readValue(node, fixed)) return false;
    result = fixed;
    return true;
}

}  // namespace engine
