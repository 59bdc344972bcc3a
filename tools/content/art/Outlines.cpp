/*
 * Turns the coasts in a TopoJSON file into the data of one SVG path. ReadArcs decodes the shared
 * arcs into degrees, RingOf joins them by index into rings, and OutlinesAsPath drops the rings it
 * does not want and writes the others as closed subpaths. Longitudes may run beyond 180 degrees
 * inside a ring, which is why a ring can be written more than once, a full turn apart.
 */
#include "content/art/Outlines.h"

#include "content/Files.h"

#include <fmt/format.h>
#include <nlohmann/json.hpp>

#include <algorithm>
#include <cmath>

namespace content {

namespace {

struct Place {
    double x, y;
};
using Line = std::vector<Place>;

// The file keeps each stretch of coast once, as steps on a grid.
std::vector<Line> ReadArcs(const nlohmann::json& topology) {
    const auto &scale = topology.at("transform").at("scale"), &shift = topology.at("transform").at("translate");
    std::vector<Line> arcs;
    for (const auto& steps : topology.at("arcs")) {
        Line& arc = arcs.emplace_back();
        // The steps are differences, and the sum starts anew for each arc: steps (10, 5) and (2,
        // -1) stand for the cells (10, 5) and (12, 4).
        Place cell{0, 0};
        for (const auto& step : steps) {
            cell = {cell.x + step[0].get<double>(), cell.y + step[1].get<double>()};
            // Latitude grows northwards but y grows downwards in an SVG, hence the minus: 60
            // degrees north becomes -60.
            arc.push_back({cell.x * scale[0].get<double>() + shift[0].get<double>(),
                           -(cell.y * scale[1].get<double>() + shift[1].get<double>())});
        }
    }
    return arcs;
}

// One that crosses the date line goes on beyond it, and one around the south pole is closed along the map's edge.
Line RingOf(const nlohmann::json& indexes, const std::vector<Line>& arcs) {
    constexpr double finest = 0.25;  // degrees
    Line ring;
    for (const int index : indexes) {
        // A negative index means the arc runs backwards, and its complement is the real index: -1
        // is arc 0, -3 is arc 2. The arc is a copy, so reversing it leaves the shared one as it
        // was.
        Line arc = arcs.at(size_t(index < 0 ? ~index : index));
        if (index < 0) std::ranges::reverse(arc);
        for (Place place : arc) {
            // Takes the turn of the earth that lies nearest to the last point: after 179, a place
            // at -179 differs by -358, which becomes 2, so it goes to 181 instead of drawing a
            // line across the whole map.
            if (!ring.empty()) place.x = ring.back().x + std::remainder(place.x - ring.back().x, 360.0);
            // This thins the coast and also drops the point that two joined arcs share.
            if (ring.empty() || std::hypot(place.x - ring.back().x, place.y - ring.back().y) > finest)
                ring.push_back(place);
        }
    }
    // A ring that closes normally ends near its start. One that went round the pole ends about 360
    // degrees away, so it is led to a full turn from its start, down to 95, which is beyond the
    // pole at 90, and back below its start.
    if (std::abs(ring.back().x - ring.front().x) > 180) {
        const Place first = ring.front(), last = ring.back();
        const double end = first.x + std::copysign(360.0, last.x - first.x);
        ring.insert(ring.end(), {{end, first.y}, {end, 95}, {first.x, 95}});
    }
    return ring;
}

}  // namespace

std::string OutlinesAsPath(const std::filesystem::path& file) {
    const auto topology = nlohmann::json::parse(ReadFile(file));
    const std::vector<Line> arcs = ReadArcs(topology);
    std::string path;
    for (const auto& polygon : topology.at("objects").front().at("geometries").front().at("arcs")) {
        for (const auto& indexes : polygon) {
            const Line ring = RingOf(indexes, arcs);
            const auto [west, east] = std::ranges::minmax(ring, {}, &Place::x);
            // South is positive here, so this holds when the whole ring lies within one degree of
            // the south pole.
            const bool isAtPole = std::ranges::min(ring, {}, &Place::y).y > 89;
            if (ring.size() < 7 || isAtPole) continue;
            // A ring from 170 to 190 is written as it is and again from -190 to -170, so both
            // edges of the map show their part. Copies more than 5 degrees outside the map are
            // skipped.
            for (const double turn : {-360.0, 0.0, 360.0}) {
                if (east.x + turn < -185 || west.x + turn > 185) continue;
                path += 'M';
                for (const Place& place : ring) path += fmt::format("{:.2f} {:.2f} ", place.x + turn, place.y);
                path += 'z';
            }
        }
    }
    return path;
}

}  // namespace content
