#pragma once

#include "common/files/vn_file.h"
#include "common/timeline/records.h"

// A stored time line, as far as desk and mapper share its form: the element "VNTimeLines" with tracks, blocks and
// markers. `io` reads or writes one attribute: io(name, value), io(name, value, lowest, highest), io.Time(name, value),
// io.Optional(name, text), io.Media(name, path, isUsed). `own(track, block)` does the same with what only the program
// knows of its blocks, while the block's element is the current one.

/// Where the programs differ.
struct TimeLineFormat {
    const char *playLength, *playFrom;
    int lastKind;  // of a track
};

constexpr int kWholeView = 1000;  // per mille

template <class Io, class TimeLine>
void ForTimeLineOptions(const Io &io, TimeLine &timeLine, const TimeLineFormat &format) {
    io.Time("VNTLCurTime", timeLine.currentTime);
    io(format.playLength, timeLine.playLength);
    io("VNTLLoop", timeLine.loop);
    io(format.playFrom, timeLine.playFrom);
    io("VNTLKeepPlaying", timeLine.keepPlaying);
    io("VNTLLock", timeLine.lock);
    io("VNTLLockMarker", timeLine.lockMarker);
    io("VNTLMoveMarker", timeLine.moveMarker);
}

template <class Io, class Track>
void ForTrack(const Io &io, Track &track, const TimeLineFormat &format) {
    io("VNName", track.name);
    io("Type", track.kind, kSceneTrack, format.lastKind);
    if (!track.IsMedia()) {
        return;
    }
    io("VNTLSound", track.sound);
    io("VNTLWave", track.wave);
    io("VNTLDisplay", track.display, 0, 2);
}

template <class Io, class Block>
void ForBlock(const Io &io, Block &block, bool isMedia) {
    io.Time("VNTBStart", block.start);
    io.Time("VNTBStop", block.stop);
    io.Time("VNTBLen", block.length);
    if (Io::kReads || block.isOff) {
        io("VNTBOff", block.isOff);
    }
    if (!isMedia) {
        return;
    }
    io.Media("VNTBFile", block.media.file, true);
    io.Time("VNTBMediaLen", block.media.length);
    io("VNTBMediaLoop", block.media.loop);
    io("VNTBStereo", block.media.stereo);
    io("VNTBFilter", block.media.filter);
    io("VNTBFc", block.media.filterWidth, 0, kHighestFilter);
    io("VNTBFz", block.media.filterShift, 0, kHighestFilter);
}

template <class Io, class Marker>
void ForMarker(const Io &io, Marker &marker) {
    io.Time("VNTMTime", marker.time);
    io.Optional("VNTMName", marker.name);
    io("VNTMPause", marker.pause);
}

/// Adds the time line to the current element, and comes back to it. Returns the new one.
template <class Io, class TimeLine, class Own>
ElementRef WriteTimeLine(const Io &io, const TimeLine &timeLine, const TimeLineFormat &format, Own own) {
    CVNFile &file = io.file;
    const ElementRef parent = file.CurrentElement();
    const auto addList = [&file](ElementRef owner, const char *name, size_t count) {
        const ElementRef list = file.AddElement(owner, name);
        file.WriteInt("VNNumber", int(count));
        return list;
    };
    const ElementRef element = addList(parent, "VNTimeLines", timeLine.tracks.size());
    io("VNTName", timeLine.name);
    io.Time("VNTLen", timeLine.length);
    file.WriteIntList("VNTLZoomPos", {timeLine.viewStart, timeLine.viewWidth});
    ForTimeLineOptions(io, timeLine, format);
    for (const auto &track : timeLine.tracks) {
        const ElementRef trackElement = file.AddElement(element, "VNTimeLine");
        ForTrack(io, track, format);
        if (track.blocks.empty()) {
            continue;
        }
        const ElementRef blocks = addList(trackElement, "VNTimeBlocks", track.blocks.size());
        for (const auto &block : track.blocks) {
            file.AddElement(blocks, "VNTimeBlock");
            ForBlock(io, block, track.IsMedia());
            own(track, block);
        }
    }
    if (!timeLine.markers.empty()) {
        const ElementRef markers = addList(element, "VNTimeMarkers", timeLine.markers.size());
        for (const CTimeMarkerData &marker : timeLine.markers) {
            file.AddElement(markers, "VNTimeMarker");
            ForMarker(io, marker);
            marker.triggers.Save(file);
        }
    }
    file.GoTo(parent);
    return element;
}

/// Reads the current element into a new time line. `withOptions`: also how its window showed and played it, which an
/// import leaves out.
template <class Io, class TimeLine, class Own>
void ReadTimeLine(const Io &io, TimeLine &timeLine, const TimeLineFormat &format, bool withOptions, Own own) {
    CVNFile &file = io.file;
    io("VNTName", timeLine.name);
    io.Time("VNTLen", timeLine.length);
    timeLine.loadedLength = timeLine.length;
    if (withOptions) {
        ForTimeLineOptions(io, timeLine, format);
        QVector<int> view;
        file.ReadIntList("VNTLZoomPos", view);
        if (view.size() == 2 && view[0] >= 0 && view[0] <= kWholeView && view[1] >= 0 && view[1] <= kWholeView) {
            timeLine.viewStart = view[0];
            timeLine.viewWidth = view[1];
        }
    }
    ForEachElement(file, "VNTimeLine", [&] {
        auto &track = timeLine.tracks.emplace_back();
        ForTrack(io, track, format);
        if (!file.SelectElement("VNTimeBlocks")) {
            return;
        }
        ForEachElement(file, "VNTimeBlock", [&] {
            auto &block = track.blocks.emplace_back();
            ForBlock(io, block, track.IsMedia());
            own(track, block);
        });
        file.SelectElement("..");
    });
    if (!file.SelectElement("VNTimeMarkers")) {
        return;
    }
    ForEachElement(file, "VNTimeMarker", [&] {
        CTimeMarkerData &marker = timeLine.markers.emplace_back();
        ForMarker(io, marker);
        marker.triggers.Load(file);
    });
    file.SelectElement("..");
}
