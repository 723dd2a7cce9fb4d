#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/data/image.h"

namespace {

// How much a pixel counts for a point that lies so many pixels away from it.
struct Filter {
    f32 reach;
    f32 (*weight)(f32 distance);
};

f32 sinc(f32 x) {
    const f32 angle = std::numbers::pi_v<f32> * x;
    return x == 0 ? 1 : std::sin(angle) / angle;
}

Filter filter_of(Resize how) {
    if (how == Resize::lanczos) return {3, [](f32 x) { return sinc(x) * sinc(x / 3); }};
    return {1, [](f32 x) { return 1 - x; }};
}

// The old pixels in a line that make up one of the new line.
struct Share {
    int first;
    std::vector<f32> weights;
};

std::vector<Share> shares(int old_size, int new_size, const Filter& filter) {
    const f32 step = static_cast<f32>(old_size) / new_size;
    const f32 spread = std::max(step, 1.0f);  // when shrinking, every old pixel counts somewhere
    std::vector<Share> result(new_size);
    for (int i = 0; i < new_size; ++i) {
        const f32 middle = (i + 0.5f) * step - 0.5f;
        Share& share = result[i];
        share.first = std::max(0, static_cast<int>(std::ceil(middle - filter.reach * spread)));
        const int last = std::min(old_size - 1, static_cast<int>(std::floor(middle + filter.reach * spread)));
        f32 sum = 0;
        for (int old = share.first; old <= last; ++old)
            sum += share.weights.emplace_back(filter.weight(std::abs(old - middle) / spread));
        for (f32& weight : share.weights) weight /= sum;
    }
    return result;
}

// Colours count by how much of them is seen; else invisible ones would show as a dark rim.
Vec4 weighted(Color color) { return {color.r * color.a, color.g * color.a, color.b * color.a, color.a}; }
Color unweighted(Vec4 sum) {
    if (sum.a <= 0) return {0, 0, 0, 0};
    return {sum.r / sum.a, sum.g / sum.a, sum.b / sum.a, sum.a};
}

}  // namespace

Image Image::resized(int new_width, int new_height, Resize how) const {
    Image result(empty() ? 0 : new_width, new_height, pixels);
    if (result.empty()) return result;

    const Filter filter = filter_of(how);
    const std::vector<Share> columns = shares(width, new_width, filter);
    std::vector<Vec4> narrow(size_t(new_width) * height);  // the new width, still the old height
    std::vector<Vec4> row(width);
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x) row[x] = weighted(color(x, y));
        for (int x = 0; x < new_width; ++x) {
            const Vec4* old = &row[columns[x].first];
            for (const f32 weight : columns[x].weights) narrow[size_t(y) * new_width + x] += *old++ * weight;
        }
    }

    const std::vector<Share> rows = shares(height, new_height, filter);
    row.resize(new_width);
    for (int y = 0; y < new_height; ++y) {
        std::ranges::fill(row, Vec4());
        const Vec4* old = &narrow[size_t(rows[y].first) * new_width];
        for (const f32 weight : rows[y].weights)
            for (Vec4& sum : row) sum += *old++ * weight;
        for (int x = 0; x < new_width; ++x) result.set_color(x, y, unweighted(row[x]));
    }
    return result;
}
