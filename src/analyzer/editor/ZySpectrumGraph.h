#pragma once

#include "analyzer/editor/ZyCurvesGraph.h"

/// Each track's spectrum as a line in its colour, thick and filled as its look says. Earlier tracks lie on top.
class ZySpectrumGraph final : public ZyCurvesGraph
{
public:
    void Draw(ZyGraphEditor& editor, ZyDrawer& drawer) override;
};
