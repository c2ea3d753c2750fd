#pragma once

#include <vector>

/// The shapes that a piece of signal can be weighted with.
enum class ZySignalWindow
{
    Rectangular = 0,
    Hamming = 1,
    Hann = 2,
    Blackman = 3,
    Sine = 4,
    SinXByX = 5,
    Bartlett = 6,
    Gaussian = 7,
    Kaiser = 8,
};

/// The attenuation, in dB, shapes the Kaiser window only. An unknown type throws "Unknown signal window type.".
std::vector<float> ZyComputeSignalWindow(int length, ZySignalWindow type, double attenuation = 0);

/// Makes the first half rise as the second half falls, so that both add up to 1.
void ZyComplementSignalWindow(std::vector<float>& window);

/// The modified Bessel function of the first kind, order 0.
double ZyBesselI0(double x);
