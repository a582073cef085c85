#include "particle3d/script/PSAbstractNode.h"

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

}  // namespace engine
