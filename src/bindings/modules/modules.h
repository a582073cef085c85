#pragma once

#include <span>

namespace engine {

// What makes each module that scripts import. An error stays pending.
void makeJsonModule();
void makeMarshalModule();
void makeDebugModule();
void makeSysModule();
/// Bit 0 of `typeGroups` adds the optional types.
void makeObjectModule(int typeGroups);
void makePublicExModule();
void makeSlotModule();
void makeMathModule();
/// It adds types of its own to "C_object", which must be there.
void makeExtendModule();

/// Adds the areas' types of these names to "C_object".
void addObjectTypes(std::span<const char* const> names);

}  // namespace engine
