#include "platform/IMEDispatcher.h"

#include <algorithm>

#include "platform/IMEDelegate.h"

namespace engine {

IMEDispatcher* IMEDispatcher::sharedDispatcher() {
    static IMEDispatcher* dispatcher = new IMEDispatcher;
    return dispatcher;
}

bool IMEDispatcher::isListed(const IMEDelegate* delegate) const {
    return std::find(_delegates.begin(), _delegates.end(), delegate) != _delegates.end();
}

void IMEDispatcher::addDelegate(IMEDelegate* delegate) {
    if (delegate && !isListed(delegate)) _delegates.push_back(delegate);
}

void IMEDispatcher::removeDelegate(IMEDelegate* delegate) {
    std::erase(_delegates, delegate);
    if (_attached == delegate) _attached = nullptr;
}

bool IMEDispatcher::attachDelegateWithIME(IMEDelegate* delegate) {
    if (!delegate || !isListed(delegate)) return false;
    if (_attached == delegate) return true;
    if (_attached && !_attached->canDetachWithIME()) return false;
    if (!delegate->canAttachWithIME()) return false;

    IMEDelegate* old = _attached;
    _attached = nullptr;
    if (old) old->didDetachWithIME();
    _attached = delegate;
    delegate->didAttachWithIME();
    return true;
}

bool IMEDispatcher::detachDelegateWithIME(IMEDelegate* delegate) {
    if (!delegate || _attached != delegate || !delegate->canDetachWithIME()) return false;
    _attached = nullptr;
    delegate->didDetachWithIME();
    return true;
}

void IMEDispatcher::dispatchInsertText(const char* text, size_t length) {
    if (_attached && text && length > 0) _attached->insertText(text, length);
}
void IMEDispatcher::dispatchDeleteBackward() {
    if (_attached) _attached->deleteBackward();
}
void IMEDispatcher::dispatchControlKey(int keyCode) {
    if (_attached) _attached->controlKey(keyCode);
}
void IMEDispatcher::dispatchKeyPressed(int code) {
    if (_attached) _attached->keyPressed(code);
}
std::string IMEDispatcher::getContentText() const {
    return _attached ? _attached->getContentText() : std::string();
}

void IMEDispatcher::tellAll(void (IMEDelegate::*notice)(IMEKeyboardNotificationInfo&),
                            IMEKeyboardNotificationInfo& info) {
    // A delegate may remove itself or others when it hears the news.
    const std::vector<IMEDelegate*> listed = _delegates;
    for (auto delegate = listed.rbegin(); delegate != listed.rend(); ++delegate) {
        if (isListed(*delegate)) ((*delegate)->*notice)(info);
    }
}
void IMEDispatcher::dispatchKeyboardWillShow(IMEKeyboardNotificationInfo& info) {
    tellAll(&IMEDelegate::keyboardWillShow, info);
}
void IMEDispatcher::dispatchKeyboardDidShow(IMEKeyboardNotificationInfo& info) {
    tellAll(&IMEDelegate::keyboardDidShow, info);
}
void IMEDispatcher::dispatchKeyboardWillHide(IMEKeyboardNotificationInfo& info) {
    tellAll(&IMEDelegate::keyboardWillHide, info);
}
void IMEDispatcher::dispatchKeyboardDidHide(IMEKeyboardNotificationInfo& info) {
    tellAll(&IMEDelegate::keyboardDidHide, info);
}

}  // namespace engine
