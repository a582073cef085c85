#include "platform/TextFieldOverlay.h"

#include <algorithm>
#include <cmath>

#include "base/RefPtr.h"
#include "base/unicode.h"
#include "platform/GLView.h"
#include "platform/NativeTextField.h"
#include "renderer/gl.h"

namespace engine {

TextFieldOverlay& TextFieldOverlay::getInstance() {
    // Never deleted: fields may take themselves out at the very end.
    static auto* overlay = new TextFieldOverlay;
    return *overlay;
}

void TextFieldOverlay::attachTo(GLView& view) {
    _view = &view;
    view.setOverlay(this);
}

void TextFieldOverlay::detachFrom(GLView& view) {
    if (_view != &view) return;
    view.setOverlay(nullptr);
    _view = nullptr;
}

void TextFieldOverlay::remove(NativeTextField* field) {
    forget(field);
    std::erase(_fields, field);
}

void TextFieldOverlay::forget(const NativeTextField* field) {
    if (_focused == field) _focused = nullptr;
    if (_pressed == field) _pressed = nullptr;
}

void TextFieldOverlay::focus(NativeTextField* field, bool byReturn) {
    if (field == _focused) return;
    const RefPtr<NativeTextField> last = _focused;
    _focused = field;
    if (field) field->didBecomeFirstResponder();
    if (last) last->didEndEditing(byReturn);
}

NativeTextField* TextFieldOverlay::getFieldAt(Vec2 point) const {
    const auto at = std::find_if(_fields.rbegin(), _fields.rend(), [point](const NativeTextField* field) {
        return !field->isHidden() && field->getArea().containsPoint(point);
    });
    return at == _fields.rend() ? nullptr : *at;
}

bool TextFieldOverlay::onMouseButton(int button, bool pressed, Vec2 point) {
    if (!pressed) return std::exchange(_pressed, nullptr) != nullptr;
    _pressed = getFieldAt(point);
    focus(_pressed);
    if (_pressed && button == 0) _pressed->press(point);
    return _pressed != nullptr;
}

bool TextFieldOverlay::onMouseMove(Vec2 point) {
    if (_pressed) _pressed->drag(point);
    return _pressed != nullptr;
}

bool TextFieldOverlay::onMouseScroll(Vec2 offset, Vec2 point) {
    NativeTextField* field = getFieldAt(point);
    if (field) field->scroll(offset.y);
    return field != nullptr;
}

// The field stays while it works, even if its owner lets it go in between.

bool TextFieldOverlay::onKeyPressed(const Key& key) {
    const RefPtr<NativeTextField> field = _focused;
    return field && field->pressKey(key);
}

bool TextFieldOverlay::onCharacter(char32_t character) {
    const RefPtr<NativeTextField> field = _focused;
    if (!field) return false;
    char utf8[6];
    const int length = encodeUTF8(static_cast<int32_t>(character), utf8);
    field->type(std::string(utf8, length));
    return true;
}

namespace {

/// Sets GL up to put pixels on the window, and puts everything back at the end: the engine's mirror of the GL state
/// never hears of it.
class PixelDrawing {
public:
    PixelDrawing() {
        glPushAttrib(GL_ALL_ATTRIB_BITS);
        glPushClientAttrib(GL_CLIENT_PIXEL_STORE_BIT);
        glGetIntegerv(GL_CURRENT_PROGRAM, &_program);
        glGetIntegerv(GL_DRAW_FRAMEBUFFER_BINDING, &_frameBuffer);
        glGetIntegerv(GL_PIXEL_UNPACK_BUFFER_BINDING, &_unpackBuffer);
        glUseProgram(0);
        glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
        glBindBuffer(GL_PIXEL_UNPACK_BUFFER, 0);

        for (const GLenum test : {GL_DEPTH_TEST, GL_STENCIL_TEST, GL_SCISSOR_TEST, GL_ALPHA_TEST, GL_TEXTURE_2D}) {
            glDisable(test);
        }
        glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
        glEnable(GL_BLEND);
        glBlendEquation(GL_FUNC_ADD);
        glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
        glPixelStorei(GL_UNPACK_ALIGNMENT, 4);
        glPixelStorei(GL_UNPACK_ROW_LENGTH, 0);
        glPixelStorei(GL_UNPACK_SKIP_ROWS, 0);
        glPixelStorei(GL_UNPACK_SKIP_PIXELS, 0);
        // The first row is the highest.
        glPixelZoom(1, -1);
    }
    ~PixelDrawing() {
        glBindBuffer(GL_PIXEL_UNPACK_BUFFER, _unpackBuffer);
        glBindFramebuffer(GL_DRAW_FRAMEBUFFER, _frameBuffer);
        glUseProgram(_program);
        glPopClientAttrib();
        glPopAttrib();
    }

private:
    GLint _program = 0;
    GLint _frameBuffer = 0;
    GLint _unpackBuffer = 0;
};

}  // namespace

void TextFieldOverlay::draw() {
    const auto isShown = [](const NativeTextField* field) { return !field->isHidden(); };
    if (!_view || std::none_of(_fields.begin(), _fields.end(), isShown)) return;
    const PixelDrawing drawing;
    const float pixelsPerPoint = static_cast<float>(_view->getRetinaFactor()) * _view->getFrameZoomFactor();
    for (NativeTextField* field : _fields) {
        if (field->isHidden()) continue;
        const auto& picture = field->getPicture(pixelsPerPoint);
        const Vec2 top = Vec2(field->getFrame().getMinX(), field->getFrame().getMaxY()) * pixelsPerPoint;
        glWindowPos2i(static_cast<int>(std::lround(top.x)), static_cast<int>(std::lround(top.y)));
        glDrawPixels(picture.width, picture.height, GL_BGRA, GL_UNSIGNED_INT_8_8_8_8_REV, picture.pixels.data());
    }
}

}  // namespace engine
