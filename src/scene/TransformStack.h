#pragma once

#include <deque>
#include <vector>

#include "math/Mat4.h"

namespace engine {

/// Matrices one upon the other, never none. One that lives elsewhere is pushed without a copy.
class TransformStack {
public:
    TransformStack() { push(Mat4::IDENTITY); }

    const Mat4& top() const { return *_entries.back().matrix; }
    void push() { _entries.push_back({&_own.emplace_back(top()), true}); }
    /// It must stay until it is popped.
    void push(const Mat4& matrix) { _entries.push_back({&matrix, false}); }
    /// The last one stays.
    void pop() {
        if (_entries.size() == 1) return;
        if (_entries.back().isOwn) _own.pop_back();
        _entries.pop_back();
    }
    void load(const Mat4& matrix) { writableTop() = matrix; }
    void multiply(const Mat4& matrix) { writableTop().multiply(matrix); }

private:
    struct Entry {
        const Mat4* matrix;
        bool isOwn;
    };

    Mat4& writableTop() {
        if (!_entries.back().isOwn) _entries.back() = {&_own.emplace_back(top()), true};
        return _own.back();
    }

    std::vector<Entry> _entries;
    std::deque<Mat4> _own;  // They don't move when more come.
};

}  // namespace engine
