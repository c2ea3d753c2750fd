#pragma once

#include "analyzer/editor/ZyCurvesGraph.h"

/// Each track's spectrum as a line in its colour, thick and filled as its look says. Earlier tracks lie on top.
class ZySpectrumGraph final : public ZyCurvesGraph
{
public:
    void Draw(ZyGraphEditor& editor, ZyDrawer& drawer) override;

private:
    /// Of the shown tracks. Their memory is kept: on a large screen, getting it anew takes longer than filling it.
    std::vector<std::vector<double>> m_rows;
};
