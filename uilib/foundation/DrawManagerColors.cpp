/*
 * Arithmetic on COLORREF values: scaling, mixing, lightening and moving colours from one hue to
 * another. Simple mixes run channel by channel through ForEachChannel; the others take a colour
 * apart into hue, saturation and lightness or value, change those and put it together in HLSToRGB,
 * where the way back from HSV ends too. Hue is a fraction of the circle for RGBToHLS and HLSToRGB,
 * but degrees for the HSV pair and HLSToRGBDegrees.
 */
#include <algorithm>
#include <cmath>

#include "uilib/foundation/DrawManager.h"

namespace {

constexpr double kFull = 255.0;

/// What is above the range stays at its end; below it there is nothing.
int Channel(double value) {
    // The cast cuts off the fraction, 127.5 becoming 127, so a caller that wants rounding adds 0.5
    // itself.
    return static_cast<int>(std::clamp(value, 0.0, kFull));
}

template <class Function>
COLORREF ForEachChannel(COLORREF color1, COLORREF color2, Function mix) {
    // RGB keeps the low byte of each result, so mix has to stay within 0 to 255: 256 would turn
    // into 0.
    return RGB(mix(GetRValue(color1), GetRValue(color2)), mix(GetGValue(color1), GetGValue(color2)),
               mix(GetBValue(color1), GetBValue(color2)));
}

struct Extremes {
    explicit Extremes(COLORREF color)
        : red(GetRValue(color) / kFull),
          green(GetGValue(color) / kFull),
          blue(GetBValue(color) / kFull),
          max(std::max({red, green, blue})),
          min(std::min({red, green, blue})) {}

    double Range() const { return max - min; }
    /// From 0 to 6, starting at red.
    double HueSector() const {
        if (max == red) {
            // Callers make sure that Range() is not 0. Between blue and red the quotient is
            // negative: RGB(255, 0, 51) gives -0.2, which becomes 5.8.
            const double sector = (green - blue) / Range();
            return sector < 0 ? sector + 6 : sector;
        }
        return max == green ? 2 + (blue - red) / Range() : 4 + (red - green) / Range();
    }

    // The order matters: members are set up as they are declared, and max and min are computed
    // from the three channels.
    double red, green, blue, max, min;
};

}  // namespace

COLORREF CZavuDrawManager::ScaleColor(COLORREF color, int percent) {
    return ForEachChannel(color, color, [percent](int channel, int) { return std::min(channel * percent / 100, 255); });
}

COLORREF CZavuDrawManager::ScaleColorChannels(COLORREF color, double red, double green, double blue) {
    // A factor of 1.2 turns 100 into 120 and 0 into 51.
    const auto scale = [](int channel, double factor) {
        // A channel that is off can still be turned up.
        return Channel((channel == 0 && factor > 1 ? (factor - 1) * kFull : channel * factor) + 0.5);
    };
    return RGB(scale(GetRValue(color), red), scale(GetGValue(color), green), scale(GetBValue(color), blue));
}

// The percentage is the share of color1: 60 percent of black with white gives 255 * 40 / 100 =
// 102. It has to lie within 0 to 100 for the result to fit a channel.
COLORREF CZavuDrawManager::MixColors(COLORREF color1, COLORREF color2, int percent) {
    return ForEachChannel(color1, color2, [percent](int channel1, int channel2) {
        return (channel1 * percent + channel2 * (100 - percent)) / 100;
    });
}

// A factor of 0 gives color1 and 1 gives color2; beyond these the line goes on until Channel stops
// it at 0 or 255.
COLORREF CZavuDrawManager::InterpolateColor(COLORREF color1, COLORREF color2, double factor) {
    return ForEachChannel(color1, color2, [factor](int channel1, int channel2) {
        return Channel(channel1 + factor * (channel2 - channel1));
    });
}

COLORREF CZavuDrawManager::MixColorsHSV(COLORREF color1, COLORREF color2, double lightnessRatio, double weight1,
                                        double weight2) {
    const double sum = weight1 + weight2;
    if (sum <= 0) {
        return color1;
    }
    const auto mean = [&](double value1, double value2) { return (value1 * weight1 + value2 * weight2) / sum; };
    // Hues cannot be averaged, as red lies at both ends: the mix of the colours has the right one.
    double hue = 0, saturation1 = 0, saturation2 = 0, value1 = 0, value2 = 0, unused = 0;
    RGBToHSV(InterpolateColor(color1, color2, weight2 / sum), &hue, &unused, &unused);
    RGBToHSV(color1, &unused, &saturation1, &value1);
    RGBToHSV(color2, &unused, &saturation2, &value2);
    const COLORREF mix = HSVToRGB(hue, mean(saturation1, saturation2), mean(value1, value2));
    if (lightnessRatio == 1.0) {
        return mix;
    }
    double saturation = 0, lightness = 0;
    // This replaces the hue in degrees by a fraction of the circle, as HLSToRGB needs it.
    RGBToHLS(mix, &hue, &saturation, &lightness);
    // HLSToRGB takes lightness before saturation, while RGBToHLS hands them out the other way
    // round.
    return HLSToRGB(hue, std::min(lightness * lightnessRatio, 1.0), saturation);
}

