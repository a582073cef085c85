#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "base/Ref.h"
#include "base/RefPtr.h"
#include "base/Vector.h"
#include "math/Color.h"
#include "math/Mat4.h"
#include "math/Quaternion.h"
#include "math/Rect.h"
#include "math/Size.h"
#include "math/Vec2.h"
#include "math/Vec3.h"

namespace engine {

class Action;
class ActionManager;
class Component;
class ComponentContainer;
class Director;
class Event;
class EventDispatcher;
class EventListener;
class GLProgram;
class GLProgramState;
class Ray;
class Renderer;
class Scene;
class ScriptCallback;
class Scheduler;
class TimerScriptHandler;
class Touch;
struct AffineTransform;
struct ScriptEvent;

/// The element of the scene graph: a transform, an order among its siblings, and children that follow it.
/// Angles are degrees, lengths points. Setters that change nothing return at once.
class Node : public Ref {
public:
    /// What a visit hands from parent to child.
    enum Flags : uint32_t {
        FLAGS_TRANSFORM_DIRTY = 1,
        FLAGS_CONTENT_SIZE_DIRTY = 2,
        FLAGS_DIRTY_MASK = 3,
        FLAGS_CAMERA_CHANGED = 4,
        FLAGS_DEPTH_KEY_OWN = 0x10,
        FLAGS_DEPTH_KEY_TO_CHILDREN = 0x20,
        FLAGS_INSIDE_VIEW = 0x40,
        FLAGS_OUTSIDE_VIEW = 0x80,
    };

    static Node* create();
    virtual bool init() { return true; }
    virtual std::string getDescription() const;
    bool isDestroyed() const override { return _destroyed; }

    // --- Order ---
    virtual void setLocalZOrder(int z);
    virtual void _setLocalZOrder(int z) { _localZOrder = z; }
    int getLocalZOrder() const { return _localZOrder; }
    virtual void setGlobalZOrder(float z);
    float getGlobalZOrder() const { return _globalZOrder; }
    void setGlobalZOrderRecursive(float z);
    void updateOrderOfArrival();

    // --- Position, rotation, scale ---
    virtual void setPosition(float x, float y);
    void setPosition(const Vec2& position) { setPosition(position.x, position.y); }
    void setPositionX(float x) { setPosition(x, _position.y); }
    void setPositionY(float y) { setPosition(_position.x, y); }
    virtual const Vec2& getPosition() const { return _position; }
    float getPositionX() const { return getPosition().x; }
    float getPositionY() const { return getPosition().y; }
    virtual void setPosition3D(const Vec3& position);
    Vec3 getPosition3D() const { return {_position.x, _position.y, _positionZ}; }
    virtual void setPositionZ(float z);
    float getPositionZ() const { return _positionZ; }
    /// Fractions of the parent's content size; holds until the next setPosition.
    virtual void setNormalizedPosition(const Vec2& position);
    const Vec2& getNormalizedPosition() const { return _normalizedPosition; }

    virtual void setScaleX(float scale);
    virtual void setScaleY(float scale);
    virtual void setScaleZ(float scale);
    virtual void setScale(float scale);
    virtual void setScale(float x, float y);
    float getScale() const { return getScaleX(); }
    virtual float getScaleX() const { return _scaleX; }
    virtual float getScaleY() const { return _scaleY; }
    float getScaleZ() const { return _scaleZ; }

    virtual void setSkewX(float angle);
    virtual void setSkewY(float angle);
    float getSkewX() const { return _skewX; }
    float getSkewY() const { return _skewY; }

    virtual void setRotation(float angle);
    virtual float getRotation() const { return _rotationZ_X; }
    virtual void setRotationSkewX(float angle);
    virtual void setRotationSkewY(float angle);
    float getRotationSkewX() const { return _rotationZ_X; }
    float getRotationSkewY() const { return _rotationZ_Y; }
    virtual void setRotation3D(const Vec3& angles);
    void setRotation3DOld(const Vec3& angles);
    Vec3 getRotation3D() const { return {_rotationX, _rotationY, -_rotationZ_X}; }
    virtual void setRotationQuat(const Quaternion& rotation);
    const Quaternion& getRotationQuat() const { return _rotationQuat; }

