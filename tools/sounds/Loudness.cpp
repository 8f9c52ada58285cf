/*
 * Measures loudness in windows of a tenth of a second and scales samples to a wanted one. AddPower
 * sends each channel through two filters and adds its power to windows that both channels share;
 * MeasureLoudness makes one number of them, and SetLoudness measures, scales and rounds off in
 * turns.
 */
#include "tools/sounds/Loudness.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace Brastel {

namespace {

constexpr size_t WINDOW = SAMPLE_RATE / 10;
constexpr double SILENCE = 25;  // so many decibels below the loudest moment

// The ear's weight after ITU-R BS.1770: highs count more, the lowest basses little.
struct Weight {
    // Shelf and HighPass fill the first five by position; the rest is the filter's memory and
    // starts at zero.
    double b0, b1, b2, a1, a2, x1 = 0, x2 = 0, y1 = 0, y2 = 0;

    // Needs the samples of one channel in order, as each result depends on the two before it.
    double Next(double x) {
        double y = b0 * x + b1 * x1 + b2 * x2 - a1 * y1 - a2 * y2;
        x2 = x1;
        x1 = x;
        y2 = y1;
        y1 = y;
        return y;
    }

    static Weight Shelf() {
        const double k = std::tan(std::numbers::pi * 1681.974 / SAMPLE_RATE), q = 0.7071752, high = 1.584865,
                     band = std::pow(high, 0.4996668), scale = 1 + k / q + k * k;
        return {
            (high + band * k / q + k * k) / scale, 2 * (k * k - high) / scale,
            (high - band * k / q + k * k) / scale, 2 * (k * k - 1) / scale, (1 - k / q + k * k) / scale};
    }
    static Weight HighPass() {
        const double k = std::tan(std::numbers::pi * 38.13547 / SAMPLE_RATE), q = 0.5003270,
                     scale = 1 + k / q + k * k;
        return {1, -2, 1, 2 * (k * k - 1) / scale, (1 - k / q + k * k) / scale};
    }
};

void AddPower(const std::vector<float>& channel, std::vector<double>& windows) {
    Weight shelf = Weight::Shelf(), highPass = Weight::HighPass();
    for (size_t i = 0; i < channel.size(); ++i) {
        double value = highPass.Next(shelf.Next(channel[i]));
        // Divides by the full window even at the end, so a short last window counts as quieter.
        windows[i / WINDOW] += value * value / WINDOW;
    }
}

// The tiny addend keeps the logarithm finite: silence is -120.
double Decibels(double power) { return 10 * std::log10(power + 1e-12); }

}

Measure MeasureLoudness(const Samples& samples, bool isMusic) {
    // One more for the remainder, which also means that there is a window when there are no
    // samples.
    std::vector<double> windows(samples.Count() / WINDOW + 1);
    AddPower(samples.left, windows);
    AddPower(samples.right, windows);
    const double loudest = *std::ranges::max_element(windows);
    Measure measure;
    for (const auto* channel : {&samples.left, &samples.right}) {
        for (float value : *channel) measure.peak = std::max(measure.peak, double(std::abs(value)));
    }
    double sum = 0;
    int count = 0;
    for (double power : windows) {
        // The loudest window always passes, so `count` is at least 1 below.
        if (Decibels(power) < Decibels(loudest) - SILENCE) continue;
        sum += power;
        ++count;
    }
    measure.loudness = Decibels(isMusic ? sum / count : loudest);
    return measure;
}

void SetLoudness(Samples& samples, bool isMusic, double loudness) {
    constexpr float STRAIGHT = 0.55f, HIGHEST = 0.82f;
    // What is rounded off is missing in the loudness, so it takes a few steps.
    for (int i = 0; i < 3; ++i) {
        // Divided by 20, not 10, because the factor applies to amplitudes: 6 decibels more are a
        // factor of about 2.
        const auto factor = float(std::pow(10, (loudness - MeasureLoudness(samples, isMusic).loudness) / 20));
        for (auto* channel : {&samples.left, &samples.right}) {
            for (float& value : *channel) {
                value *= factor;
                // Up to STRAIGHT a sample stays as it is; beyond, it bends towards HIGHEST: 1.0 is
                // 0.45 over and becomes about 0.80.
                float over = std::abs(value) - STRAIGHT;
                if (over <= 0) continue;
                value = std::copysign(
                    STRAIGHT + (HIGHEST - STRAIGHT) * std::tanh(over / (HIGHEST - STRAIGHT)), value);
            }
        }
    }
}

}
