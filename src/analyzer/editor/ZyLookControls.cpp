/*
 * Creates a colour button bound to the track's look, so that picking a colour counts as an edit of
 * the track.
 */
#include "analyzer/editor/ZyLookControls.h"

#include "colors/ZyColorButton.h"

ZyControl& ZyAddColorButton(ZyControl& parent, ZyTrackList& tracks, const std::shared_ptr<ZyTrack>& track)
{
    auto& button =
        parent.AddChild<ZyColorSelectButton>("Color", ZyBindLook<ZyColor>(tracks, track, &ZyTrackLook::color));
    button.SetStoresState(false); // The colour belongs to the project.
    return button;
}
