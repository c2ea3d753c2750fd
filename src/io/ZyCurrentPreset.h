#pragma once

class ZyXMLItem;

/// Which preset of a list an object has loaded or stored last, as its settings keep it.
///
/// Others change the list meanwhile, so the preset is known by a mark of what it holds. The index is where it was.
struct alignas(8) ZyCurrentPreset
{
    int index = 0; ///< Any number will do.
    int mark = 0;  ///< 0 where nobody knows it, as in settings of older versions.

    bool operator==(const ZyCurrentPreset&) const = default;

    void StoreToXml(ZyXMLItem& settings) const;
    void LoadFromXml(const ZyXMLItem& settings); ///< Stays as it is when they don't tell.
    static void RemoveFromXml(ZyXMLItem& settings);
    static void ResetInXml(ZyXMLItem& settings); ///< As if none had been current. Adds nothing.
};
