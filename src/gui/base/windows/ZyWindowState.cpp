// The state that a window comes back with.

#include "core/ZyGuard.h"
#include "core/files/ZyFile.h"
#include "gui/base/ZyControlAttributes.h"
#include "gui/base/windows/ZyNativeRects.h"
#include "gui/base/windows/ZyWindow.h"
#include "gui/base/windows/ZyWindowSystem.h"
#include "io/ZyMemoryStream.h"
#include "io/ZySaveFile.h"
#include "io/ZySettingsAttributes.h"
#include "io/ZyXML.h"

#include <algorithm>

/// Empty when the window stores nothing: the next unnamed one would take the state for its own. The name comes from
/// descriptions too, and must stay inside the folder.
ZyString ZyWindow::GetStateFile() const
{
    const ZyString& folder = ZyWindowSystem::Get().GetStateFolder();
    ZyString name = GetName();
    if (!m_savesStateFile || m_isNumbered || folder.IsEmpty() || name.IsEmpty() || name[0] == u'.')
        return {};
    name.Replace(u"/", u"_");
    return ZyFile::CombinePath(folder, name + ".winstate");
}

/// A file that can't be read changes nothing.
void ZyWindow::LoadStateFile()
{
    const ZyString path = GetStateFile();
    if (path.IsEmpty() || !ZyFile::Exists(path))
        return;
    ZyGuard("ZyWindow::LoadStateFile", [&] { LoadState(ZyXML::ReadFile(path)); });
}

/// The window closes all the same when the file can't be written.
void ZyWindow::StoreStateFile() const
{
    const ZyString path = GetStateFile();
    if (path.IsEmpty())
        return;
    ZyGuard("ZyWindow::StoreStateFile", [&] {
        ZyXMLItem state("ControlState");
        StoreState(state);
        ZyMemoryStream document;
        ZyXML::Write(state, document, ZyXML::Layout::Compact);
        ZyFile::CreatePath(ZyFile::GetDirectory(path));
        ZySaveFile(path, document.GetData(), ZyDurability::Replaceable);
    });
}

void ZyWindow::LoadFromXml(const ZyXMLItem& item)
{
    constexpr ZyWindowAttributes attributes;
    const auto read = [&item](const ZyString& name, bool& flag) { flag = ZyReadLowestBit(item, name, flag); };
    read(attributes.closesOnEscape, m_closesOnEscape);
    read(attributes.centersOnScreen, m_centersOnScreen);
    read(attributes.savesStateFile, m_savesStateFile);
    read(attributes.savesPosition, m_savesPosition);
    read(attributes.savesSize, m_savesSize);
    ZyControl::LoadFromXml(item);
}

bool ZyWindow::StoreState(ZyXMLItem& state) const
{
    const ZyPoint position = m_home.value_or(GetPosition());
    // Once moved, what has opened as a fresh one is the user's choice.
    const auto [size, scale] = m_isStateRestored || m_home ? GetChosenSize() : ScaledSize{GetSize(), m_styleScale};
    const ZyRect rect = m_restoredRect.value_or(ZyRect::FromSize(position.x, position.y, size.x, size.y));
    if (m_savesPosition)
    {
        state.SetAttributeInt("windowposx", rect.x1);
        state.SetAttributeInt("windowposy", rect.y1);
    }
    if (m_savesSize && IsMaximized())
        state.SetAttribute("maximized", "1");
    else if (m_savesSize)
    {
        state.RemoveAttribute("maximized");
        state.SetAttributeInt("windowsizex", rect.GetWidth());
        state.SetAttributeInt("windowsizey", rect.GetHeight());
        state.SetAttributeInt("stylescalex", scale.x);
        state.SetAttributeInt("stylescaley", scale.y);
    }
    return ZyControl::StoreState(state) || m_savesPosition || m_savesSize;
}

void ZyWindow::LoadState(const ZyXMLItem& state)
{
    if (m_savesPosition || m_savesSize)
        LoadRect(state);
    ZyControl::LoadState(state);
    Relayout();
}

/// A window that was left maximized returns so. Restored, it lies where a fresh one would.
void ZyWindow::LoadMaximized()
{
    if (m_centersOnScreen)
        CenterOnScreen();
    Maximize();
    m_isStateRestored = IsMaximized();
}

/// Puts the window back where it was, as far as there is still a screen.
void ZyWindow::LoadRect(const ZyXMLItem& state)
{
    Measure();
    if (state.GetAttribute("maximized").ParseInteger() != 0)
        return LoadMaximized();

    // No desktop is larger; what lies beyond comes from a damaged file.
    constexpr int farthest = 1 << 20;
    const auto read = [&state](const char* name, int otherwise, int least) {
        const ZyString* text = state.FindAttribute(name);
        return text ? static_cast<int>(std::clamp<std::int64_t>(text->ParseInteger(), least, farthest)) : otherwise;
    };
    const ZyPoint position{read("windowposx", GetPosition().x, -farthest),
                           read("windowposy", GetPosition().y, -farthest)};
    const ZySize size{read("windowsizex", GetSize().x, 1), read("windowsizey", GetSize().y, 1)};
    const ZyRect stored = ZyRect::FromSize(position.x, position.y, size.x, size.y);
    const ZyPoint centre{position.x + size.x / 2, position.y + size.y / 2};
    const ZyRect area = ZyFromNative(ZyWindowSystem::Get().GetDesktop().GetWorkArea(centre.x, centre.y));
    const ZyRect around{area.x1 - area.GetWidth(), area.y1 - area.GetHeight(), area.x2 + area.GetWidth(),
                        area.y2 + area.GetHeight()};
    const ZySize scale{read("stylescalex", m_styleScale.x, 1), read("stylescaley", m_styleScale.y, 1)};
    const ZySize chosen = ZyRescale(size, scale, m_styleScale);
    // Otherwise it opens as a fresh one, until its screen is there again.
    const bool isNear = ZyIntersect(stored, around) == stored;
    if (isNear)
    {
        m_size = ZyLimitTo(area, chosen);
        m_size = GrowToMinimalSize(GetMinimalSize());
    }
    if (m_size != chosen)
    {
        m_chosenSize = {size, scale};
        m_followedSize = GetSize();
    }
    if (!state.HasAttribute("windowposx"))
        return;
    if (isNear)
    {
        // It may have been much larger when it closed.
        const ZyRect rect = ZyMoveInto(ZyMove(GetBounds(), position), area);
        SetPosition({rect.x1, rect.y1});
        m_refuge = GetPosition();
        m_isStateRestored = true;
    }
    if (GetPosition() != position)
        m_home = position;
}
