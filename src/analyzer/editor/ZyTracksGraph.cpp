#include "analyzer/editor/ZyTracksGraph.h"

#include "graphs/ZyGraphEditor.h"

void ZyTracksGraph::Prepare(ZyGraphEditor& editor)
{
    ZyCurveColumns columns(editor.GetPlotRect().GetWidth(), editor.GetView().x.from, editor.GetView().x.to);
    if (columns == m_columns)
        return;
    m_columns = std::move(columns);
    OnColumnsChanged();
}