    virtual void setAnchorPoint(const Vec2& point);
    const Vec2& getAnchorPoint() const { return _anchorPoint; }
    const Vec2& getAnchorPointInPoints() const { return _anchorPointInPoints; }
    virtual void setContentSize(const Size& size);
    virtual const Size& getContentSize() const { return _contentSize; }
    /// When ignored, the position places the lower left corner.
    virtual void ignoreAnchorPointForPosition(bool ignore);
    bool isIgnoreAnchorPointForPosition() const { return _ignoreAnchorPointForPosition; }

    virtual void setVisible(bool visible);
    virtual bool isVisible() const { return _visible; }
    bool isVisibleInHierarchy() const;

    // --- Transforms and coordinates ---
    virtual const Mat4& getNodeToParentTransform() const;
    AffineTransform getNodeToParentAffineTransform() const;
    /// Up to, not including, the ancestor; up to the root for null.
    Mat4 getNodeToParentTransform(const Node* ancestor) const;
    AffineTransform getNodeToParentAffineTransform(const Node* ancestor) const;
    virtual void setNodeToParentTransform(const Mat4& transform);
    void setNodeToParentTransformByDecompose(const Mat4& transform);
    /// Multiplied after the local transform; null takes it away.
    void setAdditionalTransform(const Mat4* transform);
    void setAdditionalTransform(const AffineTransform* transform);
    virtual const Mat4& getParentToNodeTransform() const;
    AffineTransform getParentToNodeAffineTransform() const;
    virtual Mat4 getNodeToWorldTransform() const;
    AffineTransform getNodeToWorldAffineTransform() const;
    Mat4 getWorldToNodeTransform() const;
    AffineTransform getWorldToNodeAffineTransform() const;
    /// Parent transform times local transform, as the last visit left it.
    const Mat4& getModelViewTransform() const { return _modelViewTransform; }

    Vec2 convertToNodeSpace(const Vec2& world) const;
    Vec2 convertToWorldSpace(const Vec2& local) const;
    Vec2 convertToNodeSpaceAR(const Vec2& world) const;
    Vec2 convertToWorldSpaceAR(const Vec2& local) const;
    Vec2 convertToWindowSpace(const Vec2& local) const;
    Vec2 convertTouchToNodeSpace(const Touch* touch) const;
    Vec2 convertTouchToNodeSpaceAR(const Touch* touch) const;
    Vec3 convertToNodeSpace3D(const Vec3& world) const;
    Vec3 convertToWorldSpace3D(const Vec3& local) const;

    /// In the parent's space.
    virtual Rect getBoundingBox() const;
    /// In model-view space, as of the last visit.
    virtual Rect getViewBoundingBox() const;

    // --- Children ---
    // All forms end in addChildHelper; a child that has a parent, or holds this node, is refused.
    void addChild(Node* child);
    void addChild(Node* child, int localZOrder);
    virtual void addChild(Node* child, int localZOrder, int tag);
    virtual void addChild(Node* child, int localZOrder, const std::string& name);
    Node* getChildByTag(int tag) const;
    Node* getChildByName(const std::string& name) const;
    Node* getChildByNameRecursive(const std::string& name) const;
    /// Calls back for each child that matches the pattern until the callback answers true.
    void enumerateChildren(const std::string& pattern, const std::function<bool(Node*)>& callback) const;
    virtual Vector<Node*>& getChildren() { return _children; }
    const Vector<Node*>& getChildren() const { return _children; }
    ssize_t getChildrenCount() const { return _children.size(); }
    virtual void setParent(Node* parent);
    Node* getParent() const { return _parent; }

    void removeFromParent() { removeFromParentAndCleanup(true); }
    virtual void removeFromParentAndCleanup(bool cleanup);
    /// With cleanup the child's actions and timers end for good.
    virtual void removeChild(Node* child, bool cleanup = true);
    void removeChildByTag(int tag, bool cleanup = true);
    void removeChildByName(const std::string& name, bool cleanup = true);
    virtual void removeAllChildren() { removeAllChildrenWithCleanup(true); }
    virtual void removeAllChildrenWithCleanup(bool cleanup);
    virtual void destroyChild(Node* child);
    virtual void reorderChild(Node* child, int localZOrder);
    virtual void sortAllChildren();

    // --- Names and user data ---
    virtual void setTag(int tag) { _tag = tag; }
    int getTag() const { return _tag; }
    virtual void setName(const std::string& name);
    const std::string& getName() const { return _name; }
    void setUserData(void* data) { _userData = data; }
    void* getUserData() const { return _userData; }
    virtual void setUserObject(Ref* object) { _userObject = object; }
    Ref* getUserObject() const { return _userObject; }

