#pragma once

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

}  // namespace engine
