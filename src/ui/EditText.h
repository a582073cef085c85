#pragma once

#include "platform/CCEditDelegate.h"
#include "platform/NativeTextField.h"
#include "scene/Node.h"
#include "script/ScriptCallback.h"
#include "text/LabelTTF.h"

namespace engine {

/// A field that the player types into, through a native view over the window. In label mode the view is there only
/// while the field is edited, and a label shows the text otherwise; in native mode it is there all the time. The text
/// may be a password, and never goes to a log.
class EditText : public Node, private CCEditDelegate {
public:
    /// Alignments: 0 left or top, 1 centre, 2 right or bottom.
    static EditText* create(const std::string& prompt, int horizontal, int vertical, const std::string& font,
                            bool multiline, const Size& size, float fontSize, bool labelMode);
    ~EditText() override;
    /// Held weakly; it must allow that. Null takes it away.
    void setDelegate(PyObject* delegate);

    // --- The text ---
    void setString(const std::string& text);
    std::string getString() const { return isEditing() ? _view->getString() : _text; }
    /// Shown faintly while there is no text.
    void setPrompt(const std::string& prompt);
    const std::string& getPrompt() const { return _prompt; }
    /// In characters; one outside the text is its end.
    void setCursorPos(int position);
    int getCursorPos();
    /// Of a field of one line; else 0.
    float getTextSize() const;

    // --- Its look ---
    /// Of a file only the name counts, without folder and ending.
    void setFont(const std::string& font, float size);
    const std::string& getFontName() const { return _fontName; }
    float getFontSize() const { return _fontSize; }
    void setAlignment(int horizontal, int vertical);
    void setPassword(bool password);
    bool getIsPassword() const { return _password; }
    bool getIsMultiLine() const { return _view->isMultiline(); }
    void setColor(const Color3B& color) override;
    void setOpacity(uint8_t opacity) override;
    void updateContentSize(const Size& size);
    /// A child that scripts don't see; null in native mode.
    LabelTTF* getLabel() const { return _label; }

    // --- Editing ---
    /// False only logs: the player ends the editing, or another field does.
    void setFocus(bool focus);
    bool isEditing() const { return _view->isBoundWith(this); }
    void setEnable(bool enabled);
    bool getIsEnable() const { return _enabled; }
    /// The most characters; 0 or less for any.
    void setLimit(int limit) { _view->setLimit(limit); }
    int getLimit() const { return _view->getLimit(); }
    /// While on, the text is cut to the limit only when the editing ends.
    void setRealTimeCheck(bool check) { _view->setRealTimeCheck(check); }
    bool getRealTimeCheck() const { return _view->getRealTimeCheck(); }

    // For the keyboards of hand devices; only kept.
    bool menuVisible = true;
    int returnType = 0;
    int keyboardType = 0;

    bool onTouchBegan(Touch* touch, Event* event) override;
    void onEnter() override;
    void visit(Renderer* renderer, const Mat4& parentTransform, uint32_t parentFlags) override;

protected:
    void onLeave() override;

private:
    explicit EditText(bool multiline);

    bool getFocus() override { return isEditing(); }
    void onEditReturn() override;
    void onEditAttach() override;
    void onEditDetach(int reason) override;
    void onEditChanged() override { tell(_onChanged, "(O)"); }
    void tell(ScriptCallback callback, const char* format, int reason = 0);

    bool isVisibleInTree() const;
    void takeText();
    void hideView();
    void refresh();
    void updateLabel();
    void updateNativeFrame();

    RefPtr<NativeTextField> _view;
    RefPtr<LabelTTF> _label;
    std::string _text;  // While it is edited, the view's counts.
    std::string _prompt;
    std::string _fontName;
    float _fontSize = 17;
    int _horizontal = 0, _vertical = 0;
    int _cursor = -1;
    bool _password = false;
    bool _enabled = true;
    ScriptCallback _onReturn, _onAttach, _onDetach, _onChanged;
};

}  // namespace engine
