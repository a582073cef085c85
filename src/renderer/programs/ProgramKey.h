#pragma once

/// The keys of GLProgramCache.
namespace engine::ProgramKey {

// Built in.
inline constexpr char POSITION_TEXTURE_COLOR[] = "ShaderPositionTextureColor";
inline constexpr char POSITION_TEXTURE_COLOR_NO_MVP[] = "ShaderPositionTextureColor_noMVP";
inline constexpr char POSITION_TEXTURE_COLOR_ALPHA_TEST[] = "ShaderPositionTextureColorAlphaTest";
inline constexpr char POSITION_TEXTURE_COLOR_ALPHA_TEST_NO_MV[] = "ShaderPositionTextureColorAlphaTest_NoMV";
inline constexpr char POSITION_COLOR[] = "ShaderPositionColor";
inline constexpr char POSITION_COLOR_TEX_AS_POINT_SIZE[] = "ShaderPositionColorTexAsPointsize";
inline constexpr char POSITION_COLOR_NO_MVP[] = "ShaderPositionColor_noMVP";
inline constexpr char POSITION_TEXTURE[] = "ShaderPositionTexture";
inline constexpr char POSITION_TEXTURE_U_COLOR[] = "ShaderPositionTexture_uColor";
inline constexpr char POSITION_TEXTURE_A8_COLOR[] = "ShaderPositionTextureA8Color";
inline constexpr char POSITION_TEXTURE_A8_COLOR_NO_MVP[] = "ShaderPositionTextureA8Color_noMVP";
inline constexpr char POSITION_U_COLOR[] = "ShaderPosition_uColor";
inline constexpr char POSITION_LENGTH_TEXTURE_COLOR[] = "ShaderPositionLengthTextureColor";
inline constexpr char LABEL[] = "ShaderLabel";
inline constexpr char LABEL_OUTLINE[] = "ShaderLabelOutline";
inline constexpr char LABEL_BATCH[] = "ShaderLabelBatch";
inline constexpr char PARTICLE_COLOR[] = "Shader3DParticleColor";
inline constexpr char PARTICLE_TEXTURE[] = "Shader3DParticleTexture";
inline constexpr char SKYBOX[] = "Shader3DSkybox";
inline constexpr char ETC_POSITION_TEXTURE_COLOR[] = "ShaderETCPositionTextureColor";
inline constexpr char ETC_POSITION_TEXTURE_COLOR_NO_MVP[] = "ShaderETCPositionTextureColor_noMVP";
inline constexpr char BLOOM[] = "Bloom";
inline constexpr char GREY[] = "Grey";
inline constexpr char TEMPLATE_COLOR[] = "ShaderTemplateColor";
inline constexpr char HSL[] = "HSL";
inline constexpr char BLUR[] = "Blur";
inline constexpr char REPEAT[] = "Repeat";

// Registered by those who draw with them.
inline constexpr char UI_GRAY_SCALE[] = "ShaderUIGrayScale";
inline constexpr char LABEL_DF_NORMAL[] = "ShaderLabelDFNormal";
inline constexpr char LABEL_DF_GLOW[] = "ShaderLabelDFGlow";
inline constexpr char MODEL_POSITION[] = "Shader3DPosition";
inline constexpr char MODEL_POSITION_TEXTURE[] = "Shader3DPositionTexture";
inline constexpr char MODEL_SKIN_POSITION_TEXTURE[] = "Shader3DSkinPositionTexture";
inline constexpr char MODEL_POSITION_NORMAL[] = "Shader3DPositionNormal";
inline constexpr char MODEL_POSITION_NORMAL_TEXTURE[] = "Shader3DPositionNormalTexture";
inline constexpr char MODEL_SKIN_POSITION_NORMAL_TEXTURE[] = "Shader3DSkinPositionNormalTexture";
inline constexpr char MODEL_POSITION_BUMPED_NORMAL_TEXTURE[] = "Shader3DPositionBumpedNormalTexture";
inline constexpr char MODEL_SKIN_POSITION_BUMPED_NORMAL_TEXTURE[] = "Shader3DSkinPositionBumpedNormalTexture";
inline constexpr char MODEL_TERRAIN[] = "Shader3DTerrain";
inline constexpr char CAMERA_CLEAR[] = "ShaderCameraClear";
inline constexpr char MODEL_OUTLINE[] = "Shader3DOutline";
inline constexpr char MODEL_GND_SHADOW[] = "Shader3DGndShadow";
inline constexpr char MODEL_BLOOM_MASK[] = "Shader3DBloomMask";
inline constexpr char MODEL_FULL_SCREEN[] = "Shader3DFullScreen";
inline constexpr char MODEL_SHADOW_CAST[] = "Shader3DShadowCast";
inline constexpr char MODEL_SHADOW_CAST_SKIN[] = "Shader3DShadowCastSkin";
inline constexpr char MODEL_SHADOW_RECEIVER[] = "Shader3DShadowReceiver";
inline constexpr char MODEL_SHADOW_RECEIVER_NORMAL[] = "Shader3DShadowReceiverNormal";
inline constexpr char MODEL_SHADOW_RECEIVER_SKIN[] = "Shader3DShadowReceiverSkin";
inline constexpr char MODEL_SHADOW_RECEIVER_NORMAL_SKIN[] = "Shader3DShadowReceiverNormalSkin";

}  // namespace engine::ProgramKey
