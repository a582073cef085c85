#pragma once

#include "effect/files/GetKeywordHash.h"

/// The keywords of effect, ".mod" and ".pee" files. Readers compare hashes alone, so any word of the same hash does as
/// well; the ending of each word here is what gives it the hash that existing files use. docs/effects.md explains them.
namespace engine::keyword {

// --- The header of an effect file ---
inline constexpr uint32_t sortLayer = GetKeywordHash("sortLayer_aeq47d4");
inline constexpr uint32_t box = GetKeywordHash("box_acjhqx7");
inline constexpr uint32_t unusedHead = GetKeywordHash("unusedHead_faurbu");

// --- An emitter ---
inline constexpr uint32_t life = GetKeywordHash("life_aq1rj7t");
inline constexpr uint32_t startTime = GetKeywordHash("startTime_bjghuww");
inline constexpr uint32_t interval = GetKeywordHash("interval_pcwrqa");
inline constexpr uint32_t total = GetKeywordHash("total_bvewy08");
inline constexpr uint32_t capacity = GetKeywordHash("capacity_donbm6v");
inline constexpr uint32_t endless = GetKeywordHash("endless_d3j17id");
inline constexpr uint32_t restart = GetKeywordHash("restart_wyw247");
inline constexpr uint32_t worldSpace = GetKeywordHash("worldSpace_bvk48hs");
inline constexpr uint32_t alongMotion = GetKeywordHash("alongMotion_gz8rw8g");
inline constexpr uint32_t size = GetKeywordHash("size_a5r8vdz");
inline constexpr uint32_t corners = GetKeywordHash("corners_cpcnqvu");
inline constexpr uint32_t color = GetKeywordHash("color_egowrz6");
inline constexpr uint32_t brightness = GetKeywordHash("brightness_pdx08o");
inline constexpr uint32_t scale = GetKeywordHash("scale_ctvr45u");
inline constexpr uint32_t angle = GetKeywordHash("angle_bu8af97");
inline constexpr uint32_t angleXYZ = GetKeywordHash("angleXYZ_4w2p2n");
inline constexpr uint32_t spinLock = GetKeywordHash("spinLock_ahjwug8");
inline constexpr uint32_t offset = GetKeywordHash("offset_t064i6");
inline constexpr uint32_t area = GetKeywordHash("area_rxudx8");
inline constexpr uint32_t moveX = GetKeywordHash("moveX_kg8mee");
inline constexpr uint32_t moveY = GetKeywordHash("moveY_csipeud");
inline constexpr uint32_t moveZ = GetKeywordHash("moveZ_cbojnf9");
inline constexpr uint32_t revolve = GetKeywordHash("revolve_bxrz7uh");
inline constexpr uint32_t revolve2 = GetKeywordHash("revolve2_bdopo3d");
inline constexpr uint32_t grid = GetKeywordHash("grid_cakoxn");
inline constexpr uint32_t gridRandom = GetKeywordHash("gridRandom_dpvg3y9");
inline constexpr uint32_t gridDelay = GetKeywordHash("gridDelay_pj7s3p");
inline constexpr uint32_t mask = GetKeywordHash("mask_bgvpxhh");
inline constexpr uint32_t cull = GetKeywordHash("cull_en10y60");
inline constexpr uint32_t ribbonMode = GetKeywordHash("ribbonMode_ahrydhu");
inline constexpr uint32_t swapUV = GetKeywordHash("swapUV_q0ykum");
inline constexpr uint32_t follow = GetKeywordHash("follow_bnyo7y");
inline constexpr uint32_t evenWidth = GetKeywordHash("evenWidth_4tpvwm");
inline constexpr uint32_t tileStep = GetKeywordHash("tileStep_fvr1w22");
inline constexpr uint32_t breakDistance = GetKeywordHash("breakDistance_hy7e1q");
inline constexpr uint32_t joinDistance = GetKeywordHash("joinDistance_bf5unr1");
inline constexpr uint32_t copyParent = GetKeywordHash("copyParent_cqzaywa");
inline constexpr uint32_t followParent = GetKeywordHash("followParent_aizsw7p");
inline constexpr uint32_t ownAnimation = GetKeywordHash("ownAnimation_012tjf");
inline constexpr uint32_t startFrame = GetKeywordHash("startFrame_pswssu");
inline constexpr uint32_t hold = GetKeywordHash("hold_33eu95");
inline constexpr uint32_t castShadow = GetKeywordHash("castShadow_hiskx54");
inline constexpr uint32_t unitEffect = GetKeywordHash("unitEffect_b0qah3w");
inline constexpr uint32_t unusedModelFlag = GetKeywordHash("unusedModelFlag_aemmr4");
inline constexpr uint32_t overlayNormals = GetKeywordHash("overlayNormals_m2b7n4");
inline constexpr uint32_t overlayOption = GetKeywordHash("overlayOption_b1ravsp");
inline constexpr uint32_t unusedThreshold = GetKeywordHash("unusedThreshold_i0n8cc");
inline constexpr uint32_t unusedFlag1 = GetKeywordHash("unusedFlag1_ciwfp9j");
inline constexpr uint32_t unusedFlag2 = GetKeywordHash("unusedFlag2_bc4f0v9");
inline constexpr uint32_t unusedFlag3 = GetKeywordHash("unusedFlag3_d35tx4y");
inline constexpr uint32_t unusedNumber = GetKeywordHash("unusedNumber_a0owj5o");
inline constexpr uint32_t unusedPair1 = GetKeywordHash("unusedPair1_cpi913e");
inline constexpr uint32_t unusedPair2 = GetKeywordHash("unusedPair2_dm71gk");
inline constexpr uint32_t unusedTriple1 = GetKeywordHash("unusedTriple1_rsb5jf");
inline constexpr uint32_t unusedTriple2 = GetKeywordHash("unusedTriple2_fnu2x69");
inline constexpr uint32_t unusedTen = GetKeywordHash("unusedTen_bwup0jq");

// --- The timeline of an emitter's units ---
inline constexpr uint32_t lifeRange = GetKeywordHash("lifeRange_dge5dv3");
inline constexpr uint32_t speedX = GetKeywordHash("speedX_buz03gx");
inline constexpr uint32_t speedY = GetKeywordHash("speedY_a0n8e1r");
inline constexpr uint32_t speedZ = GetKeywordHash("speedZ_bw9thyr");
inline constexpr uint32_t accelX = GetKeywordHash("accelX_hdqr1u");
inline constexpr uint32_t accelY = GetKeywordHash("accelY_cx99o74");
inline constexpr uint32_t accelZ = GetKeywordHash("accelZ_a1eutqj");
inline constexpr uint32_t scatter = GetKeywordHash("scatter_eehfq0e");
inline constexpr uint32_t spin = GetKeywordHash("spin_c7csmdo");
inline constexpr uint32_t spinXYZ = GetKeywordHash("spinXYZ_jyn2vk");
inline constexpr uint32_t orbit = GetKeywordHash("orbit_oghgka");
inline constexpr uint32_t spiral = GetKeywordHash("spiral_jqzyrnd");
inline constexpr uint32_t colorKey = GetKeywordHash("colorKey_bbr9qgh");
inline constexpr uint32_t alphaKey = GetKeywordHash("alphaKey_bii4406");
inline constexpr uint32_t scaleKey = GetKeywordHash("scaleKey_weni4m");
inline constexpr uint32_t cullKey = GetKeywordHash("cullKey_bi4ve3m");
inline constexpr uint32_t scroll = GetKeywordHash("scroll_aqwocwb");
inline constexpr uint32_t unusedSpan1 = GetKeywordHash("unusedSpan1_f57u9k");
inline constexpr uint32_t unusedSpan2 = GetKeywordHash("unusedSpan2_e0c8fjf");
inline constexpr uint32_t unusedFour = GetKeywordHash("unusedFour_aqnh8hf");
inline constexpr uint32_t unusedSix = GetKeywordHash("unusedSix_bisb1ms");

// --- Model descriptions ---
inline constexpr uint32_t folder = GetKeywordHash("folder_bd1uu1a");
inline constexpr uint32_t materials = GetKeywordHash("materials_pmnqq4");
inline constexpr uint32_t animation = GetKeywordHash("animation_cc3nwtb");
inline constexpr uint32_t effects = GetKeywordHash("effects_6ac1pf");
inline constexpr uint32_t unusedNames = GetKeywordHash("unusedNames_abrumso");
inline constexpr uint32_t unusedValue = GetKeywordHash("unusedValue_gsuoihv");
inline constexpr uint32_t placed = GetKeywordHash("placed_cxrnr1x");
inline constexpr uint32_t attached = GetKeywordHash("attached_8o8mx0");
inline constexpr uint32_t unusedEffects = GetKeywordHash("unusedEffects_eppzwos");

// --- Mesh materials ---
inline constexpr uint32_t texture = GetKeywordHash("texture_z0n7zy");
inline constexpr uint32_t style = GetKeywordHash("style_ay36ej7");
inline constexpr uint32_t wrap = GetKeywordHash("wrap_b5tcg2t");
inline constexpr uint32_t flow = GetKeywordHash("flow_mfur2wr");
inline constexpr uint32_t flowPair = GetKeywordHash("flowPair_azmbaco");
inline constexpr uint32_t flowSpeed = GetKeywordHash("flowSpeed_xs50yk");
inline constexpr uint32_t flowDivisor = GetKeywordHash("flowDivisor_cvuwy43");
inline constexpr uint32_t flowMode = GetKeywordHash("flowMode_e98zqua");
inline constexpr uint32_t flowParameter = GetKeywordHash("flowParameter_i6ymex");
inline constexpr uint32_t noDepthWrite = GetKeywordHash("noDepthWrite_msnjki7");
inline constexpr uint32_t noOutline = GetKeywordHash("noOutline_hek4x5");
inline constexpr uint32_t receiveShadow = GetKeywordHash("receiveShadow_g1j44jm");
inline constexpr uint32_t noShadow = GetKeywordHash("noShadow_f9qoi4p");
inline constexpr uint32_t unusedMeshFlag = GetKeywordHash("unusedMeshFlag_apz9w9x");
inline constexpr uint32_t unusedSwitch = GetKeywordHash("unusedSwitch_0vobxa");
inline constexpr uint32_t unusedColor1 = GetKeywordHash("unusedColor1_aamft7m");
inline constexpr uint32_t unusedColor2 = GetKeywordHash("unusedColor2_b0cimyt");

}  // namespace engine::keyword
