#pragma once

#include "gui/base/ZyControlContent.h"
#include "io/values/ZyValueRef.h"

#include <array>

class ZyCheckBox;

/// Makes radio buttons of check boxes: the one that changes is on, and all others are off.
///
/// The boxes keep the group alive; this object is needed only to add them.
class ZyCheckBoxGroup
{
public:
    /// The box is switched off when another one is on already.
    void Add(ZyCheckBox& box);
    ZyCheckBox* GetCurrent() const; ///< Null while none is on.

private:
    friend ZyCheckBox;
    using Boxes = std::vector<ZyWeakPointer<ZyCheckBox>>;

    void Choose(const ZyCheckBox& chosen) const;

    std::shared_ptr<Boxes> m_boxes = std::make_shared<Boxes>();
};

/// A mark in front of a caption. A press of the left mouse button or of Enter changes it and posts OnNotify.
class ZyCheckBox : public ZyControlContent
{
public:
    /// The state may be a variable of the owner's, also a bool: `ZyCheckBox("fill", "Fill", &isFilled)`.
    explicit ZyCheckBox(ZyString name = {}, ZyContentData content = ZyString(), ZyValueRef<ZyCheckBoxState> state = {});

    ZyCheckBoxState GetState() const;
    bool IsChecked() const { return GetState() == ZyCheckBoxState::On; }
    /// Posts nothing. In a group, any change leaves this box on.
    void SetState(ZyCheckBoxState state);
    void SetCheck(bool isOn) { SetState(isOn ? ZyCheckBoxState::On : ZyCheckBoxState::Off); }
    /// Changes no variable, so that the boxes of a group can go from one owner's to another's.
    void BindState(ZyValueRef<ZyCheckBoxState> state);
    void Toggle(); ///< As if the user had.

    /// Lets the user go from off over on to grayed.
    void SetThreeState(bool isThreeState) { m_isThreeState = isThreeState; }
    /// In place of the style's mark. The picture must outlive the box; null brings the mark back.
    void SetStateImage(ZyCheckBoxState state, const ZyBitmap* picture, std::uint8_t opacity = 255);

    ZyCheckMark GetCheckMark() const override;
    ZySize ComputeMinimalSize() override;
    void LoadFromXml(const ZyXMLItem& item) override;
    void LoadState(const ZyXMLItem& state) override;
    bool StoreState(ZyXMLItem& state) const override;

protected:
    void AdjustMargins(ZyRect& client, ZyRect& layout) override;
    bool OnPress(const ZyMouseEvent& event) override;
    bool OnKeyDown(const ZyKeyEvent& event) override;
    ZyStdCursor GetCursor(ZyPoint, const ZyCursor*&) const override { return ZyStdCursor::Link; }

private:
    friend ZyCheckBoxGroup;

    struct Image
    {
        const ZyBitmap* picture = nullptr;
        std::uint8_t opacity = 255;
    };

    bool SetOwnState(ZyCheckBoxState state);
    int GetMarkWidth() const;

    ZyValueRef<ZyCheckBoxState> m_state;
    ZyCheckBoxState m_defaultState;
    std::optional<ZyCheckBoxGroup> m_group;
    std::array<Image, 3> m_images;
    bool m_isThreeState = false;
};

/// A check box with a bold title and a line that explains it, or more where a screen is too narrow for one. Both texts
/// are markup.
class ZyCheckBoxWithInfo final : public ZyCheckBox
{
public:
    ZyCheckBoxWithInfo(ZyString name, const ZyString& title, const ZyString& info,
                       ZyValueRef<ZyCheckBoxState> state = {});

    ZySize ComputeMinimalSize() override;

protected:
    void UpdatePlacement() override;

private:
    int m_height = 0; ///< That the content needs at the width that it has.
};
