#pragma once

namespace engine {

class __Array;
class __String;

/// Walks through the older containers: each hands itself to the operation for its type.
class DataVisitor {
public:
    virtual ~DataVisitor() = default;
    virtual void visit(const __Array& array) = 0;
    virtual void visit(const __String& string) = 0;
};

}  // namespace engine
