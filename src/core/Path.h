#pragma once

#include <cstdint>
#include <vector>

namespace Zelk {

// A way from vertex to vertex, walked with Current and Next. Empty if there is none.
template <class Vertex>
class Path {
public:
    Path() = default;
    Path(std::vector<Vertex*> vertices, int64_t totalCost) : _vertices(std::move(vertices)), _totalCost(totalCost) {}

    const std::vector<Vertex*>& Vertices() const { return _vertices; }
    int64_t TotalCost() const { return _totalCost; }
    int Count() const { return int(_vertices.size()) - 1; }  // steps

    bool Useful() const { return _current < _vertices.size(); }  // there is a current vertex
    Vertex* Current() const { return Useful() ? _vertices[_current] : nullptr; }
    bool Next() {
        if (Useful()) _current++;
        return Useful();
    }

private:
    std::vector<Vertex*> _vertices;
    int64_t _totalCost = 0;
    size_t _current = 0;
};

}  // namespace Zelk
