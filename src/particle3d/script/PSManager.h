#pragma once

#include <typeinfo>

#include "particle3d/script/PSKeyword.h"

namespace engine {

/// The kinds of one family, such as the emitters: what scripts call each, and the keywords it knows. Each family's
/// table stands in its folder.
template <typename Component>
class PSManager {
public:
    struct Kind {
        std::string_view name;
        const std::type_info* type;
        std::unique_ptr<Component> (*create)();
        std::unique_ptr<Component> (*copy)(const Component&);
        PSKeywords<Component> keywords;
        /// Those it has in common with its near relatives.
        PSKeywords<Component> sharedKeywords;
    };

    template <typename Class>
    static constexpr Kind kind(std::string_view name, PSKeywords<Component> keywords = {},
                               PSKeywords<Component> sharedKeywords = {}) {
        return {name,
                &typeid(Class),
                []() -> std::unique_ptr<Component> { return std::make_unique<Class>(); },
                [](const Component& original) -> std::unique_ptr<Component> {
                    return std::make_unique<Class>(static_cast<const Class&>(original));
                },
                keywords,
                sharedKeywords};
    }

    /// `commonKeywords` are known to all the kinds.
    constexpr PSManager(std::span<const Kind> kinds, PSKeywords<Component> commonKeywords = {})
        : _kinds(kinds), _commonKeywords(commonKeywords) {}
    static const PSManager& getInstance();

    /// As it is at first; null for a kind that isn't there.
    std::unique_ptr<Component> create(std::string_view type) const {
        const auto found = std::ranges::find(_kinds, type, &Kind::name);
        return found == _kinds.end() ? nullptr : found->create();
    }

    /// What the block "emitter Box Sparks { ... }" describes; null for a kind that isn't there.
    std::unique_ptr<Component> translate(const PSAbstractNode& block) const {
        const auto found = std::ranges::find(_kinds, block.name, &Kind::name);
        if (found == _kinds.end()) {
            block.refuse("a kind: " + getKindNames());
            return nullptr;
        }
        block.noteUnderstood();
        std::unique_ptr<Component> component = found->create();
        if constexpr (requires { component->name; }) {
            if (!block.values.empty()) component->name = block.values.front();
        }
        for (const auto keywords : {_commonKeywords, found->sharedKeywords, found->keywords}) {
            applyKeywords(keywords, *component, block);
        }
        return component;
    }

    /// Of one that `translate` made.
    std::unique_ptr<Component> clone(const Component& original) const {
        const auto isItsKind = [&](const Kind& candidate) { return *candidate.type == typeid(original); };
        return std::ranges::find_if(_kinds, isItsKind)->copy(original);
    }

private:
    std::string getKindNames() const {
        std::string names;
        for (const Kind& kind : _kinds) names.append(names.empty() ? "" : ", ").append(kind.name);
        return names;
    }

    std::span<const Kind> _kinds;
    PSKeywords<Component> _commonKeywords;
};

class PSAffector;
class PSBehaviour;
class PSEmitter;
class PSEventHandler;
class PSObserver;
class PSRender;

using PSAffectorManager = PSManager<PSAffector>;
using PSBehaviourManager = PSManager<PSBehaviour>;
using PSEmitterManager = PSManager<PSEmitter>;
using PSEventHandlerManager = PSManager<PSEventHandler>;
using PSObserverManager = PSManager<PSObserver>;
using PSRenderManager = PSManager<PSRender>;

template <>
const PSAffectorManager& PSAffectorManager::getInstance();
template <>
const PSBehaviourManager& PSBehaviourManager::getInstance();
template <>
const PSEmitterManager& PSEmitterManager::getInstance();
template <>
const PSEventHandlerManager& PSEventHandlerManager::getInstance();
template <>
const PSObserverManager& PSObserverManager::getInstance();
template <>
const PSRenderManager& PSRenderManager::getInstance();

}  // namespace engine
