#pragma once

#include <deque>
#include <memory>
#include <string>
#include <vector>

#include "animation/PartDescription.h"
#include "animation/reading/SetHeader.h"
#include "scene/Node.h"

namespace engine::extension {

class COneAnim;

/// A character, monster or effect made of parts, which all play the state that a script names. Its script object hears
/// "KeyFrame" and "ActionEnd", and may do anything there, also load another file or drop the set.
class CAnimSet : public Node {
public:
    using Parts = std::vector<std::unique_ptr<COneAnim>>;

    static CAnimSet* create();
    /// With parts as the file sets them up, and playing nothing.
    CAnimSet* clone() const;

    // --- Loading. The flags are those of LoadFlag ---
    /// False, and no change, for the file and flags that it has already. Any other failure leaves it empty.
    bool initWithFile(const std::string& path, int flags);
    /// Adds a part for each block.
    void parseAnim(AnimText& text, int flags);
    /// The parts live on until the frame ends: one of their actions may be what has called the script.
    void clearAnims();

    const SetHeader& getHeader() const { return _header; }
    /// That of the file. The node has a name of its own.
    const std::string& getName() const { return _header.name; }
    const std::string& getPath() const { return _path; }
    const Parts& getParts() const { return _parts; }
    /// Among the outermost parts; null when there is none.
    COneAnim* getAnimByName(const std::string& name) const;

    // --- States. Each that is queued begins when the one before it ends; one that loops stays ---
    void setAnim(const std::string& state, bool loop);
    void addAnim(const std::string& state, bool loop);
    void setAnimByIndex(int index, bool loop);
    void addAnimByIndex(int index, bool loop);
    /// Past the queue.
    void playAnimByState(const std::string& state, bool loop);
    /// The first state; without states the parts' default actions.
    void playAnim(bool restart, bool loop);
    const std::vector<std::string>& getAllStates() const { return _header.stateNames; }
    const std::string& getStateName() const { return _current.state; }

    // --- Time ---
    /// The queue goes too.
    void stopAnim();
    void pauseAnim();
    void resumeAnim();
    void stepAnim(float dt);
    void updateAnim(float progress);
    float getAnimDuration() const;
    /// From the next state on.
    void setAnimSpeed(float speed) { _speed = speed; }
    float getAnimSpeed() const { return _speed; }
    void setSpineMix(const std::string& from, const std::string& to, float duration);
    /// While on, states reach only the skeletons, and those stand in their first frame.
    void enableSetupToFirstFramePos(bool enable);

    // --- Looks ---
    void setGrey(bool grey);
    bool isGrey() const { return _grey; }
    void setLight(float level);
    void setSpritesGlobalZ(float z) { setGlobalZOfParts(isPlainSprite, z); }
    void setParticlesGlobalZ(float z) { setGlobalZOfParts(isParticles, z); }

    // --- From the parts ---
    void onKeyFrame(const std::string& name);
    void onPartEnded();
    void onAnimEnd();

protected:
    CAnimSet();
    ~CAnimSet() override;

    /// Takes over what a clone of any kind of set gets.
    void copyFrom(const CAnimSet& source, SetHeader header);
    /// Puts the node of a new part into the scene.
    virtual void placePart(COneAnim& part);
    virtual void collectStateNames(const COneAnim& part);

private:
    struct QueuedState {
        std::string state;
        bool loop = false;
    };

    void addPart(std::unique_ptr<COneAnim> part);
    Parts takePartsAway();
    /// Where the nodes of the parts go: into a clip when the header asks for one.
    Node& partsParent(bool byStencil);
    /// For what may reach scripts, which may change the parts.
    std::vector<COneAnim*> presentParts() const;
    /// Null, with a log line, outside the list.
    const std::string* stateAt(int index) const;
    void setGlobalZOfParts(bool (*isChosen)(PartKind), float z);
    void tellScript(const char* method, const char* argument = nullptr);

    Parts _parts;
    SetHeader _header;
    std::string _path;
    int _loadFlags = 0;
    RefPtr<Node> _clipNode;
    RefPtr<Node> _clipContent;

    std::deque<QueuedState> _queue;  // The first one plays.
    unsigned _queueBeginnings = 0;   // Tells whether a script has begun the queue anew.
    QueuedState _current;
    unsigned _plays = 0;
    float _speed = 1;
    bool _grey = false;
    bool _holdsFirstFrame = false;
};

}  // namespace engine::extension
