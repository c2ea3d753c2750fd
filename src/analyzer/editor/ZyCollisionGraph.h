#pragma once

#include "analyzer/editor/ZyCurvesGraph.h"

/// Each track's spectrum as a strip in its colour, the louder the more opaque. The last strip lights up where at least
/// two of them are loud.
class ZyCollisionGraph final : public ZyCurvesGraph
{
public:
    ZyCollisionGraph() { colorIndex = ZyStdColor::Light; }

    void Draw(ZyGraphEditor& editor, ZyDrawer& drawer) override;

private:
    void OnCurvesChanged() override;
    void OnColumnsChanged() override;

    Shape m_collisions;
};
