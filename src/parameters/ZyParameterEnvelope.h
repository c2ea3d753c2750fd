#pragma once

#include "modulation/ZyEnvelopeComputer.h"
#include "parameters/ZyParameterSpecial.h"

/// An envelope for the host: position, value, curvature and smoothness of whichever are its first five points.
///
/// Entries of points that it doesn't have are 0 and have no text. Those, and what is fixed or locked, cannot be set.
class ZyParameterEnvelope final : public ZyParameterSpecial<ZyEnvelope, ZyEnvelopeComputer>
{
public:
    ZyParameterEnvelope(Info info, const ZyEnvelope& first);

private:
    struct Property;
    void AddProperty(std::size_t point, const Property& property);
};
