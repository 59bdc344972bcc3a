#pragma once

#include "base/Random.h"
#include "core/states/Path.h"

#include <algorithm>
#include <functional>
#include <queue>
#include <unordered_map>

namespace Zelk {

// Finds the cheapest way through a graph whose vertices know their Neighbors(), a range of Vertex*. Where they have a
// Priority(), that is their height, of which a step may climb or fall only so much.
template <class Vertex>
class DijkstraPathFinder {
public:
    using Cost = std::function<int64_t(const Vertex&, const Vertex&)>;  // of one step, 0 or more
    using Passable = std::function<bool(const Vertex&, const Vertex&)>;
    using Target = std::function<bool(const Vertex&)>;

    explicit DijkstraPathFinder(Cost cost, int maxRise = 0, int maxFall = 0)
        : _cost(std::move(cost)), _maxRise(maxRise), _maxFall(maxFall) {}

    // A destination right next to the origin is reached in one step, whatever a detour would cost. A forced step may
    // fall as far as it likes.
    Path<Vertex> FindPathToDestination(Vertex* origin, Vertex* destination, bool forced = false,
                                       const Passable& isPassable = {}) {
        for (Vertex* neighbor : origin->Neighbors()) {
            if (neighbor == destination && CanStep(*origin, *destination, forced, isPassable))
                return {{origin, destination}, {0, _cost(*origin, *destination)}};
        }
        auto isDestination = [&](const Vertex& vertex) { return &vertex == destination; };
        return FindPathWithCondition(origin, isDestination, forced, isPassable);
    }

    // To the nearest target; to any of them where several are as near.
    Path<Vertex> FindPathWithCondition(Vertex* origin, const Target& isTarget, bool forced = false,
                                       const Passable& isPassable = {}) {
        const auto nearest = Search(origin, isTarget, forced, isPassable);
        if (nearest.empty()) return {};
        return Build(nearest[size_t(base::Random::Shared().Range(0, int(nearest.size())))]);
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

    bool CanStep(const Vertex& from, const Vertex& to, bool forced, const Passable& isPassable) const {
        if constexpr (requires { from.Priority(); }) {
            const int rise = to.Priority() - from.Priority();
            if (rise > _maxRise || (!forced && -rise > _maxFall)) return false;
        }
        return !isPassable || isPassable(from, to);
    }

    std::vector<Vertex*> Search(Vertex* origin, const Target& isTarget, bool forced, const Passable& isPassable) {
        _reached.clear();
        _reached[origin] = {0, nullptr};
        std::vector<Vertex*> nearest;
        std::priority_queue<Waiting> waiting;
        size_t order = 0;
        waiting.push({0, order, origin});
        while (!waiting.empty()) {
            auto [cost, _, vertex] = waiting.top();
            waiting.pop();
            if (!nearest.empty() && cost > _reached[nearest.front()].cost) break;
            if (cost > _reached[vertex].cost) continue;  // a cheaper way was found meanwhile
            if (isTarget(*vertex)) nearest.push_back(vertex);
            for (Vertex* neighbor : vertex->Neighbors()) {
                if (!CanStep(*vertex, *neighbor, forced, isPassable)) continue;
                int64_t sum = cost + _cost(*vertex, *neighbor);
                auto [known, isNew] = _reached.try_emplace(neighbor, Reached{sum, vertex});
                if (!isNew && known->second.cost <= sum) continue;
                known->second = {sum, vertex};
                waiting.push({sum, ++order, neighbor});
            }
        }
        return nearest;
    }

    Path<Vertex> Build(Vertex* destination) const {
        std::vector<Vertex*> vertices;
        for (Vertex* vertex = destination; vertex; vertex = _reached.at(vertex).from) vertices.push_back(vertex);
        std::reverse(vertices.begin(), vertices.end());
        std::vector<int64_t> costs;
        for (Vertex* vertex : vertices) costs.push_back(_reached.at(vertex).cost);
        return {std::move(vertices), std::move(costs)};
    }

    Cost _cost;
    int _maxRise, _maxFall;
    std::unordered_map<Vertex*, Reached> _reached;  // never walked
};

}  // namespace Zelk
