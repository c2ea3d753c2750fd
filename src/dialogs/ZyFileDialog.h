#pragma once

#include "dialogs/ZyDialogWindow.h"
#include "dialogs/ZyFileSelector.h"

class ZyButton;
class ZyEdit;
class ZyMenu;

/// What a ZyFileDialog asks for: {.name = "ExportPresets", .isSaving = true, .title = "Export", .filters = {...}}.
struct ZyFileRequest
{
    ZyString name; ///< Dialogs of one name come back with the same folder, filter and file.
    bool isSaving = false;
    ZyString title;
    ZyNamedStringListArray filters{}; ///< The user chooses one of them. Without any, all files are listed.
    ZyString rootPath{};              ///< Limits the dialog to what lies below it. Without, it starts in the documents.
    ZyFileSelectorOptions options{};
    bool asksBeforeOverwriting = true;
};

/// Lets the user choose a file to read, or a name to save under.
///
/// It answers Ok only for an ordinary file, never for a folder, a pipe or a device; for saving also for a new name.
class ZyFileDialog final : public ZyDialogWindow
{
public:
    explicit ZyFileDialog(ZyFileRequest request);
    ~ZyFileDialog() override;

    /// Shown once more, it lists what the folder holds by then.
    ZyModalValue ShowModal(ZyControl* owner) override;
    /// Returns when the user has answered: with the file's absolute path, or nothing. The owner may be null.
    static std::optional<ZyString> AskForPath(ZyFileRequest request, ZyControl* owner);

    ZyString GetSelectedPath() const;
    /// For saving, without blanks around what was typed, and with a filter's only extension where that is missing.
    ZyString GetFileName() const;
    ZyString GetFolder() const { return m_selector.GetFolder(); } ///< As the user reads it, from the root on.

    // The stored state replaces what these two have set before the dialog opens, unless it is to be kept.

    /// An absolute path. An unknown one leads to its deepest existing folder.
    void GoToFolder(const ZyString& path, bool keep = false);
    void SetFileName(const ZyString& name, bool keep = false);

    ZyFileSelector& GetSelector() const { return m_selector; }
    /// For the caller's own controls, above the buttons. Their state is stored with the dialog's.
    ZyControl& GetCustomPanel() const { return *m_customPanel; }

    void LoadState(const ZyXMLItem& state) override;
    bool StoreState(ZyXMLItem& state) const override;

private:
    int GetSpareHeight() const override;
    void SetUpPathRow();
    void SetUpSelector();
    void AddFileNameRow();
    void AddFilterButton();
    void AddButtons();
    ZyLayout& AddBottomRow();

    std::optional<ZyString> GetOnlyExtension() const;
    ZyString HideOnlyExtension(const ZyString& name) const;
    ZyNamedStringListArray GetCurrentFilter() const;
    void ApplyFilter(std::size_t index);
    void ShowFilterMenu();

    bool IsUnlimited() const { return m_firstRoot == "/"; }
    bool MayEnter(const ZyString& folder) const;
    ZyString FollowTypedPath(const ZyString& folder, const ZyString& typed) const;
    ZyString GetStoredFolder(const ZyString& path) const;
    bool GoToTypedFolder();
    void ShowCurrentFolder();
    void ShowFileName(const ZyString& name);
    void TakeSelectedFileName();
    void AcceptSelection();

    const ZyFileRequest m_request;
    ZyEdit& m_pathEdit;
    ZyFileSelector& m_selector;
    const ZyString m_firstRoot; ///< The buttons of a tree that shows everything give it others.
    ZyEdit* m_fileNameEdit = nullptr;
    ZyButton* m_filterButton = nullptr;
    ZyControl* m_customPanel = nullptr;
    std::unique_ptr<ZyMenu> m_filterMenu;
    std::size_t m_filterIndex = 0;
    ZyString m_shownFileName; ///< What the edit was given last, with the extension that it may leave out.
    bool m_keepsFolder = false, m_keepsFileName = false;
    bool m_wasShown = false;
};
