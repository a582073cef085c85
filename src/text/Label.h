#pragma once

#include <optional>
#include <string>
#include <unordered_map>

#include "base/RefPtr.h"
#include "math/Color.h"
#include "renderer/commands/QuadCommand.h"
#include "scene/Node.h"
#include "text/LabelLayout.h"
#include "text/SystemText.h"
#include "text/TrueTypeConfig.h"

namespace engine {

class FontAtlas;
class Sprite;
struct FontDefinition;

/// A text: from a TrueType file, a bitmap font, a picture of characters, or in the machine's fonts, whichever was set
/// last. Setters only note what is wanted; the next visit, or a question for the size, lays the text out.
///
/// Labels of one font draw from one texture, so the renderer draws neighbours in one go.
class Label : public Node {
public:
    enum class Kind { TrueType, BitmapFont, CharMap, SystemFont };
    /// Clamp leaves out letters beside the box, Shrink takes a smaller font until the text fits, ResizeHeight lets the
    /// height follow the text.
    enum class Overflow { None, Clamp, Shrink, ResizeHeight };
    enum class Effect { Normal, Outline, Shadow, Glow, Italics, Bold, Underline, Strikethrough, All };

    static Label* create();
    /// The font is a TrueType file if there is one of that name, else one of the machine's.
    static Label* create(const std::string& text, const std::string& font, float fontSize, const Size& dimensions = {},
                         int horizontal = 0, int vertical = 0);
    /// Null for a file that is no font. Alignments: 0 left or top, 1 centre, 2 right or bottom.
    static Label* createWithTTF(const std::string& text, const std::string& fontFile, float fontSize,
                                const Size& dimensions = {}, int horizontal = 0, int vertical = 0);
    static Label* createWithTTF(const TrueTypeConfig& config, const std::string& text, int horizontal = 0,
                                int vertical = 0, int maxLineWidth = 0);
    static Label* createWithSystemFont(const std::string& text, const std::string& fontName, float fontSize,
                                       const Size& dimensions = {}, int horizontal = 0, int vertical = 0);
    // Null for a font that can't be read.
    static Label* createWithBMFont(const std::string& file, const std::string& text, int horizontal = 0,
                                   int maxLineWidth = 0, const Vec2& imageOffset = {});
    /// Takes what any setCharMap takes.
    template <typename... Arguments>
    static Label* createWithCharMap(const Arguments&... arguments) {
        Label* label = create();
        label->setAlignment(0, 1);
        return label->setCharMap(arguments...) ? label : nullptr;
    }
    bool initWithTTF(const std::string& text, const std::string& fontFile, float fontSize, const Size& dimensions,
                     int horizontal, int vertical);
    std::string getDescription() const override;
    int getResState() const override;

    // --- The font. A file that can't be read leaves an empty label and gives false ---
    bool setTrueTypeConfig(const TrueTypeConfig& config);
    const TrueTypeConfig& getTrueTypeConfig() const { return _config; }
    /// The offset, in pixels, is where the font's picture begins within a larger one. Size 0 is the font's own.
    bool setBMFontFile(const std::string& file, const Vec2& imageOffset = {}, float fontSize = 0);
    /// For a bitmap font only.
    void setBMFontSize(float size);
    bool setCharMap(const std::string& plist);
    /// The cells are measured in pixels.
    bool setCharMap(const std::string& imageFile, int itemWidth, int itemHeight, int startChar);
    bool setCharMap(Texture2D* texture, int itemWidth, int itemHeight, int startChar);
    void setSystemFontName(const std::string& name);
    void setSystemFontSize(float size);
    /// Has the text drawn again though nothing of the label has changed.
    void requestSystemFontRefresh() { _contentDirty = true; }
    const std::string& getSystemFontName() const { return _systemFontName; }
    float getSystemFontSize() const { return _fontSize; }
    /// The size of whichever font is in use; of a picture of characters the height of a cell.
    float getRenderingFontSize() const;
    /// Font, box, alignment, colour and the effects that it switches on. The kind stays.
    void setFontDefinition(const FontDefinition& definition);
    Kind getKind() const { return _kind; }

    // --- The text and its box ---
    virtual void setString(const std::string& text);
    virtual const std::string& getString() const { return _text; }
    /// 0 leaves a side free.
    void setDimensions(float width, float height);
    const Size& getDimensions() const { return _dimensions; }
    /// For a label without a width of its own.
    void setMaxLineWidth(float width);
    void setAlignment(int horizontal, int vertical);
    int getHorizontalAlignment() const { return _horizontalAlignment; }
    int getVerticalAlignment() const { return _verticalAlignment; }
    void setLineBreakWithoutSpace(bool breaks);
    /// In pixels of the font, in place of its own, until the font changes.
    void setLineHeight(float height);
    /// As a bitmap font is scaled; 0 for text in the machine's fonts.
    float getLineHeight() const;
    void setLineSpacing(float spacing);
    float getLineSpacing() const { return _lineSpacing; }
    void setAdditionalKerning(float space);
    float getAdditionalKerning() const { return _additionalKerning + (_bold ? 1.0f : 0.0f); }
    void setEnableWrap(bool wrap);
    bool isWrapEnabled() const { return _wrap; }
    void setOverflow(Overflow overflow);
    Overflow getOverflow() const { return _overflow; }
    int getStringNumLines();
    const Size& getContentSize() const override;
    Rect getBoundingBox() const override;

