/*
 * Turns the links in a level's table entry into line objects, and can fill those lines one after
 * another. InstantiateLinks cuts each link into pieces with PiecesOf, and Subdivided spreads
 * points evenly along each piece so that the renderer can dash it. StartFillingAnimation then
 * takes the finished lines and chains an animator on each to the next.
 */
#include "meta/city/markers/LevelLinkInstantiator.h"

#include "config/tables/Match3.h"
#include "meta/city/map/MapLoadable.h"
#include "ui/widgets/lines/UILineRendererAnimator.h"

namespace Zelk::LevelLinkInstantiator {

using engine::Vec2;

std::vector<Points> PiecesOf(const Points& link) {
    constexpr float reach = 100;
    if (link.size() != 3) return {link};
    const Vec2 start = link[0], corner = link[1], end = link[2];
    const auto towards = [&](Vec2 far) {
        return (far - corner).Length() > reach ? corner + (far - corner).Normalized() * reach : far;
    };
    std::vector<Points> pieces;
    if (towards(start) != start) pieces.push_back({start, towards(start)});
    // The corner serves as both middle points of the curve, so it leaves and arrives in the
    // direction of the legs. For (0,0), (300,0), (300,50) the pieces are a leg from (0,0) to
    // (200,0) and a curve from there to (300,50); the second leg is shorter than reach and gets no
    // piece of its own.
    pieces.push_back({towards(start), corner, corner, towards(end)});
    if (towards(end) != end) pieces.push_back({towards(end), end});
    return pieces;
}

// Each run of four points is a curve, and what is left over goes on straight.
static Points Flattened(const Points& piece) {
    constexpr int chords = 32;
    Points points{piece.front()};
    size_t first = 0;
    // Neighbouring curves share a point, hence the step of three: seven points are two curves,
    // while two or three points skip the loop and are copied as they are.
    for (; first + 3 < piece.size(); first += 3) {
        for (int chord = 1; chord <= chords; chord++) {
            const float t = float(chord) / chords, s = 1 - t;
            points.push_back(piece[first] * (s * s * s) + piece[first + 1] * (3 * s * s * t) +
                             piece[first + 2] * (3 * s * t * t) + piece[first + 3] * (t * t * t));
        }
    }
    points.insert(points.end(), piece.begin() + std::ptrdiff_t(first) + 1, piece.end());
    return points;
}

// The number of stretches is even, so that a piece ends with a gap before the first dash of the next.
Points Subdivided(const Points& piece, float dashLength) {
    if (piece.size() < 2) return piece;
    const Points way = Flattened(piece);
    float length = 0;
    for (size_t i = 1; i < way.size(); i++) length += (way[i] - way[i - 1]).Length();
    // A way of 100 with dashes of 9 gives 100 / 9 / 2 = 5.6, rounded to 6, so 12 stretches of
    // about 8.3. There are at least two, however short the way.
    const int stretches = 2 * std::max(1, int(std::lround(length / std::max(1.0f, dashLength) / 2)));

    Points points{way.front()};
    float behind = 0;
    for (size_t i = 1; i < way.size(); i++) {
        const float ahead = behind + (way[i] - way[i - 1]).Length();
        // The count of points so far is also the number of the next cut. A cut beyond this segment
        // is left for the next one, and with the end point added last there are stretches + 1
        // points.
        while (int(points.size()) < stretches) {
            const float next = length * float(points.size()) / float(stretches);
            if (next > ahead) break;
            points.push_back(engine::Lerp(way[i - 1], way[i], engine::InverseLerp(behind, ahead, next)));
        }
        behind = ahead;
    }
    points.push_back(way.back());
    return points;
}

Lines InstantiateLinks(const LevelViewConfig& level, bool isDashed, const engine::Asset<engine::Template>& line,
                       engine::SceneObject& layer) {
    constexpr float dashInThicknesses = 1.8f;  // its round ends make a dash longer, and the gap shorter
    Lines lines;
    if (!line.IsFound()) return lines;
    for (const auto& link : level.Links) {
        Points points;
        for (const auto& point : link.Points) points.push_back({point.X, point.Y});
        for (const Points& piece : PiecesOf(points)) {
            UILineRenderer& drawn = *line->Instantiate(&layer).GetComponent<UILineRenderer>();
            drawn.Owner().SetName("line_" + level.Uid);
            drawn.Owner().SetLocalPosition(ToVector2(link.Center));
            drawn.Points = Subdivided(piece, drawn.LineThickness * dashInThicknesses);
            drawn.LineList = isDashed;
            lines.emplace_back(&drawn);
        }
    }
    return lines;
}

void StartFillingAnimation(const Lines& lines) {
    float length = 0;
    for (const auto& line : lines) length += line->Length();
    // Also returns for an empty list, which front() below could not take, and keeps the shares
    // from being divided by zero. Lines of 100 and 300 get shares of 0.25 and 0.75.
    if (length <= 0) return;
    std::vector<UILineRendererAnimator*> animators;
    for (const auto& line : lines) {
        animators.push_back(&line->Owner().GetOrAddComponent<UILineRendererAnimator>());
        animators.back()->Init(*line, line->Length() / length);
    }
    for (size_t i = 1; i < animators.size(); i++) animators[i - 1]->SetNext(*animators[i]);
    animators.front()->Play();
}

}  // namespace Zelk::LevelLinkInstantiator
