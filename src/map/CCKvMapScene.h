#pragma once

#include "scene/Node.h"

namespace engine {

class CCKvMap;

/// Stands in the scripts' scene while a map is shown: holds the map, bears its name, and passes touches on to the
/// scripts' module "map".
class CCKvMapScene : public Node {
public:
    static CCKvMapScene* create();
    bool init() override;

    /// From the file of that name with ".map" behind it. `start` comes to the middle of the window.
    bool loadMap(const std::string& name, const Vec2& start);
    void setMap(CCKvMap* map);
    CCKvMap* getMap() const;

    bool onTouchBegan(Touch* touch, Event* event) override;
    void onTouchMoved(Touch* touch, Event* event) override;
    void onTouchEnded(Touch* touch, Event* event) override;
    void onTouchCancelled(Touch* touch, Event* event) override;

private:
    CCKvMapScene();
    ~CCKvMapScene() override;

    RefPtr<CCKvMap> _map;
};

}  // namespace engine
