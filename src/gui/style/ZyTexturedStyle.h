#pragma once

#include "core/text/ZyString.h"
#include "gui/style/ZyBaseStyle.h"
#include "gui/style/ZyStyleFiles.h"

struct ZyCaptionTextures;
struct ZyControlTextures;

/// The style that users see: every control is painted from the textures of a style file.
///
/// ZyStartStyle makes the one that all windows share.
class ZyTexturedStyle final : public ZyBaseStyle
{
public:
    /// The embedded style as it was designed, whatever files and settings the user has.
    ZyTexturedStyle();
    /// The style of stored settings. When its file is broken, the default file takes its place, then the embedded
    /// style.
    explicit ZyTexturedStyle(const ZyXMLItem& settings);
    /// The style of a file, with that file's own settings. Throws when it is broken.
    explicit ZyTexturedStyle(ZyStream& stream);
    ~ZyTexturedStyle() override;

    /// One of ZyStyleFiles::GetNames.
    const ZyString& GetStyleName() const { return m_name; }
    /// Changes to another style, and keeps colours and size factors. Throws when its file is missing or broken.
    void SelectStyle(const ZyString& name);

    std::function<void()> RememberState() override;
    void StoreSettings(ZyXMLItem& item) const override;
    /// A style's name that has no file stands for the default style, unless it is the present one.
    void LoadSettings(const ZyXMLItem& item) override;

    int GetCaptionHeight(const ZyControl& control) const override;
    ZyRect GetClientRect(const ZyControl& control) const override;
    bool IsInCaption(const ZyControl& control, ZyPoint point) const override;
    ZySize GetHeaderSize(const ZyControl& control) const override;
    void AttachToControl(ZyControl& control) const override;
    /// Where the textures of the window, or of the menu that fills it, are transparent, there is no window.
    ZyAlphaMask CreateWindowShape(const ZyControl& window) const override;

    ZyRect MoveContentWhenPressed(const ZyControl& control, const ZyRect& content) const override;
    ZyScrollBarMeasures GetScrollBarMeasures(const ZyControl& bar) const override;
    ZyTrackerMeasures GetTrackerMeasures() const override;

    void DrawControlBackground(const ZyControl& control, ZyDrawer& drawer) const override;
    void DrawFocus(const ZyControl& control, ZyDrawer& drawer) const override;
    void DrawCheckIcon(ZyDrawer& drawer, ZyCheckBoxState state, const ZyRect& rect) const override;
    void DrawItemBackground(const ZyControl& control, ZyDrawer& drawer, const ZyRect& rect,
                            ZyItemState item) const override;
    void DrawTab(ZyDrawer& drawer, const ZyRect& rect, bool isSelected) const override;
    void DrawMenuBarItem(ZyDrawer& drawer, const ZyRect& rect, bool isOpen, bool isEnabled) const override;
    void DrawSplitter(ZyDrawer& drawer, const ZyRect& rect, ZyAxis along, bool isPressed) const override;

private:
    void LoadTextures(ZyStyleSource& source, ZyStyleValues& values) override;
    ZySize GetBorderSize(ZyControlType type) const override;
    TreeLook GetTreeLook(ZyDrawState state) const override;

    /// With the user's settings, or with those of an item. Failures name the style's file.
    template <typename Settings>
    void LoadStyle(const ZyString& name, const Settings& settings);

    /// Null for a control without a caption.
    const ZyCaptionTextures* GetCaptionTextures(const ZyControl& control) const;
    void DrawFrame(const ZyControl& control, ZyDrawer& drawer) const;
    void PaintCaptionText(const ZyControl& control, ZyDrawer& drawer, const ZyCaptionTextures& caption) const;

    std::unique_ptr<const ZyControlTextures> m_textures;
    ZyString m_name = ZyStyleFiles::defaultName;
};
