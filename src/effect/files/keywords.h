#pragma once

#include "effect/files/Keyword.h"

/// The keywords of effect, ".mod" and ".pee" files. Readers compare hashes alone, so any word of the same hash does as
/// well; the ending of each word here is what gives it the hash that existing files use. docs/effects.md explains them.
namespace engine::keyword {

// --- The header of an effect file ---
inline constexpr Keyword sortLayer("sortLayer_aeq47d4");
inline constexpr Keyword box("box_acjhqx7");
inline constexpr Keyword unusedHead("unusedHead_faurbu");

// --- An emitter ---
inline constexpr Keyword life("life_aq1rj7t");
inline constexpr Keyword startTime("startTime_bjghuww");
inline constexpr Keyword interval("interval_pcwrqa");
inline constexpr Keyword total("total_bvewy08");
inline constexpr Keyword capacity("capacity_donbm6v");
inline constexpr Keyword endless("endless_d3j17id");
inline constexpr Keyword restart("restart_wyw247");
inline constexpr Keyword worldSpace("worldSpace_bvk48hs");
inline constexpr Keyword alongMotion("alongMotion_gz8rw8g");
inline constexpr Keyword size("size_a5r8vdz");
inline constexpr Keyword corners("corners_cpcnqvu");
inline constexpr Keyword color("color_egowrz6");
inline constexpr Keyword brightness("brightness_pdx08o");
inline constexpr Keyword scale("scale_ctvr45u");
inline constexpr Keyword angle("angle_bu8af97");
inline constexpr Keyword angleXYZ("angleXYZ_4w2p2n");
inline constexpr Keyword spinLock("spinLock_ahjwug8");
inline constexpr Keyword offset("offset_t064i6");
inline constexpr Keyword area("area_rxudx8");
inline constexpr Keyword moveX("moveX_kg8mee");
inline constexpr Keyword moveY("moveY_csipeud");
inline constexpr Keyword moveZ("moveZ_cbojnf9");
inline constexpr Keyword revolve("revolve_bxrz7uh");
inline constexpr Keyword revolve2("revolve2_bdopo3d");
inline constexpr Keyword grid("grid_cakoxn");
inline constexpr Keyword gridRandom("gridRandom_dpvg3y9");
inline constexpr Keyword gridDelay("gridDelay_pj7s3p");
inline constexpr Keyword mask("mask_bgvpxhh");
inline constexpr Keyword cull("cull_en10y60");
inline constexpr Keyword ribbonMode("ribbonMode_ahrydhu");
inline constexpr Keyword swapUV("swapUV_q0ykum");
inline constexpr Keyword follow("follow_bnyo7y");
inline constexpr Keyword evenWidth("evenWidth_4tpvwm");
inline constexpr Keyword tileStep("tileStep_fvr1w22");
inline constexpr Keyword breakDistance("breakDistance_hy7e1q");
inline constexpr Keyword joinDistance("joinDistance_bf5unr1");
inline constexpr Keyword copyParent("copyParent_cqzaywa");
inline constexpr Keyword followParent("followParent_aizsw7p");
inline constexpr Keyword ownAnimation("ownAnimation_012tjf");
inline constexpr Keyword startFrame("startFrame_pswssu");
inline constexpr Keyword hold("hold_33eu95");
inline constexpr Keyword castShadow("castShadow_hiskx54");
inline constexpr Keyword unitEffect("unitEffect_b0qah3w");
inline constexpr Keyword unusedModelFlag("unusedModelFlag_aemmr4");
inline constexpr Keyword overlayNormals("overlayNormals_m2b7n4");
inline constexpr Keyword overlayOption("overlayOption_b1ravsp");
inline constexpr Keyword unusedThreshold("unusedThreshold_i0n8cc");
inline constexpr Keyword unusedFlag1("unusedFlag1_ciwfp9j");
inline constexpr Keyword unusedFlag2("unusedFlag2_bc4f0v9");
inline constexpr Keyword unusedFlag3("unusedFlag3_d35tx4y");
inline constexpr Keyword unusedNumber("unusedNumber_a0owj5o");
inline constexpr Keyword unusedPair1("unusedPair1_cpi913e");
inline constexpr Keyword unusedPair2("unusedPair2_dm71gk");
inline constexpr Keyword unusedTriple1("unusedTriple1_rsb5jf");
inline constexpr Keyword unusedTriple2("unusedTriple2_fnu2x69");
inline constexpr Keyword unusedTen("unusedTen_bwup0jq");

// --- The timeline of an emitter's units ---
inline constexpr Keyword lifeRange("lifeRange_dge5dv3");
inline constexpr Keyword speedX("speedX_buz03gx");
inline constexpr Keyword speedY("speedY_a0n8e1r");
inline constexpr Keyword speedZ("speedZ_bw9thyr");
inline constexpr Keyword accelX("accelX_hdqr1u");
inline constexpr Keyword accelY("accelY_cx99o74");
inline constexpr Keyword accelZ("accelZ_a1eutqj");
inline constexpr Keyword scatter("scatter_eehfq0e");
inline constexpr Keyword spin("spin_c7csmdo");
inline constexpr Keyword spinXYZ("spinXYZ_jyn2vk");
inline constexpr Keyword orbit("orbit_oghgka");
inline constexpr Keyword spiral("spiral_jqzyrnd");
inline constexpr Keyword colorKey("colorKey_bbr9qgh");
inline constexpr Keyword alphaKey("alphaKey_bii4406");
inline constexpr Keyword scaleKey("scaleKey_weni4m");
inline constexpr Keyword cullKey("cullKey_bi4ve3m");
inline constexpr Keyword scroll("scroll_aqwocwb");
inline constexpr Keyword unusedSpan1("unusedSpan1_f57u9k");
inline constexpr Keyword unusedSpan2("unusedSpan2_e0c8fjf");
inline constexpr Keyword unusedFour("unusedFour_aqnh8hf");
inline constexpr Keyword unusedSix("unusedSix_bisb1ms");

// --- Model descriptions ---
inline constexpr Keyword folder("folder_bd1uu1a");
inline constexpr Keyword materials("materials_pmnqq4");
inline constexpr Keyword animation("animation_cc3nwtb");
inline constexpr Keyword effects("effects_6ac1pf");
inline constexpr Keyword unusedNames("unusedNames_abrumso");
inline constexpr Keyword unusedValue("unusedValue_gsuoihv");
inline constexpr Keyword placed("placed_cxrnr1x");
inline constexpr Keyword attached("attached_8o8mx0");
inline constexpr Keyword unusedEffects("unusedEffects_eppzwos");

// --- Mesh materials ---
inline constexpr Keyword texture("texture_z0n7zy");
inline constexpr Keyword style("style_ay36ej7");
inline constexpr Keyword wrap("wrap_b5tcg2t");
inline constexpr Keyword flow("flow_mfur2wr");
inline constexpr Keyword flowPair("flowPair_azmbaco");
inline constexpr Keyword flowSpeed("flowSpeed_xs50yk");
inline constexpr Keyword flowDivisor("flowDivisor_cvuwy43");
inline constexpr Keyword flowMode("flowMode_e98zqua");
inline constexpr Keyword flowParameter("flowParameter_i6ymex");
inline constexpr Keyword noDepthWrite("noDepthWrite_msnjki7");
inline constexpr Keyword noOutline("noOutline_hek4x5");
inline constexpr Keyword receiveShadow("receiveShadow_g1j44jm");
inline constexpr Keyword noShadow("noShadow_f9qoi4p");
inline constexpr Keyword unusedMeshFlag("unusedMeshFlag_apz9w9x");
inline constexpr Keyword unusedSwitch("unusedSwitch_0vobxa");
inline constexpr Keyword unusedColor1("unusedColor1_aamft7m");
inline constexpr Keyword unusedColor2("unusedColor2_b0cimyt");

}  // namespace engine::keyword
