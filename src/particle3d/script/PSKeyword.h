#pragma once

#include <functional>

#include "particle3d/script/readValue.h"

namespace engine {

/// A line that a block of a script may hold, and what it does to the thing the block describes. A table of them reads:
///
///     keyword<&PSBoxEmitter::width>("box_width", "box_em_width"),
///     keyword<&PSEmitter::setEnabled>("enabled"),
///     keyword<[](PSPositionEmitter& e, const Vec3& p) { e.positions.push_back(p); }>("add_position"),
///
/// The type of the field, or of the parameter, says what values the line takes (see readValue.h). A line with others
/// changes nothing. A setter may return what it would have expected, or null when it was given that.
template <typename Target>
struct PSKeyword {
    std::string_view name;
    std::string_view alias;
    void (*apply)(Target& target, const PSAbstractNode& line);
};

template <typename Target>
using PSKeywords = std::span<const PSKeyword<Target>>;

template <typename Setter>
struct PSSetterTypes : PSSetterTypes<decltype(&Setter::operator())> {};
template <typename Class, typename Field>
struct PSSetterTypes<Field Class::*> {
    using Owner = Class;
};
template <typename Class, typename Parameter>
struct PSSetterTypes<void (Class::*)(Parameter)> : PSSetterTypes<void (*)(Class&, Parameter)> {};
template <typename Lambda, typename Class, typename Parameter>
struct PSSetterTypes<void (Lambda::*)(Class&, Parameter) const> : PSSetterTypes<void (*)(Class&, Parameter)> {};
template <typename Result, typename Class, typename Parameter>
struct PSSetterTypes<Result (*)(Class&, Parameter)> {
    using Owner = Class;
    using Value = std::remove_cvref_t<Parameter>;
};

/// A keyword that doesn't know its table yet: that may be one for a base of the setter's class.
template <auto Setter>
struct PSLooseKeyword {
    std::string_view name;
    std::string_view alias;

    template <typename Target>
    constexpr operator PSKeyword<Target>() const {
        return {name, alias, &apply<Target>};
    }

    template <typename Target>
    static void apply(Target& target, const PSAbstractNode& line) {
        using Types = PSSetterTypes<decltype(Setter)>;
        auto& owner = static_cast<typename Types::Owner&>(target);
        line.noteUnderstood();
        if constexpr (std::is_member_object_pointer_v<decltype(Setter)>) {
            readValue(line, owner.*Setter);
        } else if (typename Types::Value value{}; readValue(line, value)) {
            if constexpr (std::is_pointer_v<decltype(std::invoke(Setter, owner, std::move(value)))>) {
                if (const char* expected = std::invoke(Setter, owner, std::move(value))) line.refuse(expected);
            } else {
                std::invoke(Setter, owner, std::move(value));
            }
        }
    }
};

template <auto Setter>
constexpr PSLooseKeyword<Setter> keyword(std::string_view name, std::string_view alias = {}) {
    return {name, alias};
}

/// A line that the table doesn't know is passed over.
template <typename Target>
void applyKeyword(std::type_identity_t<PSKeywords<Target>> keywords, Target& target, const PSAbstractNode& line) {
    for (const PSKeyword<Target>& known : keywords) {
        if (line.parent) line.parent->noteKnownWord(known.name);
        if (line.keyword == known.name || line.keyword == known.alias) return known.apply(target, line);
    }
}

/// All the lines of a block, in their order.
template <typename Target>
void applyKeywords(std::type_identity_t<PSKeywords<Target>> keywords, Target& target, const PSAbstractNode& block) {
    for (const auto& line : block.children) applyKeyword(keywords, target, *line);
}

}  // namespace engine
