#pragma once

namespace stylegen {

/// Channels from 0 to 255, at full strength; `cover` from 0 to 1.
struct Color {
    double red = 0;
    double green = 0;
    double blue = 0;
    double cover = 1;

    constexpr Color Covering(double share) const { return {red, green, blue, share}; }
};

inline constexpr Color kWhite{255, 255, 255};
inline constexpr Color kBlack{0, 0, 0};

/// 0 is the first colour, 1 the second.
constexpr Color Mix(Color from, Color to, double share) {
    const auto between = [share](double first, double second) { return first + (second - first) * share; };
    return {between(from.red, to.red), between(from.green, to.green), between(from.blue, to.blue),
            between(from.cover, to.cover)};
}

constexpr Color Lighter(Color color, double share) {
    return Mix(color, kWhite, share);
}

constexpr Color Darker(Color color, double share) {
    return Mix(color, kBlack, share);
}

}  // namespace stylegen
