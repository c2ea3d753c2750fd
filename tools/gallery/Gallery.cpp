#include "gallery/Gallery.h"

#include "gui/base/ZyLayoutClient.h"
#include "gui/base/ZyLayoutCorner.h"
#include "gui/base/ZyLayoutGrid.h"
#include "gui/base/ZyLayoutOccupyBorder.h"
#include "gui/base/ZyLayoutSide.h"
#include "gui/base/ZyLayoutSwitch.h"
#include "gui/base/ZyWindow.h"

namespace
{
using Side = ZyLayoutSide::Side;

/// Builds the gallery piece by piece.
class Builder
{
public:
    explicit Builder(ZyGalleryLog log) : m_log(std::move(log)) {}

    void Fill(ZyControl& root) const
    {
        AddButtons(root);
        AddStatus(root);
        AddPointers(root);
        ZyLayout& panels = root.AddLayout<ZyLayoutClient>(ZyAxis::X);
        AddGrid(AddPanel(root, panels, "Grid"));
        ZyControl& column = AddArea(root, panels);
        ZyLayout& rows = column.AddLayout<ZyLayoutClient>(ZyAxis::Y);
        AddCorners(AddPanel(column, rows, "Corners"));
        AddPages(AddPanel(column, rows, "Pages"));
        AddMouseTargets(AddPanel(column, rows, "Mouse"));
    }

private:
    static ZyControl& AddArea(ZyControl& parent, ZyLayout& layout)
    {
        ZyControl& area = parent.AddChild<ZyControl>();
        area.SetControlType(ZyControlType::Empty);
        area.SetTabStop(false);
        layout.AddControl(area);
        return area;
    }

    static ZyControl& AddPanel(ZyControl& parent, ZyLayout& layout, const char* caption)
    {
        ZyControl& panel = parent.AddChild<ZyControl>(caption);
        panel.SetControlType(ZyControlType::Panel);
        panel.SetCaption(caption);
        panel.SetTabStop(false);
        layout.AddControl(panel);
        return panel;
    }

    ZyGalleryButton& AddButton(ZyControl& parent, ZyLayout& layout, const ZyString& name,
                               std::function<void()> action = {}) const
    {
        ZyGalleryButton& button = parent.AddChild<ZyGalleryButton>(name, m_log, std::move(action));
        layout.AddControl(button);
        return button;
    }

    template <typename T, typename... Arguments>
    T& Add(ZyControl& parent, ZyLayout& layout, Arguments&&... arguments) const
    {
        T& control = parent.AddChild<T>(std::forward<Arguments>(arguments)..., m_log);
        layout.AddControl(control);
        return control;
    }

    void AddButtons(ZyControl& root) const
    {
        ZyLayout& row = root.AddLayout<ZyLayoutSide>(Side::Top);
        for (const char* name : {"One", "Two", "Three"})
            AddButton(root, row, name);
        ZyControl* owner = &root;
        AddButton(root, row, "Dialog", [*this, owner] { AskInDialog(*owner); });
        ZyControl& menu = AddButton(root, row, "Menu");
        menu.OnClick.Connect(menu, [*this, &menu](const ZyOnClickParams&) { OpenMenu(menu); });
        Add<ZyGalleryEdit>(root, row, "Edit").GetPlacement().ratio.x = 300;

        root.OnKeyboardShortcut.Connect({'S', ZySystemEvent::Control}, root,
                                        [log = m_log](const ZyOnKeyboardShortcutParams&) { log("Ctrl+S"); });
    }

    void AddStatus(ZyControl& root) const
    {
        ZyLayout& row = root.AddLayout<ZyLayoutSide>(Side::Bottom);
        Add<ZyGalleryClock>(root, row, "Clock");
        Add<ZyGalleryMeter>(root, row, "Meter").GetPlacement().ratio.x = 500;
    }

    void AddPointers(ZyControl& root) const
    {
        constexpr struct
        {
            const char* name;
            ZyStdCursor cursor;
        } pointers[] = {
            {"Arrow", ZyStdCursor::Arrow},   {"Wait", ZyStdCursor::Wait},    {"Cross", ZyStdCursor::Cross},
            {"Text", ZyStdCursor::IBeam},    {"Link", ZyStdCursor::Link},    {"No", ZyStdCursor::No},
            {"Move", ZyStdCursor::Move},     {"Size", ZyStdCursor::Size},    {"Height", ZyStdCursor::ArrowUD},
            {"Width", ZyStdCursor::ArrowLR}, {"Hidden", ZyStdCursor::Hollow}};
        ZyLayout& column = root.AddLayout<ZyLayoutSide>(Side::Left);
        for (const auto& [name, cursor] : pointers)
            Add<ZyGalleryPointer>(root, column, name, cursor);
    }

