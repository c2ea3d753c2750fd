#include "graphs/ZyGraph.h"

#include "drawing/ZyDrawer.h"
#include "graphs/ZyGraphEditor.h"

ZyGraph::~ZyGraph()
{
    if (m_editor)
        m_editor->RemoveGraph(*this);
}

ZyColor ZyGraph::GetColor(const ZyDrawer& drawer) const
{
    ZyColor result = color.alpha != 0 ? color : drawer.GetStdColor(colorIndex);
    result.alpha = static_cast<std::uint8_t>(std::clamp(result.alpha * opacity, 1.0f, 255.0f));
    return result;
}

ZyGraphMapping ZyGraph::GetMapping(const ZyGraphEditor& editor) const { return editor.Map(GetRanges()); }

void ZyGraph::Invalidate()
{
    if (m_layer)
        m_layer->Invalidate();
    else if (m_editor)
        m_editor->InvalidateRect(m_editor->GetOverlayRect());
}
