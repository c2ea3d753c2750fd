#pragma once

#include <optional>
#include <vector>

/// The columns of a splitter, or its rows: sizes that share a length, with a bar between each two.
///
/// Places count from the start of the first part.
class ZySplitterParts
{
public:
    int GetCount() const { return static_cast<int>(m_parts.size()); }
    void SetCount(int count) { m_parts.resize(static_cast<std::size_t>(count)); }
    int GetBarSize() const { return m_barSize; }
    void SetBarSize(int pixels) { m_barSize = pixels; }

    /// In pixels after Fit; before it only the proportions count.
    double GetSize(int index) const { return Get(index).size; }
    void SetSize(int index, double size); ///< A size that is not finite changes nothing.
    void SetMinimum(int index, int pixels) { Get(index).minimum = pixels; }
    int GetMinimalLength() const;

    /// Scales the parts to fill a length with their bars, and gives each its minimum if the others can spare that.
    void Fit(int length);
    /// Moves a bar as near to a place as the minima of its two neighbours allow.
    void DragBar(int bar, int place);

    int GetStart(int index) const;
    int GetPixels(int index) const;
    int GetBarStart(int bar) const { return GetStart(bar) + GetPixels(bar); }
    std::optional<int> FindBar(int place) const;

private:
    struct Part
    {
        double size = 100;
        int minimum = 1;

        int GetSurplus() const { return static_cast<int>(size - minimum); }
    };

    Part& Get(int index) { return m_parts.at(static_cast<std::size_t>(index)); }
    const Part& Get(int index) const { return m_parts.at(static_cast<std::size_t>(index)); }
    int GetLengthOfBars() const;
    void Scale(double length);
    void MeetMinima();

    std::vector<Part> m_parts;
    int m_barSize = 0;
};