    void AddGrid(ZyControl& panel) const
    {
        auto& grid = panel.AddLayout<ZyLayoutGrid>(3);
        grid.SetVerticalFill(true);
        const auto add = [&](const char* name, int columns, int rows, ZySize ratio) {
            ZyPlacement& placement = AddButton(panel, grid, name).GetPlacement();
            placement.columns = columns;
            placement.rows = rows;
            placement.ratio = ratio;
            grid.SkipCells(columns - 1);
        };
        add("1:1", 1, 1, {100, 100});
        add("2:1", 1, 1, {200, 100});
        add("fixed", 1, 1, {0, 100});
        grid.AppendRow();
        add("two columns", 2, 1, {100, 200});
        add("tall", 1, 1, {0, 200});
        grid.AppendRow();
        grid.SkipCells();
        add("behind a gap", 2, 1, {100, 100});
    }

    void AddCorners(ZyControl& panel) const
    {
        using Corner = ZyLayoutCorner::Corner;
        auto& frame = panel.AddLayout<ZyLayoutCorner>();
        constexpr struct
        {
            const char* name;
            Corner corner;
        } corners[] = {{"left top", Corner::LeftTop},
                       {"right top", Corner::RightTop},
                       {"left bottom", Corner::LeftBottom},
                       {"right bottom", Corner::RightBottom}};
        for (const auto& [name, corner] : corners)
            frame.SetCorner(corner, panel.AddChild<ZyGalleryButton>(name, m_log));
        AddButton(panel, frame.GetTop(), "top");
        AddButton(panel, frame.GetBottom(), "bottom");
        panel.AddLayout<ZyLayoutOccupyBorder>(ZySize{8, 4}, ZySize{8, 4});
        AddButton(panel, panel.AddLayout<ZyLayoutClient>(ZyAxis::X), "centre");
    }

    /// Each page hides itself when it is clicked, so that the next one shows.
    void AddPages(ZyControl& panel) const
    {
        auto& pages = panel.AddLayout<ZyLayoutSwitch>();
        std::vector<ZyControl*> all;
        for (const char* name : {"first page", "second page", "third page"})
            all.push_back(&AddButton(panel, pages, name));
        for (std::size_t page = 0; page < all.size(); ++page)
        {
            all[page]->Show(page == 0);
            const ZyWeakPointer next(all[(page + 1) % all.size()]);
            all[page]->OnClick.Connect(*all[page], [&now = *all[page], next](const ZyOnClickParams&) {
                if (next)
                    next->Show(true);
                now.Show(false);
            });
        }
    }

    void AddMouseTargets(ZyControl& panel) const
    {
        ZyLayout& row = panel.AddLayout<ZyLayoutClient>(ZyAxis::X);
        for (ZyControl* target : std::initializer_list<ZyControl*>{&Add<ZyGalleryPad>(panel, row, "Pad"),
                                                                   &Add<ZyGalleryDropTarget>(panel, row, "Files")})
            target->SetMinimalClientSize({100, 60});
    }

    void AskInDialog(ZyControl& owner) const
    {
        ZyWindow dialog("Question", ZyWindow::Kind::Dialog);
        dialog.SetCaption("Keep the changes?");
        ZyLayout& edits = dialog.AddLayout<ZyLayoutSide>(Side::Top);
        Add<ZyGalleryEdit>(dialog, edits, "Reason");
        ZyLayout& answers = dialog.AddLayout<ZyLayoutClient>(ZyAxis::X);
        AddButton(dialog, answers, "Yes", [&dialog] { dialog.Close(ZyModalValue::Yes); });
        AddButton(dialog, answers, "No", [&dialog] { dialog.Close(ZyModalValue::No); });
        m_log("Dialog answered " + ZyString::FromInteger(static_cast<int>(dialog.ShowModal(&owner))));
    }

    void OpenMenu(ZyControl& button) const
    {
        ZyWindow menu("Popup", ZyWindow::Kind::Popup);
        menu.SetSavesState(false);
        ZyLayout& items = menu.AddLayout<ZyLayoutClient>(ZyAxis::Y);
        int result = 10;
        for (const char* name : {"Cut", "Copy", "Paste"})
            AddButton(menu, items, name, [&menu, answer = result++] { menu.Close(ZyModalValue{answer}); });
        menu.MoveToFitScreen(button.ToScreen({0, button.GetSize().y}));
        m_log("Menu answered " + ZyString::FromInteger(static_cast<int>(menu.ShowModal(&button))));
    }

    ZyGalleryLog m_log;
};
} // namespace

void FillGallery(ZyControl& root, const ZyGalleryLog& log) { Builder(log).Fill(root); }