    // --- Shader ---
    virtual void setGLProgram(GLProgram* program);
    GLProgram* getGLProgram() const;
    virtual void setGLProgramState(GLProgramState* state);
    GLProgramState* getGLProgramState() const { return _glProgramState; }

    // --- Life in a scene ---
    bool isRunning() const { return _running; }
    virtual void onEnter();
    virtual void onEnterTransitionDidFinish();
    virtual void onExit();
    virtual void onExitTransitionDidStart();
    virtual void cleanup();
    /// Leaves a running parent for good: nothing of the subtree runs any more, not even later in this frame.
    virtual void onExitAndCleanup();
    virtual void destroy();
    Scene* getScene() const;

    // --- Drawing ---
    /// Queues the node's own render commands.
    virtual void draw(Renderer* renderer, const Mat4& transform, uint32_t flags);
    void draw();
    virtual void visit(Renderer* renderer, const Mat4& parentTransform, uint32_t parentFlags);
    void visit();
    virtual void updateTransform();
    virtual void updateBillboards();
    /// Which changes wait for the next visit; forgets them.
    uint32_t takeDirtyFlags();
    bool isVisitableByVisitingCamera() const;
    /// Brings the model-view transform up to date and returns the flags for the children.
    uint32_t processParentFlags(const Mat4& parentTransform, uint32_t parentFlags);

    // --- Cameras ---
    /// A bit a camera: those that share one draw the node.
    virtual void setCameraMask(unsigned short mask, bool applyChildren = true);
    unsigned short getCameraMask() const { return _cameraMask; }
    void setAutoChildCameraMask(bool automatic);
    virtual void setCameraDepthKey(uint32_t key, bool recursive);
    uint32_t getCameraDepthKey() const { return _cameraDepthKey; }
    void setStopVisitTreeOnDifferentCamera(bool stop) { _stopVisitTreeOnDifferentCamera = stop; }
    virtual void setIsNoDepthTest(bool noDepthTest, bool recursive);
    bool isNoDepthTest() const { return _noDepthTest; }
    void setIsModelNode(bool isModelNode) { _isModelNode = isModelNode; }
    bool isModelNode() const { return _isModelNode; }

    // --- Clip rectangle, inherited from a clipping ancestor ---
    virtual Rect getVisibleRect();
    virtual Rect getClipRect() const { return _clipRect; }
    virtual void setClipRect(const Rect& rect);
    virtual void resetClipRect();
    bool hasClipRect() const { return _hasClipRect; }

    // --- Colour and opacity ---
    virtual uint8_t getOpacity() const { return _realOpacity; }
    virtual uint8_t getDisplayedOpacity() const { return _displayedOpacity; }
    virtual void setOpacity(uint8_t opacity);
    virtual void updateDisplayedOpacity(uint8_t parentOpacity);
    virtual bool isCascadeOpacityEnabled() const { return _cascadeOpacityEnabled; }
    virtual void setCascadeOpacityEnabled(bool enabled);
    virtual const Color3B& getColor() const { return _realColor; }
    virtual const Color3B& getDisplayedColor() const { return _displayedColor; }
    virtual void setColor(const Color3B& color);
    virtual void updateDisplayedColor(const Color3B& parentColor);
    virtual bool isCascadeColorEnabled() const { return _cascadeColorEnabled; }
    virtual void setCascadeColorEnabled(bool enabled);
    virtual void setOpacityModifyRGB(bool) {}
    virtual bool isOpacityModifyRGB() const { return false; }

    // --- Actions ---
    virtual Action* runAction(Action* action);
    void stopAllActions();
    void stopAction(Action* action);
    void stopActionByTag(int tag);
    void stopAllActionsByTag(int tag);
    void stopActionsByFlags(unsigned flags);
    Action* getActionByTag(int tag) const;
    ssize_t getNumberOfRunningActions() const;
    virtual void setActionManager(ActionManager* manager);
    ActionManager* getActionManager() const { return _actionManager; }

