#pragma once

#include <vector>

#include "platform/WindowOverlay.h"

namespace engine {

class GLView;
class NativeTextField;

/// The native text fields over the game's window, of which at most one has the player's keys.
class TextFieldOverlay : public WindowOverlay {
public:
    static TextFieldOverlay& getInstance();

    /// The window the fields lie over. The view calls these itself.
    void attachTo(GLView& view);
    void detachFrom(GLView& view);
    GLView* getView() const { return _view; }

    // Fields add and remove themselves.
    void add(NativeTextField* field) { _fields.push_back(field); }
    void remove(NativeTextField* field);

    NativeTextField* getFocused() const { return _focused; }
    /// The field that had the keys before ends its editing.
    void focus(NativeTextField* field, bool byReturn = false);
    /// Gives the keys back to the game.
    void endEditing(bool byReturn = false) { focus(nullptr, byReturn); }
    /// The same without a report to the field's owner.
    void forget(const NativeTextField* field);
    /// A field that the player can see there.
    NativeTextField* getFieldAt(Vec2 point) const;

    bool contains(Vec2 point) const override { return getFieldAt(point) != nullptr; }
    bool onMouseButton(int button, bool pressed, Vec2 point) override;
    bool onMouseMove(Vec2 point) override;
    bool onMouseScroll(Vec2 offset, Vec2 point) override;
    bool onKeyPressed(const Key& key) override;
    bool onCharacter(char32_t character) override;
    void draw() override;

private:
    // All weak: a field takes itself out when it goes.
    GLView* _view = nullptr;
    std::vector<NativeTextField*> _fields;
    NativeTextField* _focused = nullptr;
    NativeTextField* _pressed = nullptr;
};

}  // namespace engine
