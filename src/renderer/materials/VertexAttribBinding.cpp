#include "renderer/materials/VertexAttribBinding.h"

#include <algorithm>
#include <map>

#include "base/Configuration.h"
#include "renderer/GLStateCache.h"
#include "renderer/buffers/MeshIndexData.h"
#include "renderer/gl.h"
#include "renderer/glCheck.h"
#include "renderer/programs/GLProgramState.h"

namespace engine {

using Key = std::pair<const MeshIndexData*, const GLProgramState*>;
static std::map<Key, VertexAttribBinding*> bindings;

VertexAttribBinding* VertexAttribBinding::create(MeshIndexData* mesh, GLProgramState* programState) {
    VertexAttribBinding*& binding = bindings[{mesh, programState}];
    const bool usable = binding && !binding->isPendingDelete() && binding->_program == programState->getGLProgram();
    if (!usable) {
        binding = new VertexAttribBinding(mesh, programState);
        binding->autorelease();
    }
    return binding;
}

VertexAttribBinding::VertexAttribBinding(MeshIndexData* mesh, GLProgramState* programState)
    : _mesh(mesh), _programState(programState), _program(programState->getGLProgram()) {
    const MeshVertexData& vertices = *mesh->getMeshVertexData();
    const int stride = vertices.getVertexBuffer()->getSizePerVertex();
    intptr_t offset = 0;
    for (const MeshVertexAttrib& attrib : vertices.getAttribs()) {
        if (const VertexAttrib* target = _program->getVertexAttrib(GLProgram::slotNames[attrib.usage])) {
            VertexAttribValue& value = _values.emplace_back(target);
            value.setPointer(attrib.size, attrib.type, false, stride, reinterpret_cast<const void*>(offset));
            _flags |= 1u << target->index;
        }
        offset += attrib.sizeBytes;
    }
    if (Configuration::getInstance()->supportsShareableVAO()) setupVertexArray();
    checkGLError();
}

VertexAttribBinding::~VertexAttribBinding() {
    const auto found = bindings.find({_mesh, _programState});
    if (found != bindings.end() && found->second == this) bindings.erase(found);
    if (_vertexArray) GLStateCache::deleteVAO(_vertexArray);
}

void VertexAttribBinding::setupVertexArray() {
    glGenVertexArrays(1, &_vertexArray);
    GLStateCache::bindVAO(_vertexArray);
    for (const VertexAttribValue& value : _values) glEnableVertexAttribArray(value.getVertexAttrib()->index);
    bindBuffers();
    unbind();
}

void VertexAttribBinding::bindBuffers() const {
    glBindBuffer(GL_ARRAY_BUFFER, _mesh->getMeshVertexData()->getVertexBuffer()->getVBO());
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, _mesh->getIndexBuffer()->getVBO());
    for (const VertexAttribValue& value : _values) value.apply();
}

void VertexAttribBinding::bind() const {
    if (_vertexArray) return GLStateCache::bindVAO(_vertexArray);
    GLStateCache::enableVertexAttribs(_flags);
    bindBuffers();
}

void VertexAttribBinding::unbind() const {
    GLStateCache::bindVAO(0);
    glBindBuffer(GL_ARRAY_BUFFER, 0);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, 0);
}

const VertexAttribValue* VertexAttribBinding::getVertexAttribValue(const std::string& name) const {
    const auto found = std::ranges::find_if(
        _values, [&](const VertexAttribValue& value) { return value.getVertexAttrib()->name == name; });
    return found == _values.end() ? nullptr : &*found;
}

}  // namespace engine
