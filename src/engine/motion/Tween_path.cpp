/*
 * Moves an object along a path through given points. At the beginning the path is cut into
 * straight pieces, each end marked with the way covered so far. Every step then turns its share
 * into a way and looks up the place there, so the speed along the path is even under a linear
 * ease, however far apart the points are.
 */
#include "engine/motion/Tween.h"
#include "engine/scene/SceneObject.h"

namespace engine {

namespace {

// Straight pieces between two points; more would not be seen.
constexpr int Resolution = 10;

// A Catmull-Rom curve: it gives exactly `from` at t = 0 and `to` at t = 1, while the outer two
// points only shape the bend.
Vec3 Smooth(const Vec3& before, const Vec3& from, const Vec3& to, const Vec3& after, float t) {
    return (from * 2 + (to - before) * t + (before * 2 - from * 5 + to * 4 - after) * (t * t) +
            (from * 3 - before - to * 3 + after) * (t * t * t)) *
           0.5f;
}

class Following final : public TweenMotion {
public:
    Following(SceneObject& object, std::vector<Vec3> points, bool isLocal, bool isSmooth)
        : _object(object), _points(std::move(points)), _isLocal(isLocal), _isSmooth(isSmooth) {}

    void Begin(bool relative) override {
        const Vec3 start = _isLocal ? _object.LocalPosition() : _object.Position();
        if (relative) {
            // Each point is counted from the start, not from the point before it.
            for (Vec3& point : _points) point += start;
        }
        // The start becomes point 0, so this must run only once for each tween; the runner sees to
        // that with hasBegun.
        _points.insert(_points.begin(), start);
        const int pieces = _isSmooth ? Resolution : 1;
        _marks = {{start, 0}};
        for (size_t i = 0; i + 1 < _points.size(); i++) {
            // Beyond the ends it goes on as it came.
            const Vec3 &from = _points[i], &to = _points[i + 1];
            const Vec3 before = i ? _points[i - 1] : from * 2 - to;
            const Vec3 after = i + 2 < _points.size() ? _points[i + 2] : to * 2 - from;
            for (int piece = 1; piece <= pieces; piece++) {
                const Vec3 place = _isSmooth ? Smooth(before, from, to, after, float(piece) / pieces) : to;
                _marks.push_back({place, _marks.back().way + (place - _marks.back().place).Length()});
            }
        }
        _pieces = pieces;
    }

    void Apply(float share) override {
        const float way = share * _marks.back().way;
        // Finds the piece that holds this way. With marks at 0, 3 and 7, a share of 0.5 is way
        // 3.5: next is 2, and the place lies an eighth into the second piece.
        size_t next = 1;
        while (next + 1 < _marks.size() && _marks[next].way <= way) next++;
        Vec3 place = _marks.front().place;
        if (next < _marks.size()) {
            const Mark &a = _marks[next - 1], &b = _marks[next];
            // A point given twice makes a piece without length, which must not be divided by.
            place = b.way > a.way ? Lerp(a.place, b.place, (way - a.way) / (b.way - a.way)) : b.place;
        }
        // The last point exactly, whatever the sums say.
        if (share == 1) place = _marks.back().place;
        _reached = share >= 1 ? int(_points.size()) - 1 : int(next - 1) / _pieces;
        _isLocal ? _object.SetLocalPosition(place) : _object.SetPosition(place);
    }
    int PointsReached() override { return _reached; }

private:
    struct Mark {
        Vec3 place;
        float way;  // so far
    };
    SceneObject& _object;
    std::vector<Vec3> _points;
    std::vector<Mark> _marks;
    bool _isLocal, _isSmooth;
    int _pieces = 1, _reached = 0;
};

}  // namespace

Tween Tween::Path(SceneObject& object, std::vector<Vec3> points, float seconds, Line line) {
    return Make(&object, std::make_unique<Following>(object, std::move(points), false, line == Line::Smooth), seconds);
}

Tween Tween::LocalPath(SceneObject& object, std::vector<Vec3> points, float seconds, Line line) {
    return Make(&object, std::make_unique<Following>(object, std::move(points), true, line == Line::Smooth), seconds);
}

}  // namespace engine
