#include "particle3d/script/PSAbstractNode.h"

#include <algorithm>
#include <utility>

#include "base/log.h"

namespace engine {

std::unique_ptr<PSAbstractNode> PSAbstractNode::clone() const {
    auto copy = std::make_unique<PSAbstractNode>();
    copy->type = type;
    copy->line = line;
    copy->keyword = keyword;
    copy->name = name;
    copy->values = values;
    copy->parent = parent;
    copy->_variables = _variables;
    for (const auto& child : children) copy->children.emplace_back(child->clone())->parent = copy.get();
    return copy;
}

std::optional<std::string> PSAbstractNode::getVariable(const std::string& variable) const {
    if (const auto found = _variables.find(variable); found != _variables.end()) return found->second;
    return parent ? parent->getVariable(variable) : std::nullopt;
}

// --- What its readers make of it ---

/// Words of the language that change nothing here. Many scripts have them.
static constexpr std::string_view wordsWithoutEffect[] = {
    "accurate_facing",
    "attachable_distance_threshold",
    "category",
    "distance_threshold",
    "emitted_affector_quota",
    "emitted_system_quota",
    "extern",
    "fast_forward",
    "fixed_timeout",
    "iteration_interval",
    "lod_distances",
    "lod_index",
    "main_camera_name",
    "nonvisible_update_timeout",
    "number_of_iterations",
    "point_rendering",
    "scale_time",
    "smooth_lod",
    "soft_particles_contrast_power",
    "soft_particles_delta",
    "soft_particles_scale",
    "sorting",
    "spatial_hashing_cell_dimension",
    "spatial_hashing_cell_overlap",
    "spatial_hashing_update_interval",
    "spatial_hashtable_size",
    "texture_coords_define",
    "texture_coords_set",
    "tight_bounding_box",
    "use_alias",
    "use_soft_particles",
};

void PSAbstractNode::noteUnderstood() const {
    if (_notes) _notes->isUnderstood = true;
}

void PSAbstractNode::noteKnownWord(std::string_view word) const {
    if (_notes) _notes->knownWords.insert(word);
}

bool PSAbstractNode::refuse(const std::string& expected) const {
    if (_notes) _notes->expected = expected;
    return false;
}

static std::string listed(const std::set<std::string_view>& words) {
    std::string list;
    for (const std::string_view word : words) list.append(list.empty() ? "" : ", ").append(word);
    return list;
}

void PSAbstractNode::logMisunderstood(const std::string& file, const std::set<std::string_view>& knownWords) const {
    const std::unique_ptr<Notes> notes = std::move(_notes);
    if (!notes) return;
    if (notes->isUnderstood && notes->expected.empty()) {
        for (const auto& child : children) child->logMisunderstood(file, notes->knownWords);
    } else if (std::ranges::find(wordsWithoutEffect, keyword) == std::end(wordsWithoutEffect)) {
        std::string text = name.empty() ? keyword : keyword + ' ' + name;
        for (const std::string& value : values) text += ' ' + value;
        const std::string expected = notes->expected.empty() ? listed(knownWords) : notes->expected;
        logError("%s, line %d: can't understand \"%s\". Expected: %s", file.c_str(), line, text.c_str(),
                 expected.c_str());
    }
}

}  // namespace engine
