#include "io/values/ZyCreateValue.h"

#include "core/text/ZyNameComparison.h"
#include "core/threads/ZyLazy.h"
#include "io/ZyXMLItem.h"
#include "io/values/ZyUnitValues.h"

namespace
{
using Creator = std::function<std::unique_ptr<ZyValue>()>;

template <typename Value>
std::unique_ptr<ZyValue> Create()
{
    return std::make_unique<Value>();
}

template <typename T>
std::unique_ptr<ZyValue> CreateNumber()
{
    return std::make_unique<ZyValueNumber<T>>(T(0), T(0), T(100));
}

std::unique_ptr<ZyValue> CreateStepDouble()
{
    auto value = std::make_unique<ZyValueStepDouble>(0.0, 0, 100, 0.01);
    value->SetIncrements(0.1, 1);
    return value;
}

ZyNameMap<Creator> MakeCreators()
{
    return {
        {"int", CreateNumber<std::int32_t>},
        {"int16", CreateNumber<std::int16_t>},
        {"int32", CreateNumber<std::int32_t>},
        {"int64", CreateNumber<std::int64_t>},
        {"float", CreateNumber<float>},
        {"double", CreateNumber<double>},
        {"stepdouble", CreateStepDouble},
        {"percents", Create<ZyValuePercents>},
        {"signalgeneratorshape", Create<ZyValueSignalGeneratorShape>},
        {"frequency", Create<ZyValueFrequency>},
        {"frequencylog", Create<ZyValueFrequencyLog>},
        {"frequencylinear", Create<ZyValueFrequencyLinear>},
        {"volume", Create<ZyValueVolume>},
        {"panorama", Create<ZyValuePan>},
        {"pitch", Create<ZyValuePitch>},
        {"timems", Create<ZyValueTimeMS>},
    };
}

ZyLazy<ZyNameMap<Creator>> sharedCreators;
} // namespace

std::unique_ptr<ZyValue> ZyCreateValue(const ZyXMLItem& element)
{
    const auto& creators = sharedCreators.Get(MakeCreators);
    const auto creator = creators.find(element.GetRequiredAttribute("type"));
    if (creator == creators.end())
        return nullptr;
    std::unique_ptr<ZyValue> value = creator->second();
    value->ReadDefinition(element);
    return value;
}
