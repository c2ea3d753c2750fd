#pragma once

#include "analyzer/ZyTrackList.h"
#include "gui/controls/ZyStatic.h"
#include "io/values/ZyValueRef.h"

/// A track's name. One that is too long has "…" in its middle, and moves nothing beside it.
class ZyTrackName final : public ZyStatic
{
public:
    explicit ZyTrackName(ZyString name)
        : ZyStatic(std::move(name), ZyContentData("", ZyContentData::singleLine | ZyTextEllipsis).SetBorders({0, 0}),
                   true)
    {
        SetControlType(ZyControlType::NoBackground);
    }

    ZySize ComputeMinimalSize() override { return {0, ZyStatic::ComputeMinimalSize().y}; }
    int GetTextWidth() { return ZyStatic::ComputeMinimalSize().x; }
};

/// Lets a control edit one part of a track's look, which every editor then shows. The list must outlive the result.
template <typename Value, typename Member>
ZyValueRef<Value> ZyBindLook(ZyTrackList& tracks, const std::shared_ptr<ZyTrack>& track, Member ZyTrackLook::*member)
{
    return {[track, member] { return static_cast<Value>(track->GetLook().*member); },
            [&tracks, track, member](Value value) {
                ZyTrackLook look = track->GetLook();
                look.*member = static_cast<Member>(value);
                track->SetLook(look);
                tracks.NoteEdit();
            }};
}

/// Adds the button "Color", which shows a track's colour and lets the user pick another.
ZyControl& ZyAddColorButton(ZyControl& parent, ZyTrackList& tracks, const std::shared_ptr<ZyTrack>& track);
