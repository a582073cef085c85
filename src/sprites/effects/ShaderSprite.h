#pragma once

#include <memory>
#include <string>

#include "sprites/Sprite.h"

namespace engine {
class LocalTrianglesCommand;
}

namespace engine::extension {

/// A sprite with one effect at a time, and with a palette that recolours it region by region.
///
/// The program always follows from the effect and the palette: grey and light work on top of a palette, HSL and custom
/// effects stand in for it while they last, blur and repeat wait until it is gone.
class ShaderSprite : public Sprite {
public:
    enum class EffectMode : int { NONE, GREY, LIGHT, HSL, BLUR, REPEAT, GREY_REPEAT, CUSTOM };
    enum RepeatType : int { REPEAT_X, REPEAT_Y, REPEAT_BOTH };
    static constexpr int noLight = 8;

    static ShaderSprite* create();
    static ShaderSprite* create(const std::string& file);
    static ShaderSprite* create(const std::string& file, const Rect& rect);
    static ShaderSprite* createWithTexture(Texture2D* texture);
    static ShaderSprite* createWithTexture(Texture2D* texture, const Rect& rect, bool rotated = false);
    static ShaderSprite* createWithSpriteFrame(SpriteFrame* frame);
    static ShaderSprite* createWithSpriteFrameName(const std::string& name);

    using Sprite::initWithTexture;
    bool initWithTexture(Texture2D* texture, const Rect& rect, bool rotated = false) override;
    using Sprite::setSpriteFrame;
    void setSpriteFrame(SpriteFrame* frame) override;

    // --- Effects. Switching one off that isn't on leaves the other alone ---
    EffectMode getEffectMode() const { return _mode; }
    void setGrey(bool on);
    bool isGrey() const { return _mode == EffectMode::GREY || _mode == EffectMode::GREY_REPEAT; }
    /// From 0, black, to 16, twice as bright.
    void setLight(int level);
    /// Degrees, percent and percent.
    void setHSL(bool on, int hue, int saturation, int brightness);
    /// Is it on?
    bool getHSL(int& hue, int& saturation, int& brightness) const;
    void setBlur(bool on, float radius, float sampleNum);
    /// Fills a texture rectangle that is widened afterwards with copies of the frame, or of the rectangle as it is now.
    void setRepeat(bool on, int repeatType, bool grey);
    /// A batched program gets its vertices in the camera's space, another in the sprite's own.
    void setCustomEffect(bool on, GLProgramState* state, bool enableBatchDraw);
    void clearEffect();
    void restoreDefaultShader() { setMode(EffectMode::NONE); }

    // --- Palette ---
    /// The name of a TColor and a colour of each of its groups. Three zeros and an unknown name take the palette away
    /// and give false. While the name's file may still be loading, the sprite isn't drawn.
    bool setPalProject(const std::string& name, int red, int green, int blue);
    /// In place of the TColor's mask, for a sprite that has a palette.
    void setPaletteTexture(Texture2D* texture);
    void setPaletteTexture(const std::string& file);
    Texture2D* getPaletteTexture() const;

    void draw(Renderer* renderer, const Mat4& transform, uint32_t flags) override;

protected:
    ShaderSprite();
    ~ShaderSprite() override;

    void setDefaultProgram() override { updateShaderState(); }
    /// One that follows from an effect isn't the sprite's own.
    bool hasOwnProgram() const override;
    /// Chooses the program and gives it its values.
    void updateShaderState();
    /// From now on it repeats under grey and light too, and after them.
    void repeatAlways(RepeatType type);

private:
    struct Palette;

    void setMode(EffectMode mode);
    bool isRepeatMode() const { return _mode == EffectMode::REPEAT || _mode == EffectMode::GREY_REPEAT; }
    bool isRepeating() const { return _repeatsAlways || isRepeatMode(); }
    bool showsPalette() const { return _hasPalette && _mode != EffectMode::HSL && _mode != EffectMode::CUSTOM; }
    bool isFromETC() const;
    float lightStrength() const;
    /// In points of the texture.
    Rect tile() const;

    GLProgramState& useOwnState(const char* programKey);
    void usePaletteProgram();
    void useRepeatProgram();
    void useBlurProgram();

    void takeTColor();
    void clearPalette();
    void loseMask();
    bool preparePalette();
    void drawWithPalette(Renderer* renderer, const Mat4& transform, uint32_t flags);
    void drawInOwnSpace(Renderer* renderer, const Mat4& transform, uint32_t flags);

    // What every draw reads.
    EffectMode _mode = EffectMode::NONE;
    bool _hasPalette = false;
    bool _repeatsAlways = false;
    bool _batchesCustomEffect = false;

    int _lightLevel = noLight;
    int16_t _hue = 0, _saturation = 0, _brightness = 0;
    float _blurRadius = 0, _blurSamples = 0;
    int _repeatType = REPEAT_X;
    Rect _rectBeforeRepeat;
    RefPtr<GLProgramState> _customState;
    RefPtr<GLProgramState> _ownState;
    const char* _ownProgramKey = nullptr;  // Null when the next values need a new state.
    // Made on first use. They stay, since the renderer may hold their commands.
    std::unique_ptr<Palette> _palette;
    std::unique_ptr<LocalTrianglesCommand> _localCommand;
};

}  // namespace engine::extension
