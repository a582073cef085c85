#include <algorithm>
#include <utility>

#include "base/Scheduler.h"
#include "model/Sprite3D.h"

// How a model moves: its skeleton, what it plays, and the nodes that follow its bones.

namespace engine {

// --- Skeleton and attach nodes ---

void Sprite3D::setSkeleton(Sprite3DData& data) {
    const Skeleton3D former = std::exchange(_skeleton, Skeleton3D(&data));
    // What hangs on a bone stays where the new skeleton has a bone of that name.
    std::vector<Attachment> attachments = std::exchange(_attachments, {});
    for (Attachment& attachment : attachments) {
        attachment.bone = _skeleton.findBone(former.getNodeDatas().nodes[attachment.bone].id);
        if (attachment.bone >= 0) _attachments.push_back(attachment);
    }
    _animator.findNodesAnew();
    updateAttachments();
    for (const Attachment& attachment : attachments) {
        if (attachment.bone < 0) attachment.node->removeFromParent();
    }
}

void Sprite3D::borrowSkeleton(Sprite3DData& data) {
    if (_meshes.empty() && getData() != &data) setSkeleton(data);
}

const Skeleton3D& Sprite3D::getPose() {
    _animator.updatePose();
    return _skeleton;
}

void Sprite3D::copyPose(Sprite3D& source) {
    _animator.updatePose();  // Or a pose that is due would take the copy's place.
    _skeleton.copyPose(source.getPose());
    updateAttachments();
}

Node* Sprite3D::getAttachNode(const std::string& boneName) {
    const int bone = _skeleton.findBone(boneName);
    if (bone < 0) return nullptr;
    // A script may have taken one away.
    std::erase_if(_attachments, [this](const Attachment& attachment) { return attachment.node->getParent() != this; });
    const auto known = std::ranges::find(_attachments, bone, &Attachment::bone);
    if (known != _attachments.end()) return known->node;

    Node* node = Node::create();
    node->setCameraMask(_cameraMask);
    node->setCascadeColorEnabled(true);
    node->setCascadeOpacityEnabled(true);
    addChild(node);
    _attachments.push_back({bone, node});
    updateAttachments();
    return node;
}

void Sprite3D::updateAttachments() {
    for (const Attachment& attachment : _attachments) {
        if (attachment.node->getParent() != this) continue;
        const Mat4& place = getPose().getWorldMatrices()[attachment.bone];
        // The parts are for those who ask; only the matrix holds a shear too.
        attachment.node->setNodeToParentTransformByDecompose(place);
        attachment.node->setNodeToParentTransform(place);
    }
}

// --- Playing ---

void Sprite3D::playAnim(Animation3D* animation, bool loop, float transTime) {
    playAnimRange(animation, loop, 0, -1, transTime, 0);
}

void Sprite3D::playAnimRange(Animation3D* animation, bool loop, float startTime, float duration, float transTime,
                             float firstStartTime) {
    if (!animation) return;
    _animator.play(animation, animation->getRange(startTime, duration), loop, firstStartTime, transTime);
    onPoseChanged();
}

void Sprite3D::playAnimWithFrames(Animation3D* animation, int startFrame, int endFrame, bool loop, int firstStartFrame,
                                  float frameRate, float transTime) {
    if (!animation) return;
    const float firstTime = frameRate > 0 ? static_cast<float>(firstStartFrame) / frameRate : 0;
    _animator.play(animation, animation->getFrameRange(startFrame, endFrame, frameRate), loop, firstTime, transTime);
    onPoseChanged();
}

void Sprite3D::playSubAnim(Animation3D* animation, const std::string& subBoneRoot, float weight) {
    if (animation) showLayer({.animation = animation, .root = subBoneRoot, .weight = weight});
}

void Sprite3D::showLayer(const Animator::Layer& layer) {
    _animator.showLayer(layer);
    onPoseChanged();
}

void Sprite3D::endLayer(int owner) {
    _animator.endLayer(owner);
    onPoseChanged();
}

void Sprite3D::setAnimSpeed(float speed) {
    _animator.setSpeed(speed);
    onPoseChanged();
}

void Sprite3D::syncAnimation(const Sprite3D& source, bool force, float startTime, float speed) {
    if (startTime < 0 && speed <= 0) return stopAnim();
    const Animator& leader = source._animator;
    if (!leader.getAnimation()) return;
    if (startTime < 0 && !force && _animator.getAnimation() == leader.getAnimation()) return;
    const float time = startTime < 0 ? leader.getTime() : leader.getRange().start + startTime;
    _animator.play(leader.getAnimation(), leader.getRange(), leader.isLooping(), time, 0);
    setAnimSpeed(speed);
}

// --- Time ---

void Sprite3D::onPoseChanged() {
    updateAttachments();
    updateTicking();
}

/// The animator is a target of its own in the scheduler, so that the node's own update stays the scripts'.
void Sprite3D::updateTicking() {
    const bool wanted = _mayTick && _animator.isActive();
    if (wanted == _ticking) return;
    _ticking = wanted;
    if (wanted) {
        _scheduler->schedulePerFrame([this](float dt) { tick(dt); }, &_animator, 0, false);
    } else {
        _scheduler->unscheduleUpdate(&_animator, true);
    }
}

void Sprite3D::tick(float dt) {
    if (isPendingDelete()) return;
    const Animator::Event event = _animator.advance(dt);
    onPoseChanged();
    if (event == Animator::Event::NONE || !_animCallback) return;
    // The callback may replace itself, or drop the model.
    const RefPtr<Sprite3D> kept = this;
    const std::function<void(bool)> callback = _animCallback;
    callback(event == Animator::Event::WRAPPED);
}

void Sprite3D::resume() {
    Node::resume();
    _mayTick = true;
    updateTicking();
}

void Sprite3D::pause() {
    Node::pause();
    onLeave();
}

void Sprite3D::onLeave() {
    _mayTick = false;
    updateTicking();
}

}  // namespace engine
