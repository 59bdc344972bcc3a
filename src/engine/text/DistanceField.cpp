/*
 * Turns a picture of a shape into a smaller grid that tells how far each pixel is from the
 * outline. Two grids at the picture's fine resolution hold squared distances, one to the shape and
 * one to what is around it. Each is swept by columns and then by rows with the same one-line
 * transform. The difference of their roots, positive inside, is averaged down to the field's
 * pixels and packed into bytes.
 */
#include "engine/text/DistanceField.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace engine {

namespace {

// Stands for "nothing found yet". It is finite because the transform subtracts values from each
// other, and infinity minus infinity is no number.
constexpr float Far = 1e12f;

// Squared distances along one line, in place: the lower envelope of parabolas (Felzenszwalb and Huttenlocher).
class LineTransform {
public:
    explicit LineTransform(int longest)
        : _values(std::size_t(longest)),
          _at(std::size_t(longest)),
          _from(std::size_t(longest) + 1),
          _halves(std::size_t(longest)) {
        for (int i = 1; i < longest; ++i) _halves[std::size_t(i)] = 0.5f / float(i);
    }

    // `step` is the distance between neighbours: 1 along a row, the row length along a column.
    // {Far, 0, Far, Far} becomes {1, 0, 1, 4}. `count` must not exceed the `longest` given to the
    // constructor.
    void Run(float* line, int count, int step) {
        bool same = true;
        for (int i = 0; i < count; ++i) {
            // A copy is needed, since the results overwrite the line while its old values are
            // still in use.
            _values[std::size_t(i)] = line[i * step];
            same = same && line[i * step] == line[0];
        }
        // Most lines beside the shape hold nothing yet.
        if (same) return;
        int last = 0;
        _at[0] = 0;
        _from[0] = -std::numeric_limits<float>::max();
        _from[1] = std::numeric_limits<float>::max();
        for (int i = 1; i < count; ++i) {
            float crossing;
            do {
                const int other = _at[std::size_t(last)];
                // Where the parabolas of both places are equally high. Two zeros at 0 and 4 meet
                // at 16 / 8 = 2. If that is not beyond the start of the earlier parabola's
                // stretch, that one is nowhere lowest and is dropped.
                crossing =
                    (_values[std::size_t(i)] + float(i * i) - _values[std::size_t(other)] - float(other * other)) /
                    float(2 * (i - other));
            } while (crossing <= _from[std::size_t(last)] && --last >= 0);
            ++last;
            _at[std::size_t(last)] = i;
            _from[std::size_t(last)] = crossing;
            _from[std::size_t(last) + 1] = std::numeric_limits<float>::max();
        }
        // Stretches are ordered from left to right, so `part` moves forward and the whole line
        // takes linear time.
        for (int i = 0, part = 0; i < count; ++i) {
            while (_from[std::size_t(part) + 1] < float(i)) ++part;
            const int other = _at[std::size_t(part)];
            line[i * step] = _values[std::size_t(other)] + float((i - other) * (i - other));
        }
    }

private:
    std::vector<float> _values;
    std::vector<int> _at;
    std::vector<float> _from;
    std::vector<float> _halves;  // 1 / 2i
};

}  // namespace

DistanceField DistanceField::Of(const std::uint8_t* coverage, int width, int height, int pitch, int detail,
                                int spread) {
    DistanceField field;
    // Rounds up so that no column is lost: a width of 11 at detail 2 and spread 12 gives 6 + 24 =
    // 30. `detail` and `spread` must be at least 1.
    field.width = (width + detail - 1) / detail + spread * 2;
    field.height = (height + detail - 1) / detail + spread * 2;
    const int columns = field.width * detail, rows = field.height * detail, edge = spread * detail;
    std::vector<float> outside(std::size_t(columns) * rows, Far), inside(std::size_t(columns) * rows, 0);
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x) {
            const float covered = float(coverage[y * pitch + x]) / 255;
            // The bitmap's bottom row ends where the field's inner part begins.
            const std::size_t at = std::size_t(edge + height - 1 - y) * columns + std::size_t(edge + x);
            if (covered <= 0) continue;
            // Pixels on the outline tell how far it is by how much of them is covered.
            const float away = 0.5f - covered;
            // A pixel covered by 0.75 lies 0.25 inside, so `inside` gets 0.0625 and `outside` 0.
            // At 0.25 it is the other way round.
            outside[at] = covered >= 1 ? 0 : std::max(0.0f, away) * std::max(0.0f, away);
            inside[at] = covered >= 1 ? Far : std::max(0.0f, -away) * std::max(0.0f, -away);
        }
    }
    LineTransform transform(std::max(columns, rows));
    // Columns first, then rows over their results: squared distances add up as dx² + dy², so two
    // passes along lines give the distance in the plane.
    const auto run = [&](std::vector<float>& grid, int x0, int y0, int wide, int high) {
        float* corner = grid.data() + std::size_t(y0) * columns + x0;
        for (int x = 0; x < wide; ++x) transform.Run(corner + x, high, columns);
        for (int y = 0; y < high; ++y) transform.Run(corner + std::size_t(y) * columns, wide, 1);
    };
    run(outside, 0, 0, columns, rows);
    // No point of the shape is nearer to anything than to the pixels right around it.
    run(inside, edge - 1, edge - 1, width + 2, height + 2);
    field.pixels.resize(std::size_t(field.width) * field.height);
    for (int y = 0; y < field.height; ++y) {
        for (int x = 0; x < field.width; ++x) {
            float sum = 0;
            for (int dy = 0; dy < detail; ++dy) {
                for (int dx = 0; dx < detail; ++dx) {
                    const std::size_t at = std::size_t(y * detail + dy) * columns + std::size_t(x * detail + dx);
                    sum += std::sqrt(inside[at]) - std::sqrt(outside[at]);
                }
            }
            // Divided by detail² for the mean and once more to get from fine pixels to the
            // field's. At detail 2, four samples of 3 give 12 / 8 = 1.5.
            const float distance = sum / float(detail * detail * detail);
            // With a spread of 12, a distance of 1.5 gives 143. Clamping comes before the
            // conversion, as a float outside the range of a byte has no defined result.
            field.pixels[std::size_t(y) * field.width + x] =
                std::uint8_t(std::clamp(127.5f + distance / float(spread) * 127.5f, 0.0f, 255.0f));
        }
    }
    return field;
}

}  // namespace engine
