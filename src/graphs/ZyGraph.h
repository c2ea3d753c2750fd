#pragma once

#include "core/ZyColor.h"
#include "core/threads/ZyEventTarget.h"
#include "drawing/ZyStyleItems.h"
#include "graphs/ZyGraphMapping.h"
#include "gui/base/ZyControlType.h"
#include "gui/base/ZyInputEvents.h"

#include <optional>

class ZyAxisRenderer;
class ZyControl;
class ZyDrawer;
class ZyGraphEditor;
class ZyXMLItem;
struct ZyHelpDescription;

/// One set of data in a ZyGraphEditor: it draws into the editor's plot, and may let the user change the data there.
///
/// Belongs to the GUI thread. Whoever shows it owns it; it lies in one editor at a time, and either may end first.
/// Points are in the editor's coordinates.
class ZyGraph : public ZyEventTarget
{
public:
    ~ZyGraph() override;

    // Invalidate shows a change of these.
    bool isVisible = true;
    bool isEditable = true; ///< It is asked about the mouse and the keys while it is visible.
    bool isOnTop = false;   ///< Drawn after the graphs that are not.
    /// Set before it is added: it can then be drawn again without the others. It lies above all that have none.
    bool hasOwnLayer = false;
    ZyStdColor colorIndex = ZyStdColor::Shape;
    ZyColor color; ///< Takes the place of the style's, unless it is transparent.
    float opacity = 1;

    /// The colour to draw in; never quite transparent.
    ZyColor GetColor(const ZyDrawer& drawer) const;
    /// The values at the edges of the plot while it is not zoomed.
    virtual ZyGraphRanges GetRanges() const { return {}; }
    ZyGraphMapping GetMapping(const ZyGraphEditor& editor) const;

    ZyGraphEditor* GetEditor() const { return m_editor; } ///< Null while it lies in none.
    /// Has the graph drawn again.
    void Invalidate();

    /// Where an editor has a scale. The one on the right is its secondary axis.
    enum class Side
    {
        Below,
        Left,
        Right
    };
    /// Asked whenever the editor paints itself: labels in units of the graph's own, which take the place of the axis's.
    /// Null leaves them to the next graph.
    virtual const ZyAxisRenderer* GetLabels(Side) { return nullptr; }

    /// The graph was added, or the editor's plot, view or style may have changed.
    virtual void Prepare(ZyGraphEditor&) {}
    virtual void Draw(ZyGraphEditor&, ZyDrawer&) {}

    // As in ZyControl: true ends an event's way. Moves come whether or not a button is held.
    virtual bool OnPress(ZyGraphEditor&, const ZyMouseEvent&) { return false; }
    virtual bool OnDoublePress(ZyGraphEditor&, const ZyMouseEvent&) { return false; }
    virtual bool OnMouseMove(ZyGraphEditor&, const ZyMouseEvent&) { return false; }
    virtual void OnMouseLeave(ZyGraphEditor&) {}
    virtual bool OnRelease(ZyGraphEditor&, const ZyMouseEvent&) { return false; }
    virtual void OnCaptureLost(ZyGraphEditor&) {}
    virtual bool OnWheel(ZyGraphEditor&, const ZyWheelEvent&) { return false; }
    virtual bool OnKeyDown(ZyGraphEditor&, const ZyKeyEvent&) { return false; }
    /// Nothing leaves the choice to others.
    virtual std::optional<ZyStdCursor> GetCursor(const ZyGraphEditor&, ZyPoint) const { return std::nullopt; }

    /// Adds how the graph is used to the editor's help.
    virtual void GetHelpText(ZyHelpDescription&) const {}
    /// Its part of the editor's state. False when there was nothing to store.
    virtual bool StoreToXml(ZyXMLItem&) const { return false; }
    virtual void LoadFromXml(const ZyXMLItem&) {}

private:
    friend ZyGraphEditor;
    class ZyOverlayPainter;

    ZyGraphEditor* m_editor = nullptr;
    ZyControl* m_layer = nullptr; ///< A child of the editor.
};
