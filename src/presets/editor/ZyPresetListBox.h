#pragma once

#include "gui/lists/ZyListBox.h"
#include "presets/ZyPresetList.h"
#include "presets/editor/ZyPresetPicture.h"

/// The presets of one folder. Where they are too many for one column, they get as many as fit.
class ZyPresetListBox final : public ZyListBox
{
public:
    ZyPresetListBox(ZyString name, ZyPresetPicture picture);

    /// The current row keeps its number where the folder has such a row.
    void ShowPresets(ZyListedItem folder);
    /// Does nothing for a preset without a row.
    void SelectPreset(const ZyXMLItem& preset);
    /// Puts that row at the top, as far as the current one stays in view.
    void ScrollToCurrentFrom(int first);
    ZyListedItem GetSelectedPreset() const; ///< Null in an empty list.

protected:
    void OnStyleChanged() override;
    int ComputeColumnCount(int clientWidth) const override;

private:
    void MakeRows();
    void FitColumns();

    const ZyPresetPicture m_picture;
    ZyListedItem m_folder;
    std::vector<const ZyXMLItem*> m_presets; ///< Row by row.
    int m_columnWidth = 1;                   ///< In pixels, as measured.
};
