#pragma once

namespace engine {

/// The owner of a native text field, which hears of what the player does in it.
class CCEditDelegate {
public:
    virtual ~CCEditDelegate() = default;

    /// The field is shown and bound to this owner.
    virtual bool getFocus() = 0;
    virtual void onEditReturn() {}
    virtual void onEditAttach() {}
    /// 1 when the player has ended the editing, 0 when another owner takes the field.
    virtual void onEditDetach(int /*reason*/) {}
    virtual void onEditChanged() {}
};

}  // namespace engine