    // --- Effects ---
    virtual void setTextColor(const Color4B& color);
    void enableShadow(const Color4B& color, const Size& offset);
    void disableShadow();
    /// Size 0 ends it.
    void enableOutline(const Color4B& color, float size);
    void disableOutline() { enableOutline({}, 0); }
    /// For TrueType letters.
    void enableGlow(const Color4B& color);
    void disableGlow();
    void enableUnderline(bool enabled);
    void enableStrikethrough(bool enabled);
    void enableBold(bool enabled);
    void enableItalics(bool enabled) { setRotationSkewX(enabled ? 12.0f : 0.0f); }
    void disableEffect(Effect effect = Effect::All);
    void setBlendFunc(const BlendFunc& blend);
    BlendFunc getBlendFunc() const;
    /// Are the colours multiplied by the opacity? Unless set, as the letters' texture needs it.
    void setOpacityModifyRGB(bool modify) override;
    bool isOpacityModifyRGB() const override;

    /// One letter as a sprite, to be moved or coloured by itself; the label then leaves it out. It starts in the text's
    /// colour. Null for a character that shows nothing, and for text in the machine's fonts.
    Sprite* getLetter(int index);
    /// What the letters are drawn from.
    Texture2D* getTexture();
    /// Draws the letters from another picture, arranged as the font's own, until the font changes.
    void setTexture(Texture2D* texture);

    void removeChild(Node* child, bool cleanup = true) override;
    void destroyChild(Node* child) override;
    void removeAllChildrenWithCleanup(bool cleanup) override;
    void visit(Renderer* renderer, const Mat4& parentTransform, uint32_t parentFlags) override;
    void draw(Renderer* renderer, const Mat4& transform, uint32_t flags) override;

protected:
    Label();
    ~Label() override;
    void updateColor() override;

private:
    template <typename T>
    void change(T& setting, const T& value);
    /// Without an atlas the label is empty, and false comes back.
    bool setFontAtlas(FontAtlas* atlas, Kind kind);
    void takeAtlas(FontAtlas* atlas, Kind kind);
    void updateContent();
    void upToDate() const { const_cast<Label*>(this)->updateContent(); }
    /// What a bitmap font's letters are multiplied by; 1 for the others.
    float bitmapScale() const;
    void layOut();
    void layOutSystemText();
    /// With all sizes of the letters multiplied.
    bool tryLayout(float scale, const std::vector<const LetterDefinition*>& definitions,
                   const std::vector<int>& kernings);
    void alignLines();
    void updateLetterSprites();
    Texture2D* letterTexture() const;
    Rect boxOf(const LabelLayout::Letter& letter) const;

    void updateQuads();
    void addLetters(const Color4B& tint, const Vec2& offset, bool outlines);
    void addUnderlines();
    void addLine(float x, float y, float width, float lineHeight);
    void updateSystemShadow();
    /// Such an outline keeps its colour in the picture, so the node's colour must be in there, too.
    bool hasColouredSystemOutline() const;
    void updateUnderlineNode();
    void forgetUnderlineNode();
    void forgetChild(const Node* child);

    Kind _kind = Kind::SystemFont;
    std::string _text;
    std::u16string _characters;
    TrueTypeConfig _config;
    std::string _systemFontName = "Helvetica";
    float _fontSize = 12;

    Size _dimensions;
    float _maxLineWidth = 0;
    int _horizontalAlignment = 0;
    int _verticalAlignment = 0;
    bool _lineBreakWithoutSpace = false;
    std::optional<float> _lineHeight;
    float _lineSpacing = 0;
    float _additionalKerning = 0;
    bool _wrap = true;
    Overflow _overflow = Overflow::None;

    Color4B _textColor = Color4B::WHITE;
    std::optional<Color4B> _shadowColor;
    Size _shadowOffset;
    Color4B _outlineColor;
    float _outlineSize = 0;
    std::optional<Color4B> _glowColor;
    bool _underline = false;
    bool _strikethrough = false;
    /// The child that stands for both lines: scripts hide or remove them through it. Null once it is removed.
    Node* _underlineNode = nullptr;
    bool _bold = false;
    std::optional<BlendFunc> _blend;
    std::optional<bool> _opacityModifyRGB;

    FontAtlas* _atlas = nullptr;  // The cache counts its holders.
    int _atlasGeneration = 0;
    int8_t _page = -1;
    RefPtr<Texture2D> _otherTexture;
    LabelLayout _layout;
    std::vector<float> _lineOffsets;
    float _letterOffsetY = 0;

    SystemText _systemText;
    Color3B _colorInSystemText;
    std::unordered_map<int, Sprite*> _letters;  // Children, too.

    // Glows first, then all else.
    std::vector<TexturedQuad> _quads;
    int _glowCount = 0;
    std::vector<TexturedQuad> _lines;
    QuadCommand _glowCommand;
    QuadCommand _letterCommand;
    QuadCommand _lineCommand;

    bool _contentDirty = false;
    bool _quadsDirty = false;
    /// The script hasn't heard yet that the present text is there.
    bool _unreported = false;
};

}  // namespace engine
