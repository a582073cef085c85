#pragma once

#include <cstddef>
#include <string>
#include <vector>

namespace engine {

class IMEDelegate;
struct IMEKeyboardNotificationInfo;

/// Gives typed text to the one delegate that is attached.
class IMEDispatcher {
public:
    /// Lives until the process ends, since delegates may be deleted that late.
    static IMEDispatcher* sharedDispatcher();

    void addDelegate(IMEDelegate* delegate);
    void removeDelegate(IMEDelegate* delegate);
    bool attachDelegateWithIME(IMEDelegate* delegate);
    bool detachDelegateWithIME(IMEDelegate* delegate);
    IMEDelegate* getAttachedDelegate() const { return _attached; }
    bool isAnyDelegateAttachedWithIME() const { return _attached != nullptr; }

    /// UTF-8, `length` in bytes.
    void dispatchInsertText(const char* text, size_t length);
    void dispatchDeleteBackward();
    void dispatchControlKey(int keyCode);
    void dispatchKeyPressed(int code);
    std::string getContentText() const;

    // To every delegate, the latest first.
    void dispatchKeyboardWillShow(IMEKeyboardNotificationInfo& info);
    void dispatchKeyboardDidShow(IMEKeyboardNotificationInfo& info);
    void dispatchKeyboardWillHide(IMEKeyboardNotificationInfo& info);
    void dispatchKeyboardDidHide(IMEKeyboardNotificationInfo& info);

private:
    IMEDispatcher() = default;
    bool isListed(const IMEDelegate* delegate) const;
    void tellAll(void (IMEDelegate::*notice)(IMEKeyboardNotificationInfo&), IMEKeyboardNotificationInfo& info);

    std::vector<IMEDelegate*> _delegates;
    IMEDelegate* _attached = nullptr;
};

}  // namespace engine
