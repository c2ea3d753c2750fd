#include "dsp/ZySignalWindow.h"

#include "core/ZyException.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <numbers>

namespace
{
/// What gives the window's value at `index` of `length` samples.
std::function<double(double index)> GetShape(double length, ZySignalWindow type, double attenuation)
{
    const double last = length - 1;
    const double turn = 2 * std::numbers::pi / last;
    switch (type)
    {
    case ZySignalWindow::Rectangular:
        return [](double) { return 1.0; };
    case ZySignalWindow::Hamming:
        return [=](double i) { return 0.53836 - 0.46164 * std::cos(turn * i); };
    case ZySignalWindow::Hann:
        return [=](double i) { return 0.5 - 0.5 * std::cos(turn * i); };
    case ZySignalWindow::Blackman:
        return [=](double i) { return 0.42 - 0.5 * std::cos(turn * i) + 0.08 * std::cos(2 * turn * i); };
    case ZySignalWindow::Sine:
        return [=](double i) { return std::sin(turn * i / 2); };
    case ZySignalWindow::SinXByX:
        return [=](double i) {
            const double x = 2 * i / last - 1;
            return std::abs(x) < 1e-50 ? 1.0 : std::sin(x) / x;
        };
    case ZySignalWindow::Bartlett:
        return [=](double i) { return 1 - std::abs(2 * i / last - 1); };
    case ZySignalWindow::Gaussian:
        return [=](double i) { return std::exp(-0.5 * std::pow((2 * i / last - 1) / 0.4, 2)); };
    case ZySignalWindow::Kaiser:
    {
        const double beta = attenuation < 20 ? 0 : 0.1102 * (attenuation - 8.7);
        return [=](double i) {
            return ZyBesselI0(beta * std::sqrt(1 - std::pow(2 * i / length - 1, 2))) / ZyBesselI0(beta);
        };
    }
    }
    throw ZyException("Unknown signal window type.");
}
} // namespace

std::vector<float> ZyComputeSignalWindow(int length, ZySignalWindow type, double attenuation)
{
    const auto shape = GetShape(length, type, attenuation);
    std::vector<float> window(static_cast<std::size_t>(std::max(length, 0)), 1.0f);
    if (length < 3)
        return window;
    for (std::size_t i = 0; i < window.size(); ++i)
        window[i] = static_cast<float>(shape(static_cast<double>(i)));
    return window;
}

void ZyComplementSignalWindow(std::vector<float>& window)
{
    const std::size_t half = window.size() / 2;
    for (std::size_t i = 0; i < half; ++i)
        window[i] = 1 - window[i + half];
}

double ZyBesselI0(double x)
{
    double sum = 1;
    double factor = 1;
    for (int k = 1; k <= 25; ++k)
    {
        factor *= x / 2 / k;
        const double term = factor * factor;
        sum += term;
        if (term < 1e-8 * sum)
            break;
    }
    return sum;
}
