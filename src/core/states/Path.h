#pragma once

#include <cstdint>
#include <limits>
#include <vector>

namespace Zelk {

// A way from vertex to vertex, walked with Current and Next. Empty if there is none.
template <class Vertex>
class Path {
public:
    Path() = default;
    // For each vertex what the whole way up to it costs.
    Path(std::vector<Vertex*> vertices, std::vector<int64_t> costs)
        : _vertices(std::move(vertices)), _costs(std::move(costs)) {}

    const std::vector<Vertex*>& Vertices() const { return _vertices; }
    int64_t TotalCost() const { return _costs.empty() ? 0 : _costs.back(); }
    int Count() const { return int(_vertices.size()) - 1; }  // steps

    bool Useful() const { return _current < _vertices.size(); }  // there is a current vertex
    Vertex* Current() const { return Useful() ? _vertices[_current] : nullptr; }
    // Of the step that led to the current one.
    int64_t CurrentCost() const {
        if (!Useful()) return std::numeric_limits<int32_t>::max();
        return _current == 0 ? 0 : _costs[_current] - _costs[_current - 1];
    }
    bool Next() {
        if (Useful()) _current++;
        return Useful();
    }
    void Break() { *this = {}; }

private:
    std::vector<Vertex*> _vertices;
    std::vector<int64_t> _costs;
    size_t _current = 0;
};

}  // namespace Zelk
