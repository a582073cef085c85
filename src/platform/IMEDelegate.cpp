#include "platform/IMEDelegate.h"

#include "platform/IMEDispatcher.h"

namespace engine {

IMEDelegate::IMEDelegate() {
    IMEDispatcher::sharedDispatcher()->addDelegate(this);
}
IMEDelegate::~IMEDelegate() {
    IMEDispatcher::sharedDispatcher()->removeDelegate(this);
}

bool IMEDelegate::attachWithIME() {
    return IMEDispatcher::sharedDispatcher()->attachDelegateWithIME(this);
}
bool IMEDelegate::detachWithIME() {
    return IMEDispatcher::sharedDispatcher()->detachDelegateWithIME(this);
}
bool IMEDelegate::isAttachedWithIME() const {
    return IMEDispatcher::sharedDispatcher()->getAttachedDelegate() == this;
}

}  // namespace engine
