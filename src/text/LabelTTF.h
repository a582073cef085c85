#pragma once

#include <string>

#include "base/ResState.h"
#include "platform/FontDefinition.h"
#include "scene/Node.h"
#include "text/SystemText.h"

namespace engine {

/// The scripts' ordinary text, in the machine's fonts. It is drawn anew in the first visit after a change, or when
/// somebody asks for its size; with "EnableAsync" on a worker, and the script hears when the new text is there.
class LabelTTF : public Node {
public:
    static LabelTTF* create();
    static LabelTTF* createWithFontDefinition(const std::string& text, const FontDefinition& definition);
    std::string getDescription() const override;
    int getResState() const override { return _dirty ? RES_LOADING : _picture.getResState(); }

    // --- The text and how it is drawn ---
    void setString(const std::string& text);
    const std::string& getString() const { return _text; }
    void setTextDefinition(const FontDefinition& definition);
    const FontDefinition& getTextDefinition() const { return _definition; }
    void setFontName(const std::string& name);
    const std::string& getFontName() const { return _definition.fontName; }
    /// In points, of which the fonts take whole ones.
    void setFontSize(float size);
    float getFontSize() const { return _fontSize; }
    /// The box that the text is laid out in; 0 leaves a side free.
    void setDimensions(const Size& dimensions);
    const Size& getDimensions() const { return _definition.dimensions; }
    void setAlignment(int horizontal, int vertical);
    void setTextColor(const Color3B& color);
    const Color3B& getTextColor() const { return _definition.fillColor; }
    void enableStroke(const Color3B& color, float size);
    void disableStroke();
    void setEnableUnderline(bool enabled);

    // --- How the picture is shown ---
    void enableShadow(const Size& offset, const Color4B& color) { _picture.setShadow(offset, color); }
    void disableShadow() { _picture.removeShadow(); }
    void setBlendFunc(const BlendFunc& blend) { _picture.setBlendFunc(blend); }
    BlendFunc getBlendFunc() const { return _picture.getBlendFunc(); }
    /// Mirrored at the lower left corner: the text then lies beside its box.
    void setFlippedX(bool flipped) { _flippedX = flipped; }
    void setFlippedY(bool flipped) { _flippedY = flipped; }
    /// A wish that the label only keeps; at first the director's setting for textures.
    void setAntialias(bool antialias) { _antialias = antialias; }
    bool isAntialias() const { return _antialias; }
    /// Null when there is nothing to see.
    Texture2D* getTexture() const;

    const Size& getContentSize() const override;
    Rect getBoundingBox() const override;
    void visit(Renderer* renderer, const Mat4& parentTransform, uint32_t parentFlags) override;
    void draw(Renderer* renderer, const Mat4& transform, uint32_t flags) override;

protected:
    LabelTTF();
    ~LabelTTF() override;

private:
    template <typename T>
    void change(T& setting, const T& value);
    /// Brings picture and size up to date.
    void updatePicture();
    void upToDate() const { const_cast<LabelTTF*>(this)->updatePicture(); }

    std::string _text;
    FontDefinition _definition;
    float _fontSize = 12;
    bool _dirty = true;
    bool _flippedX = false;
    bool _flippedY = false;
    bool _antialias;
    /// The script hasn't heard yet that the present text is there.
    bool _unreported = true;
    SystemText _picture;
};

}  // namespace engine
