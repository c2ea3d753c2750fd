#pragma once

#include "drawing/ZyBitmap.h"
#include "gui/base/ZyControl.h"
#include "gui/style/ZyGetEmbeddedStyle.h"
#include "io/ZyResourcePack.h"
#include "support/XmlItems.h"

#include <memory>

/// A style file in the making. It begins as the embedded one, so that a test says only what it is about.
class StyleDraft
{
public:
    StyleDraft()
    {
        ZyMemoryStream embedded = ZyMemoryStream::ReadFrom(ZyGetEmbeddedStyle());
        m_pack.Load(embedded);
        root.CopyFrom(m_pack.GetIndex());
    }

    /// The attributes of a piece of XML go to the root, and its elements replace their namesakes.
    StyleDraft& Change(std::string_view attributes, std::string_view elements = {})
    {
        const ZyXMLItem changes =
            ParseQuoted("<style " + std::string(attributes) + ">" + std::string(elements) + "</style>");
        for (const ZyAttribute& attribute : changes.GetAttributes())
            root.SetAttribute(attribute.name, attribute.value);
        for (const auto& element : changes.GetSubItems())
            root.GetOrAddSubItem(element->GetName()).CopyFrom(*element);
        return *this;
    }

    /// A picture of one colour, in place of any with that name.
    StyleDraft& AddPicture(const ZyString& name, ZySize size, ZyColor color)
    {
        return AddPicture(name, size, [color](int, int) { return color; });
    }

    /// The function gives the colour of a column and a row; rows count from the bottom.
    StyleDraft& AddPicture(const ZyString& name, ZySize size, std::invocable<int, int> auto getColor)
    {
        std::vector<std::uint8_t> file(18);
        file[2] = 2;
        file[12] = static_cast<std::uint8_t>(size.x);
        file[13] = static_cast<std::uint8_t>(size.x >> 8);
        file[14] = static_cast<std::uint8_t>(size.y);
        file[15] = static_cast<std::uint8_t>(size.y >> 8);
        file[16] = 32;
        for (int i = 0; i < size.x * size.y; ++i)
        {
            const ZyColor color = getColor(i % size.x, i / size.x);
            file.insert(file.end(), {color.blue, color.green, color.red, color.alpha});
        }
        RemoveResource(name);
        AddResource(name, std::as_bytes(std::span(file)));
        return *this;
    }

    ZyXMLItem& AddResource(const ZyString& name, std::span<const std::byte> data)
    {
        ZyXMLItem& listed = root.GetRequiredSubItem("resources").AddSubItem("resource");
        listed.CopyFrom(m_pack.Add(name, data));
        return listed;
    }

    ZyXMLItem* FindResource(const ZyString& name)
    {
        return root.GetRequiredSubItem("resources").FindSubItemWithAttribute("resource", "id", name);
    }

    /// In all sizes.
    void RemoveResource(const ZyString& name)
    {
        for (const ZyString& size : {name, name + "@2"})
            if (ZyXMLItem* resource = FindResource(size))
                resource->GetParent()->RemoveSubItem(*resource);
    }

    /// The file, ready to be read. It lasts until the next call.
    ZyMemoryStream& Write()
    {
        m_file = std::make_unique<ZyMemoryStream>();
        m_pack.Write(*m_file, root);
        m_file->Seek(0);
        return *m_file;
    }

    ZyXMLItem root;

private:
    ZyResourcePack m_pack;
    std::unique_ptr<ZyMemoryStream> m_file;
};

/// Tells a style whatever it is set to, and has no behaviour.
struct Dummy final : ZyControl
{
    explicit Dummy(ZyControlType type, ZySize size = {100, 20})
    {
        SetControlType(type);
        SetSize(size);
    }

    ZyDrawState GetDrawState() const override { return state; }
    ZyValueSpan GetValueSpan() const override { return span; }
    ZyCheckMark GetCheckMark() const override { return mark; }
    ZyThumb GetThumb() const override { return thumb; }

    ZyDrawState state;
    ZyValueSpan span;
    ZyCheckMark mark;
    ZyThumb thumb;
};
