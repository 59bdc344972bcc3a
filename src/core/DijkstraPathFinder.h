#pragma once

#include "core/Path.h"

#include <algorithm>
#include <functional>
#include <queue>
#include <unordered_map>

namespace Zelk {

// Finds the cheapest way through a graph whose vertices know their Neighbors(), a range of Vertex*.
template <class Vertex>
class DijkstraPathFinder {
public:
    using Cost = std::function<int64_t(const Vertex&, const Vertex&)>;  // of one step, 0 or more
    using Passable = std::function<bool(const Vertex&, const Vertex&)>;

    explicit DijkstraPathFinder(Cost cost) : _cost(std::move(cost)) {}

    // A destination right next to the origin is reached in one step, whatever a detour would cost.
    Path<Vertex> FindPathToDestination(Vertex* origin, Vertex* destination, const Passable& isPassable = {}) {
        auto canStep = [&](Vertex* from, Vertex* to) { return !isPassable || isPassable(*from, *to); };
        for (Vertex* neighbor : origin->Neighbors()) {
            if (neighbor == destination && canStep(origin, destination))
                return {{origin, destination}, _cost(*origin, *destination)};
        }
        Search(origin, destination, canStep);
        return Build(destination);
    }

private:
    struct Reached {
        int64_t cost;
        Vertex* from;
    };
    // Among equally cheap ones, the one that was reached first goes on.
    struct Waiting {
        int64_t cost;
        size_t order;
        Vertex* vertex;
        bool operator<(const Waiting& other) const {
            return cost != other.cost ? cost > other.cost : order > other.order;
        }
    };

    template <class CanStep>
    void Search(Vertex* origin, Vertex* destination, CanStep canStep) {
        _reached.clear();
        _reached[origin] = {0, nullptr};
        std::priority_queue<Waiting> waiting;
        size_t order = 0;
        waiting.push({0, order, origin});
        while (!waiting.empty()) {
            auto [cost, _, vertex] = waiting.top();
            waiting.pop();
            if (vertex == destination) return;
            if (cost > _reached[vertex].cost) continue;  // a cheaper way was found meanwhile
            for (Vertex* neighbor : vertex->Neighbors()) {
                if (!canStep(vertex, neighbor)) continue;
                int64_t sum = cost + _cost(*vertex, *neighbor);
                auto [known, isNew] = _reached.try_emplace(neighbor, Reached{sum, vertex});
                if (!isNew && known->second.cost <= sum) continue;
                known->second = {sum, vertex};
                waiting.push({sum, ++order, neighbor});
            }
        }
    }

    Path<Vertex> Build(Vertex* destination) const {
        auto end = _reached.find(destination);
        if (end == _reached.end()) return {};
        std::vector<Vertex*> vertices;
        for (Vertex* vertex = destination; vertex; vertex = _reached.at(vertex).from) vertices.push_back(vertex);
        std::reverse(vertices.begin(), vertices.end());
        return {std::move(vertices), end->second.cost};
    }

    Cost _cost;
    std::unordered_map<Vertex*, Reached> _reached;  // never walked
};

}  // namespace Zelk
