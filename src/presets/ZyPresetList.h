#pragma once

#include "presets/ZyPresetElements.h"

#include <functional>

/// A folder or a preset as the list held it at some time. It keeps that whole reading alive; the top folder is its
/// root.
using ZyListedItem = std::shared_ptr<const ZyXMLItem>;

/// The file with all presets of one type, which any number of instances and processes share.
///
/// Each change is made under the file's lock, on a fresh reading, and is saved whole or not at all. It takes the folder
/// or the preset from any earlier reading and finds it again; when that is gone, or is no longer what the user has
/// seen, it throws and changes nothing. A change that meets a damaged file sets it aside, and throws to say so.
///
/// Any thread that may wait for a disk.
class ZyPresetList
{
public:
    explicit ZyPresetList(ZyString type) : m_type(std::move(type)) {}

    const ZyString& GetType() const { return m_type; }
    ZyString GetPath() const;
    ZyString GetRootName() const; ///< That of a new list as a document.
    /// Whether the root is called like a list of this type. Those that a preset window of other versions has begun end
    /// in "presetspresets".
    bool IsOfThisType(const ZyXMLItem& root) const;
    /// Whether it is called like one of another type. Neither a folder names a type, nor a list that an exchange has
    /// begun.
    bool IsOfOtherType(const ZyXMLItem& root) const;

    /// The top folder. Only a missing file is empty; any other that cannot be read throws, and stays as it is. Once
    /// this list has a file, it also takes in the one that an old version left a folder higher, and renames that.
    ZyListedItem Read() const;
    /// For those who go on to change the list: it also compresses the presets, and sets a damaged file aside.
    ZyListedItem Open() const;
    /// As Open has it now. Throws when others have changed or deleted it.
    ZyListedItem ReadPreset(const ZyXMLItem& preset) const;

    // Each returns, from the list as it was saved, what it made or changed; after deleting, the folder around it.

    ZyListedItem AddPreset(const ZyXMLItem& folder, ZyXMLItem preset) const;
    ZyListedItem ReplacePreset(const ZyXMLItem& preset, ZyXMLItem replacement) const;
    ZyListedItem DeletePreset(const ZyXMLItem& preset) const;
    ZyListedItem AddFolder(const ZyXMLItem& parent, const ZyString& name) const;
    ZyListedItem RenameFolder(const ZyXMLItem& folder, const ZyString& name) const;
    ZyListedItem DeleteFolder(const ZyXMLItem& folder) const; ///< Not the top folder.

    /// Writes the folder as it is now into an archive: its element as a document.
    void ExportFolder(const ZyXMLItem& folder, const ZyString& path) const;
    /// Throws when the file has some content, but neither presets that can be taken nor folders: it would only empty
    /// the folder. ZyPresetManager also looks whether they are of its kind.
    static ZyForeignPresets ReadArchive(const ZyString& path);
    /// Replaces all that is in the folder by what is in the archive's root.
    ZyListedItem ImportFolder(const ZyXMLItem& folder, const ZyXMLItem& archive) const;

    /// Any other change. It answers the element to return, and nothing is saved when it throws. The root of a new list
    /// has no name yet: the change may give it one.
    ZyListedItem Change(const std::function<const ZyXMLItem&(ZyXMLItem& list)>& change) const;

private:
    ZyXMLItem ReadFile() const;
    void ImportLegacyPresetList() const;

    ZyString m_type;
};
