#include <array>
#include <cstring>

#include "base/log.h"
#include "bindings/ScriptArea.h"
#include "bindings/modules/modules.h"
#include "script/ScriptModule.h"
#include "script/ScriptType.h"
#include "script/interpreter.h"
#include "script/scriptErrors.h"

namespace engine {

// The types scripts know, in the order in which they are made.
static constexpr const char* firstTypes[] = {
    "CNode",
    "CEventTouch",
    "CTouch",
    "CDisplayLinkDirector",
    "CGLView",
    "CLayer",
    "CLayerColor",
    "CLayerGradient",
    "CScene",
    "CSprite",
    "CTexture2D",
    "CTextureGrid",
    "CTextureCube",
    "CSpriteBatchNode",
    "CSpriteFrame",
    "CSpriteFrameCache",
    "CTextureCache",
    "CTextureGridCache",
    "CRenderTexture",
    "CClippingNode",
    "CParallaxNode",
    "CScale3Sprite",
    "CScale9Sprite",
    "CShaderSprite",
    "CAdvanceSprite",
    "CScrollLayer",
    "CTColorManager",
    "CParticleSystem",
    "CParticleSystemQuad",
    "CLabelBMFont",
    "CLabelTTF",
    "CLabelAtlas",
    "CEditText",
    "CInputBox",
    "CScheduler",
    "CTimerScriptHandler",
    "CEventListener",
    "CDrawNode",
    "CSpeed",
    "CShow",
    "CHide",
    "CFlipX",
    "CFlipY",
    "CCallFunc",
    "CSequence",
    "CRepeat",
    "CRepeatForever",
    "CMoveTo",
    "CMoveBy",
    "CFadeTo",
    "CFadeIn",
    "CFadeOut",
    "CScaleTo",
    "CScaleBy",
    "CRotateTo",
    "CRotateBy",
    "CSpawn",
    "CDelayTime",
    "CBezierBy",
    "CBezierTo",
    "CJumpBy",
    "CTintTo",
    "CShaderState",
    "CProgressTimer",
    "CScreenShot",
    "CXmlElement",
    "CXmlDocument",
    "CUTF8String",
    "CScissorNode",
    "CHttpRequestObject",
    "CPluginIAP",
    "CPluginShare",
    "CPluginAnalytics",
    "CDownloader",
    "CVideoManager",
    "CVideoRecordManager",
    "CLocationManager",
};
static constexpr const char* optionalTypes[] = {
    "CEaseIn",
    "CEaseOut",
    "CEaseInOut",
    "CEaseExponentialIn",
    "CEaseExponentialOut",
    "CEaseExponentialInOut",
    "CEaseSineIn",
    "CEaseSineOut",
    "CEaseSineInOut",
    "CEaseElasticIn",
    "CEaseElasticOut",
    "CEaseElasticInOut",
    "CProgressTo",
    "CProgressFromTo",
    "CLabel",
    "CTextFieldTTF",
    "CWatchDelegate",
    "CWaves3D",
    "CShaky3D",
    "CControllerManager",
    "CArmatureDataManager",
    "CArmature",
    "CBone",
};
static constexpr const char* lastTypes[] = {
    "CCamera",         "CViewportCamera",  "CFrameBuffer",     "CGlobalEffectManager",
    "CSpineAnimation", "CSpineTrackEntry", "CSpineBone",       "CSpineAnimationManager",
    "CLabelBatchNode", "CAppViewManager",  "CGroupRenderNode",
};

static PyObject* objectModule = nullptr;

PyObject* GetObjectModule() {
    return objectModule;
}

static ScriptType* findType(const char* name) {
    for (const auto area : scriptAreas) {
        for (ScriptType* type : area().types) {
            if (std::strcmp(type->name, name) == 0) return type;
        }
    }
    return nullptr;
}

void addObjectTypes(std::span<const char* const> names) {
    for (const char* name : names) {
        ScriptType* type = findType(name);
        if (!type || !type->addTo(objectModule)) logError("ERROR:C_object lacks the type %s", name);
    }
}

void makeObjectModule(int typeGroups) {
    // Scripts can't make every type, but the engine can.
    cRef.prepare();
    for (const auto area : scriptAreas) {
        for (ScriptType* type : area().types) type->prepare();
    }
    objectModule = makeScriptModule("C_object", {});
    if (!objectModule) {
        ReportPyError();
        return;
    }
    Py_INCREF(objectModule);
    addObjectTypes(firstTypes);
    if (typeGroups & 1) addObjectTypes(optionalTypes);
    addObjectTypes(lastTypes);
}

}  // namespace engine