COLORREF CZavuDrawManager::MakeColorLighter(COLORREF color, double ratio) {
    double hue = 0, saturation = 0, lightness = 0;
    RGBToHLS(color, &hue, &saturation, &lightness);
    // Both are multiplied, so black stays black and greys stay grey; a ratio of 0.25 takes a
    // lightness of 0.4 to 0.5.
    return HLSToRGB(hue, std::clamp(lightness * (1 + ratio), 0.0, 1.0), std::clamp(saturation * (1 + ratio), 0.0, 1.0));
}

COLORREF CZavuDrawManager::MakeColorDarker(COLORREF color, double ratio) {
    return MakeColorLighter(color, -ratio);
}

COLORREF CZavuDrawManager::ShiftColor(COLORREF color, COLORREF base, COLORREF target, BOOL keepDark) {
    if (color == base) {
        return target;
    }
    struct Hls {
        explicit Hls(COLORREF of) { RGBToHLS(of, &hue, &saturation, &lightness); }
        double hue, saturation, lightness;
    };
    const Hls own(color), from(base), to(target);
    constexpr double kNearHue = 1.0 / 8;
    constexpr double kDark = 0.15;
    // The shorter way round the circle, with its sign: from 0.05 to 0.95 it is -0.1, not 0.9.
    const double hueDistance = std::remainder(own.hue - from.hue, 1.0);
    // A grey has no hue to compare. A base with some saturation also has a lightness strictly
    // between 0 and 1, so none of the divisions below is by 0.
    if (own.saturation == 0 || from.saturation == 0 || std::abs(hueDistance) > kNearHue ||
        (keepDark && own.lightness < kDark)) {
        return color;
    }
    // What is darker or lighter than the base keeps its share of the way to black or white.
    const double lightness = own.lightness <= from.lightness
                                 ? to.lightness * own.lightness / from.lightness
                                 : 1 - (1 - to.lightness) * (1 - own.lightness) / (1 - from.lightness);
    // With a base lightness of 0.5 and a target of 0.4, 0.25 becomes 0.2 and 0.75 becomes 0.7. The
    // hue may leave 0 to 1 here, as HLSToRGB wraps it.
    return HLSToRGB(to.hue + hueDistance, lightness, std::min(own.saturation * to.saturation / from.saturation, 1.0));
}

BOOL CZavuDrawManager::IsLightColor(COLORREF color) {
    constexpr double kLight = 0.7;
    const Extremes parts(color);
    // This is the lightness of RGBToHLS. Pure red has 0.5 and so is neither light nor dark.
    return (parts.max + parts.min) / 2 >= kLight;
}

BOOL CZavuDrawManager::IsDarkColor(COLORREF color) {
    constexpr double kDark = 0.3;
    const Extremes parts(color);
    return (parts.max + parts.min) / 2 < kDark;
}

void CZavuDrawManager::RGBToHLS(COLORREF color, double* hue, double* saturation, double* lightness) {
    const Extremes parts(color);
    const double sum = parts.max + parts.min;
    *lightness = sum / 2;
    *hue = *saturation = 0;
    // Greys keep hue and saturation 0. For other colours the sum lies between 0 and 2, so the
    // divisor is not 0.
    if (parts.Range() > 0) {
        *saturation = parts.Range() / (sum <= 1 ? sum : 2 - sum);
        *hue = parts.HueSector() / 6;
    }
}

COLORREF CZavuDrawManager::HLSToRGB(double hue, double lightness, double saturation) {
    // The largest channel of the result; the smallest lies as far below the lightness as this one
    // lies above it.
    const double high =
        lightness <= 0.5 ? lightness * (1 + saturation) : lightness + saturation - lightness * saturation;
    const double low = 2 * lightness - high;
    const auto channel = [high, low](double place) {
        // Brings the place into 0 to 1: 1.2 becomes 0.2 and -0.1 becomes 0.9.
        place -= std::floor(place);
        const double level = place < 1.0 / 6   ? low + (high - low) * 6 * place
                             : place < 1.0 / 2 ? high
                             : place < 2.0 / 3 ? low + (high - low) * (4 - 6 * place)
                                               : low;
        // What comes from a whole number goes back to it in spite of rounding.
        constexpr double kRoundingError = 1e-6;
        return Channel(level * kFull + kRoundingError);
    };
    return RGB(channel(hue + 1.0 / 3), channel(hue), channel(hue - 1.0 / 3));
}

COLORREF CZavuDrawManager::HLSToRGBDegrees(double hue, double lightness, double saturation) {
    constexpr double kCircle = 360;
    return HLSToRGB(hue / kCircle, lightness, saturation);
}

void CZavuDrawManager::RGBToHSV(COLORREF color, double* hue, double* saturation, double* value) {
    const Extremes parts(color);
    *value = parts.max;
    *saturation = parts.max > 0 ? parts.Range() / parts.max : 0;
    // Black gets -1 as its hue, other greys get 0.
    constexpr double kDegreesPerSector = 60;
    *hue = parts.max == 0 ? -1 : parts.Range() > 0 ? parts.HueSector() * kDegreesPerSector : 0;
}

COLORREF CZavuDrawManager::HSVToRGB(double hue, double saturation, double value) {
    const double lightness = value * (1 - saturation / 2);
    // How far a channel can move from this lightness before it reaches black or white. HLS
    // saturation is the used share of it: saturation 1 and value 1 give lightness 0.5, room 0.5
    // and again saturation 1.
    const double room = std::min(lightness, 1 - lightness);
    return HLSToRGBDegrees(hue, lightness, room > 0 ? (value - lightness) / room : 0);
}
