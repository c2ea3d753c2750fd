#pragma once

#include "core/text/ZyString.h"
#include "drawing/ZyBitmap.h"

#include <map>
#include <set>

/// The pictures of one manual, in the folder "images" beside it.
///
/// That folder may be anybody's. A hidden list in it names the files that belong to this manual; only those are ever
/// replaced or removed.
class ZyManualPictures
{
public:
    enum class Folder
    {
        Images,
        Controls ///< "images/controls"
    };

    explicit ZyManualPictures(const ZyString& manualPath);

    /// Returns the picture's address as seen from the manual. A name that is taken gets a number.
    ZyString Add(ZyBitmap picture, const ZyString& name, Folder folder);

    /// Puts what was added in place of the pictures of the run before. Throws when it can't.
    void Write() const;

private:
    ZyString GetPath(const ZyString& file) const { return m_folder + "/" + file; }
    bool IsFree(const ZyString& file) const;
    void ReadList();
    void WriteList() const;

    // Files are named from the folder on.
    const ZyString m_folder, m_list;
    std::set<ZyString> m_earlier;
    std::map<ZyString, ZyBitmap> m_pictures;
};
