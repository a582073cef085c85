#pragma once

#include <functional>
#include <string>

#include "base/Clonable.h"
#include "base/Vector.h"
#include "renderer/RenderState.h"
#include "renderer/materials/Technique.h"

namespace engine {

class GLProgramState;
class Properties;

/// How a mesh is drawn: one of several techniques. Its state block has a value for every GL state, for techniques and
/// passes that say nothing of it.
class Material : public RenderState, public Clonable {
public:
    /// One technique of one pass.
    static Material* createWithGLStateProgram(GLProgramState* programState);
    /// From a ".material" file; null when there is none.
    static Material* createWithFilename(const std::string& path);
    /// Without properties it is a placeholder: an empty technique, to carry a state block.
    static Material* createWithProperties(Properties* properties);
    ~Material() override;
    Material* clone() const override;

    void initWithGLProgramState(GLProgramState* programState);
    /// Takes a full path, and after "#" the block of the file that is meant.
    bool initWithFile(const std::string& path);
    void initWithProperties(Properties* properties);

    // --- Techniques. The current one may be null ---
    Technique* getTechnique() const { return _currentTechnique; }
    /// An unknown name changes nothing.
    void setTechnique(const std::string& name);
    Technique* getTechniqueByName(const std::string& name) const;
    const Vector<Technique*>& getTechniques() const { return _techniques; }
    ssize_t getTechniqueCount() const { return _techniques.size(); }
    Technique* getTechniqueByIndex(ssize_t index) const { return _techniques.at(index); }
    void addTechnique(Technique* technique);
    /// In place of the current one comes one without a name, if there is any.
    void removeTechnique(Technique* technique);

    /// Passes without a program state draw with that of this node, which isn't retained: whoever sets it takes it back,
    /// with a null one. A template, since this room knows no nodes.
    template <typename Node>
    void setTarget(const Node* node) {
        _targetProgramState = [node] { return node ? node->getGLProgramState() : nullptr; };
    }
    GLProgramState* getTargetProgramState() const { return _targetProgramState ? _targetProgramState() : nullptr; }

    /// Somebody chose this material for a mesh: the engine's own effects don't take its place.
    bool isCustom() const { return _custom; }
    void setCustom(bool custom) { _custom = custom; }
    bool isPlaceholder() const { return _placeholder; }
    void setPlaceholder(bool placeholder) { _placeholder = placeholder; }

protected:
    Material();
    void cloneInto(Material* target) const;

private:
    Vector<Technique*> _techniques;
    Technique* _currentTechnique = nullptr;  // one of them
    std::function<GLProgramState*()> _targetProgramState;
    bool _custom = false;
    bool _placeholder = false;
};

}  // namespace engine