    // --- Timers. They run while the node is in a running scene ---
    virtual void update(float dt);
    void scheduleUpdate() { scheduleUpdateWithPriority(0); }
    void scheduleUpdateWithPriority(int priority);
    void unscheduleUpdate();
    using SelectorFloat = void (Ref::*)(float);
    void schedule(SelectorFloat selector, float interval = 0);
    void schedule(SelectorFloat selector, float interval, unsigned repeat, float delay);
    void scheduleOnce(SelectorFloat selector, float delay);
    void schedule(const std::function<void(float)>& callback, const std::string& key);
    void schedule(const std::function<void(float)>& callback, float interval, const std::string& key);
    void schedule(const std::function<void(float)>& callback, float interval, unsigned repeat, float delay,
                  const std::string& key);
    void scheduleOnce(const std::function<void(float)>& callback, float delay, const std::string& key);
    void unschedule(SelectorFloat selector);
    void unschedule(const std::string& key);
    void unscheduleAllCallbacks();
    bool isScheduled(SelectorFloat selector) const;
    bool isScheduled(const std::string& key) const;
    /// A script's timer, which gets the node's wrapper and the time. The seconds of one that is there already change.
    TimerScriptHandler* createPyCommand(const ScriptCallback& callback, float interval);
    void unschedulePyCommand(const ScriptCallback& callback);
    virtual void resume();
    virtual void pause();
    virtual void setScheduler(Scheduler* scheduler);
    Scheduler* getScheduler() const { return _scheduler; }

    // --- Touches ---
    virtual void setTouchEnabled(bool enabled);
    bool isTouchEnabled() const { return _touchEnabled; }
    enum TouchMode { TOUCHES_ALL_AT_ONCE = 0, TOUCHES_ONE_BY_ONE = 1 };
    void setTouchMode(int mode);
    int getTouchMode() const { return _touchMode; }
    void setSwallowsTouches(bool swallows);
    bool isSwallowsTouches() const { return _swallowsTouches; }
    virtual bool onTouchBegan(Touch* touch, Event* event);
    virtual void onTouchMoved(Touch* touch, Event* event);
    virtual void onTouchEnded(Touch* touch, Event* event);
    virtual void onTouchCancelled(Touch* touch, Event* event);
    virtual void onTouchesBegan(const std::vector<Touch*>& touches, Event* event);
    virtual void onTouchesMoved(const std::vector<Touch*>& touches, Event* event);
    virtual void onTouchesEnded(const std::vector<Touch*>& touches, Event* event);
    virtual void onTouchesCancelled(const std::vector<Touch*>& touches, Event* event);
    virtual void setEventDispatcher(EventDispatcher* dispatcher);
    EventDispatcher* getEventDispatcher() const { return _eventDispatcher; }

    // --- Components ---
    bool addComponent(Component* component);
    bool removeComponent(const std::string& name);
    bool removeComponent(Component* component);
    void removeAllComponents();
    Component* getComponent(const std::string& name) const;

    // --- Picking ---
    /// Does the segment meet the node's rectangle (or one of the subtree's)? `type` 1 tests the diamond inside it.
    bool checkIntersectWithRay(const Vec3& start, const Vec3& end, Vec3& hit, bool recursive, bool returnIfFound,
                               int type = 0, const Rect& localRect = {});
    /// The distance along the ray, 1e30 when missed.
    virtual float checkIntersectWithRayRecursive(const Ray& ray, const Mat4& parentWorld, Vec3& hit, bool recursive,
                                                 bool returnIfFound, float best, const Vec3& c0, const Vec3& c1,
                                                 const Vec3& c2, const Vec3& c3);

protected:
    Node();
    ~Node() override;

    virtual void addChildHelper(Node* child, int localZOrder, int tag, const std::string& name, bool setTag);
    virtual void detachChild(Node* child, ssize_t index, bool cleanup);
    /// Cuts a child off that has left the scene already.
    void letGo(Node* child, ssize_t index);
    /// False, with a log line, for a child that has a parent, is this node, or holds it.
    bool canAddChild(const Node* child) const;

    /// The node stops running, whichever way it goes.
    virtual void onLeave() {}

    virtual void updateCascadeOpacity();
    virtual void disableCascadeOpacity();
    virtual void updateCascadeColor();
    virtual void disableCascadeColor();
    /// The displayed colour or opacity changed: drawing kinds push it into their vertices.
    virtual void updateColor() {}

    // The steps of a visit, for kinds that have a visit of their own. Around visitChildren they push the model-view
    // transform on the Director's stack.
    void updateClipRectVisibility();
    /// Decides whether the visiting camera sees the node; false ends the visit of the subtree.
    bool visitCameraStep(uint32_t& flags, bool& onCamera);
    /// Children below zero, the node itself, the other children.
    void visitChildren(Renderer* renderer, uint32_t flags, bool drawSelf);
    void resolveNormalizedPosition(uint32_t parentFlags);
    void updateCameraDepthKey(uint32_t flags);

