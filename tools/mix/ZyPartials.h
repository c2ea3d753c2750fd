#pragma once

#include "analyzer/ZyCurve.h"

#include <vector>

/// The frequencies in Hz that stand out most, the strongest first; not more than `count`. What is much fainter, or less
/// than a whole tone away from a stronger one, is left out.
std::vector<double> FindStrongestPartials(const ZySpectrumLevels& levels, std::size_t count);
