#include "text/StatisticsDisplay.h"

#include "platform/GLView.h"
#include "renderer/Renderer.h"
#include "renderer/image/Image.h"
#include "renderer/textures/Texture2D.h"
#include "scene/Director.h"
#include "text/LabelAtlas.h"
#include "text/digitPicture.h"

namespace engine {

// In pixels.
static constexpr float cellWidth = 12, cellHeight = 32, lineHeight = 22;

StatisticsDisplay::StatisticsDisplay() = default;
StatisticsDisplay::~StatisticsDisplay() = default;

void StatisticsDisplay::install() {
    // Never deleted: its labels would come too late when the process ends.
    static auto* display = new StatisticsDisplay;
    Director::drawStatistics = [](const FrameStatistics& statistics, Renderer& renderer) {
        display->draw(statistics, renderer);
    };
    Director::addResetStep(ResetStep::RESOURCES, [] { *display = {}; });
}

void StatisticsDisplay::makeLabels() {
    const auto image = RefPtr<Image>::adopt(new Image);
    const auto texture = RefPtr<Texture2D>::adopt(new Texture2D);
    if (!image->initWithImageData(digitPicture.data(), static_cast<int64_t>(digitPicture.size()))) return;
    if (!texture->initWithImage(image)) return;
    float y = 0;
    for (RefPtr<LabelAtlas>* label : {&_frame, &_drawCalls, &_vertices}) {
        *label = LabelAtlas::create("", texture, {cellWidth / _scale, cellHeight / _scale}, '.');
        if (!*label) return;  // Too small to be seen.
        (*label)->setScaleX(1 / _pointSize.x);
        (*label)->setScaleY(1 / _pointSize.y);
        (*label)->setPosition(Director::getInstance()->getVisibleOrigin() + Vec2(0, y / _pointSize.y));
        y += lineHeight / _scale;
    }
}

void StatisticsDisplay::draw(const FrameStatistics& statistics, Renderer& renderer) {
    const Director& director = *Director::getInstance();
    const float scale = director.getContentScaleFactor();
    const GLView* view = director.getOpenGLView();
    const Vec2 pointSize = view ? Vec2(view->getScaleX(), view->getScaleY()) : Vec2(1, 1);
    if (scale != _scale || pointSize != _pointSize) {
        _scale = scale;
        _pointSize = pointSize;
        makeLabels();
    }
    if (!_frame) return;
    const auto show = [&renderer](LabelAtlas& label, const std::string& text) {
        if (label.getString() != text) label.setString(text);
        label.visit(&renderer, Mat4::IDENTITY, 0);
    };
    show(*_vertices, statistics.getVerticesText());
    show(*_drawCalls, statistics.getDrawCallsText());
    show(*_frame, statistics.getFrameText());
}

}  // namespace engine
