#pragma once

#include "gui/base/layouts/ZyLayout.h"

class ZyTrackName;

/// Places the name in front of a track's bar. In rows that know the same longest name, all bars begin alike.
class ZyNameColumn final : public ZyLayout
{
public:
    explicit ZyNameColumn(ZyTrackName& name);

    int GetTextWidth() const; ///< Of its own name.
    /// In pixels. Relayout shows it.
    void SetLongestName(int width) { m_longest = width; }

    ZyRect Arrange(ZyControl& owner, const ZyRect& area) override;
    void ComputeSize(ZyControl& owner, ZyLayoutSizes& sizes, SizeComputer measure) override;

private:
    int Fit(const ZyControl& owner, int room) const;

    ZyTrackName& m_name;
    int m_longest = 0;
};