    /// Calls the node's script object; false when there is none, or when it says so.
    bool sendToScripts(const ScriptEvent& event) const;
    bool executeScriptTouchHandler(int code, Touch* touch, Event* event);
    bool executeScriptTouchesHandler(int code, const std::vector<Touch*>& touches, Event* event);

    // How the local transform is made. The origin is where the anchor point goes.
    void composeFlat(const Vec2& origin) const;
    void composeTurned(const Vec2& origin) const;
    void composeSkewed(const Vec2& origin) const;
    void markTransformDirty() { _transformDirty = _inverseDirty = _transformUpdated = true; }
    void stopEverything();
    void renewTouchListener();
    bool storeRotation3D(const Vec3& angles);
    /// From the angles. -1 turns about the axes in the opposite order.
    void updateRotationQuat(float order = 1);
    void updateRotation3D();

    // What every visit reads comes first, so that it lies in as few cache lines as can be.
    bool _visible = true;
    bool _transformUpdated = true;
    bool _contentSizeDirty = true;
    bool _usingNormalizedPosition = false;
    bool _missedTransformUpdate = false;
    bool _insideClipRect = true;
    bool _reorderChildDirty = false;
    bool _stopVisitTreeOnDifferentCamera = false;
    uint16_t _cameraMask = 1;
    // Order among siblings: local Z first, then arrival.
    int32_t _localZOrder = 0;
    Vector<Node*> _children;
    Director* _director;
    Mat4 _modelViewTransform;

    Node* _parent = nullptr;  // The parent clears it when it lets go.
    uint32_t _orderOfArrival = 0;
    float _globalZOrder = 0;
    uint32_t _cameraDepthKey = 0;
    bool _running = false;
    mutable bool _transformDirty = true;
    mutable bool _inverseDirty = true;
    bool _normalizedPositionDirty = false;
    bool _ignoreAnchorPointForPosition = false;
    bool _isTransitionFinished = false;
    bool _destroyed = false;
    bool _hasClipRect = false;
    bool _multiCameraMask = false;
    bool _autoChildCameraMask = false;
    bool _noDepthTest = false;
    bool _isModelNode = false;
    bool _useAdditionalTransform = false;
    bool _cascadeColorEnabled = false;
    bool _cascadeOpacityEnabled = false;
    uint8_t _displayedOpacity = 255;
    uint8_t _realOpacity = 255;
    Color3B _displayedColor{255, 255, 255};
    Color3B _realColor{255, 255, 255};
    Rect _clipRect;

    Vec2 _position;
    float _positionZ = 0;
    float _scaleX = 1, _scaleY = 1, _scaleZ = 1;
    float _rotationX = 0, _rotationY = 0;
    // Differ only while a rotation skew is set.
    float _rotationZ_X = 0, _rotationZ_Y = 0;
    float _skewX = 0, _skewY = 0;
    Quaternion _rotationQuat;
    Vec2 _anchorPoint;
    Vec2 _anchorPointInPoints;
    Size _contentSize;
    Vec2 _normalizedPosition;
    mutable Mat4 _transform;
    // Most nodes never need these two: made on first use.
    mutable std::unique_ptr<Mat4> _inverse;
    std::unique_ptr<Mat4> _additionalTransform;

    RefPtr<Scheduler> _scheduler;
    RefPtr<ActionManager> _actionManager;
    RefPtr<EventDispatcher> _eventDispatcher;
    RefPtr<GLProgramState> _glProgramState;

    int _tag = -1;
    std::string _name;
    size_t _hashOfName;
    void* _userData = nullptr;
    RefPtr<Ref> _userObject;
    std::unique_ptr<ComponentContainer> _componentContainer;

    friend class EventDispatcher;
    /// Where the node's listeners stand among all: higher is nearer to the front, 0 outside the scene.
    int32_t _listenerOrder = 0;
    bool _hasListeners = false;

    RefPtr<EventListener> _touchListener;
    int _touchMode = TOUCHES_ONE_BY_ONE;
    bool _swallowsTouches = true;
    bool _touchEnabled = false;
    bool _scripted = false;  // A script engine ran when the node was made.
};

}  // namespace engine
