/*
 * Computes two tables of curves, one of whole periods and one of step shapes, and reads between
 * the samples of a period. Small functions are sampled into arrays. The first request to GetShape
 * or GetStepShape builds the whole table in question and keeps it in static memory, so that later
 * calls just index it. A curve's place in its list is the number by which callers ask for it, so
 * the order must stay.
 */
#include "modulation/ZySignalShapes.h"

#include "core/ZyRandom.h"
#include "core/ZyRoundHalfUp.h"
#include "core/text/ZyUnitTexts.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <numbers>
#include <vector>

namespace
{
using namespace ZySignalShapes;
using std::numbers::pi;

/// From a function of the share of the period.
Period MakePeriod(auto function)
{
    Period period;
    // The share stops one step short of 1, since that place is already the start of the next
    // period.
    for (std::size_t i = 0; i < periodLength; ++i)
        period[i] = static_cast<float>(function(static_cast<double>(i) / periodLength));
    return period;
}

/// From the first quarter, as a function from 0 to 1.
Period MakeSymmetric(auto quarter)
{
    return MakePeriod([&](double x) {
        // Folds x into a triangle that reaches 1 at a quarter: 0.125 and 0.375 both give 0.5, so
        // the second quarter mirrors the first.
        const double value = quarter(1 - std::abs(std::fmod(4 * x, 2) - 1));
        return x < 0.5 ? value : -value;
    });
}

Period MakeSinePower(double exponent)
{
    return MakeSymmetric([=](double x) { return std::pow(std::sin(x * pi / 2), exponent); });
}

double Partial(double frequency, double x) { return std::sin(2 * pi * frequency * x); }

double SomeHarmonics(double x) { return 0.5 * Partial(1, x) + 0.3 * Partial(2, x) + 0.1 * Partial(4, x); }

/// Rises from 0 to 1 over the first samples of a stretch, and falls over its last.
double Fade(double sample, double length, double fadeLength)
{
    return std::min({sample / fadeLength, (length - 1 - sample) / fadeLength, 1.0});
}

// Frequencies such as 1.1 don't complete their cycles within the period. The long fades bring both
// ends to 0, which avoids a jump where it repeats.
double Disharmonics(double x)
{
    const double sum =
        0.3 * Partial(1, x) + 0.2 * (Partial(1.1, x) + Partial(1.2, x) + Partial(1.3, x)) + 0.1 * Partial(1.4, x);
    return sum * Fade(x * periodLength, periodLength, 1023);
}

double Rectangle(double x)
{
    // The remainder restarts the fade in each half, so the edges are ramps of 15 samples: the
    // fifth sample after an edge is at a third.
    const double level = Fade(std::fmod(x, 0.5) * periodLength, periodLength / 2, 15);
    return x < 0.5 ? level : -level;
}

Period MakeNoise()
{
    // The fixed seed gives the same noise in every run. Fifteen bits of each number are used,
    // where 0 becomes -1 and 32767 becomes 1.
    ZyRandomGenerator<std::uint32_t> random(0);
    return MakePeriod([&](double) { return (random.Advance() >> 16 & 0x7FFF) * (2.0 / 32767) - 1; });
}

double Mess(double x)
{
    // Scatters the sample's index with a multiplication that wraps at 32 bits. The remainder, 0 to
    // 999999, becomes -1 to 0.999998.
    return ((static_cast<std::uint32_t>(x * periodLength) * 1111917978u) ^ 0xCCDD1122u) % 1000000 * 2e-6 - 1;
}

/// In the order of their names.
constexpr Period (*shapeMakers[])() = {
    [] { return MakeSymmetric([](double x) { return std::pow(x, 4); }); },
    [] { return MakeSymmetric([](double x) { return x; }); },
    [] { return MakeSinePower(8); },
    [] { return MakeSinePower(4); },
    [] { return MakeSinePower(2); },
    [] { return MakeSinePower(1); },
    [] { return MakePeriod(SomeHarmonics); },
    [] { return MakePeriod([](double x) { return SomeHarmonics(x) + 0.05 * Partial(8, x) + 0.02 * Partial(16, x); }); },
    [] { return MakePeriod(Disharmonics); },
    [] { return MakeSinePower(0.5); },
    [] { return MakeSinePower(0.2); },
    [] { return MakePeriod(Rectangle); },
    [] { return MakePeriod([](double x) { return 1 - x; }); },
    [] { return MakePeriod([](double x) { return 1 - 2 * x; }); },
    MakeNoise,
    [] { return MakePeriod(Mess); },
};
// Compares the number of curves but not their order, which has to be kept by hand.
static_assert(std::size(shapeMakers) == shapeCount, "Each of zySignalGeneratorShapeNames has its curve here.");

std::vector<Period> MakeShapes()
{
    std::vector<Period> shapes;
    for (const auto make : shapeMakers)
        shapes.push_back(make());
    return shapes;
}

/// From a function from 0 to 1, both included.
Step MakeStep(auto function)
{
    Step step;
    for (std::size_t i = 0; i < step.size(); ++i)
        step[i] = static_cast<float>(function(static_cast<double>(i) / static_cast<double>(step.size() - 1)));
    return step;
}

Step Mirror(Step step)
{
    std::ranges::reverse(step);
    return step;
}

// Gives eight rising curves: for both exponents a plain one, then sawtooths of 2, 3 and 4 teeth
// whose peaks grow. With two teeth, the first nears 0.9 and the second 1.
std::vector<Step> MakeWobbles()
{
    std::vector<Step> wobbles;
    for (const double exponent : {1.6, 0.625})
    {
        wobbles.push_back(MakeStep([=](double x) { return std::pow(x, exponent); }));
        for (const double teeth : {2, 3, 4})
            wobbles.push_back(
                MakeStep([=](double x) { return std::pow(std::fmod(teeth * x, 1), exponent) * (0.8 + 0.2 * x); }));
    }
    return wobbles;
}

// The list comes to 1 + 10 + 6 + 4 + 8 + 8 = 37 curves, and stepShapeCount must match: Keep copies
// them without a check. New curves belong at the end, or the numbers of the later ones shift.
std::vector<Step> MakeStepShapes()
{
    std::vector<Step> steps{MakeStep([](double) { return 1; })};
    const auto addWithMirror = [&](auto function) {
        steps.push_back(MakeStep(function));
        steps.push_back(Mirror(steps.back()));
    };
    const auto addWithInverse = [&](auto function) {
        steps.push_back(MakeStep(function));
        steps.push_back(MakeStep([&](double x) { return 1 - function(x); }));
    };
    for (const double exponent : {1.0, 2.0, 4.0, 0.5, 0.25})
        addWithMirror([=](double x) { return std::pow(x, exponent); });
    addWithMirror([](double x) { return (1 - std::cos(pi * x)) / 2; });
    addWithMirror([](double x) { return std::pow((1 + std::sin(pi * x)) / 2, 8); });
    addWithMirror([](double x) { return x < 0.5 ? 0 : 1; });
    addWithInverse([](double x) { return 1 - std::abs(2 * x - 1); });
    addWithInverse([](double x) { return (1 - std::cos(2 * pi * x)) / 2; });
    const std::vector<Step> wobbles = MakeWobbles();
    std::ranges::copy(wobbles, std::back_inserter(steps));
    std::ranges::transform(wobbles, std::back_inserter(steps), Mirror);
    return steps;
}

/// In static memory, which needs no destructor: a host may exit while its audio threads still read them.
template <std::size_t count, typename Curve>
std::array<Curve, count> Keep(const std::vector<Curve>& curves)
{
    std::array<Curve, count> kept;
    std::ranges::copy(curves, kept.begin());
    return kept;
}
} // namespace

const Period& ZySignalShapes::GetShape(int shape)
{
    // The first call builds all shapes and takes far longer than the rest; other threads that call
    // meanwhile wait for it. A number outside the table throws, also a negative one, as the cast
    // makes it huge.
    static const auto shapes = Keep<shapeCount>(MakeShapes());
    return shapes.at(static_cast<std::size_t>(shape));
}

// Position 2.25 lies a quarter of the way from sample 2 to sample 3. After the last sample comes
// the first again, so positions beyond the period are welcome.
float ZySignalShapes::Interpolate(const Period& period, double position)
{
    const auto before = static_cast<std::size_t>(ZyRoundHalfUp(std::floor(position)));
    const float first = period[before % periodLength];
    return first + static_cast<float>(position - std::floor(position)) * (period[(before + 1) % periodLength] - first);
}

const Step& ZySignalShapes::GetStepShape(int shape)
{
    static const auto steps = Keep<stepShapeCount>(MakeStepShapes());
    // Unlike GetShape, a number outside the table gives the first step, the constant 1, instead of
    // throwing.
    return static_cast<std::size_t>(shape) < steps.size() ? steps[static_cast<std::size_t>(shape)] : steps.front();
}
