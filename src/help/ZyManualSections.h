#pragma once

#include "help/ZyManualPictures.h"

class ZyCaptionButton;
class ZyControl;
struct ZyHelpDescription;

/// What a manual says about a control and all that is visible inside it, as HTML. All pictures show the same moment.
class ZyManualSections
{
public:
    ZyManualSections(const ZyControl& root, ZyManualPictures& pictures);

    /// It bears the name of the product, whatever its help text calls it.
    static bool IsPluginEditor(const ZyControl& control);

    /// A section for each control and caption button that has a help text, and for a window.
    const ZyString& GetText() const { return m_text; }
    /// The manual of a dialog leaves that to the one of the main window.
    bool ExplainsKinds() const { return m_explainsKinds; }
    /// How each kind of control is used, by its name.
    const std::map<ZyString, ZyString>& GetKinds() const { return m_kinds; }

private:
    void Describe(const ZyControl& control);
    void AddSection(const ZyControl& control, const ZyString& info);
    void AddSection(const ZyControl& owner, const ZyCaptionButton& button);
    void AddKind(const ZyControl& control, const ZyHelpDescription& help);
    /// Returns the tag that shows it, or nothing for a control of which nothing is to be seen.
    ZyString AddPicture(const ZyControl& control, bool isLarge = false,
                        ZyManualPictures::Folder folder = ZyManualPictures::Folder::Images);
    ZyString AddPicture(ZyBitmap picture, const ZyString& name, bool isLarge = false,
                        ZyManualPictures::Folder folder = ZyManualPictures::Folder::Images);

    ZyManualPictures& m_pictures;
    const ZyBitmap m_window;
    const bool m_explainsKinds;
    ZyString m_text;
    std::map<ZyString, ZyString> m_kinds;
};
