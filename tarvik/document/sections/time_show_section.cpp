#include "tarvik/document/sections/time_show_section.h"

#include <algorithm>
#include <iterator>

#include "common/files/attributes.h"
#include "common/timeline/time_line_section.h"
#include "tarvik/document/show_content.h"
#include "tarvik/document/tarvik_file.h"
#include "tarvik/model/pages/page.h"

namespace {

constexpr char kSection[] = "VNTimeShow";
constexpr char kTimeLine[] = "VNTimeLines";  // of older files: the section itself, with one time line
constexpr TimeLineFormat kFormat{"VNTLPlayLen", "VNTLPlayFrom", kVideoTrack};

template <class Io, class Set>
void ForAttributes(const Io &io, Set &set) {
    io("VNTLCurTab", set.currentTab, 0);
    io("VNTLVisible", set.visible);
    io("VNTLOnTop", set.onTop);
    io("VNTLMaximized", set.maximized);
    if (Io::kReads || set.playing) {
        io("VNTLPlaying", set.playing);
    }
}

void WriteScene(CTarvikFile &file, const CTimeBlockData &block) {
    const bool plays = block.page && block.scene;
    file.WriteInt("VNTBPage", plays ? block.page->pageIndex : -1);
    file.WriteInt("VNTBScene", plays ? block.scene->pagePosition : -1);
}

void ReadScene(const CTarvikFile &file, CTimeBlockData &block, const ShowContent &content) {
    int page = -1, scene = -1;
    file.ReadInt("VNTBPage", page);
    file.ReadInt("VNTBScene", scene);
    CPage *found = content.pages.At(page);
    block.scene = found ? found->scenes.At(scene) : nullptr;
    block.page = block.scene ? found : nullptr;
}

std::vector<CTimeLineData> ReadTimeLines(CTarvikFile &file, const ShowContent &content, bool withOptions) {
    std::vector<CTimeLineData> timeLines;
    const auto read = [&] {
        ReadTimeLine(AttributeReader{file}, timeLines.emplace_back(), kFormat, withOptions,
                     [&](const CTimeLineTrack &track, CTimeBlockData &block) {
                         if (!track.IsMedia()) {
                             ReadScene(file, block, content);
                         }
                     });
    };
    if (file.SelectSection(kSection)) {
        ForEachElement(file, kTimeLine, read);
    } else if (file.SelectSection(kTimeLine)) {
        read();
    }
    return timeLines;
}

/// Puts what the other time line holds behind the end of this one.
void Append(CTimeLineData &timeLine, CTimeLineData &other) {
    const int offset = timeLine.length;
    const auto shift = [offset](int &time) { time = std::min(time + offset, kLongestTime); };
    for (CTimeLineTrack &track : other.tracks) {
        for (CTimeBlockData &block : track.blocks) {
            shift(block.start);
            if (block.stop > 0) {  // else it has no end
                shift(block.stop);
            }
        }
    }
    for (CTimeMarkerData &marker : other.markers) {
        shift(marker.time);
    }
    timeLine.name = other.name;
    shift(other.length);
    timeLine.length = timeLine.loadedLength = other.length;
    std::move(other.tracks.begin(), other.tracks.end(), std::back_inserter(timeLine.tracks));
    std::move(other.markers.begin(), other.markers.end(), std::back_inserter(timeLine.markers));
}

}  // namespace

void WriteTimeShow(CTarvikFile &file, const ShowContent &content) {
    const CTimeLineSet &set = content.timeLineSet;
    const AttributeWriter io{file};
    file.AddSection(kSection);
    file.WriteInt("VNNumber", int(set.timeLines.size()));
    ForAttributes(io, set);
    file.WriteRect("VNTLRcVideo", set.videoRect);
    for (const CTimeLineData &timeLine : set.timeLines) {
        WriteTimeLine(io, timeLine, kFormat, [&file](const CTimeLineTrack &track, const CTimeBlockData &block) {
            if (!track.IsMedia()) {
                WriteScene(file, block);
            }
        });
    }
}

void ReadTimeShow(CTarvikFile &file, ShowContent &content) {
    CTimeLineSet &set = content.timeLineSet;
    set.Clear();
    if (file.SelectSection(kSection)) {
        ForAttributes(AttributeReader{file}, set);
        file.ReadRect("VNTLRcVideo", set.videoRect);
    }
    set.timeLines = ReadTimeLines(file, content, true);
    if (set.timeLines.empty()) {
        set.timeLines.emplace_back();
    }
}

void ImportTimeShow(CTarvikFile &file, ShowContent &content, bool append) {
    std::vector<CTimeLineData> read = ReadTimeLines(file, content, false);
    if (read.empty()) {
        return;
    }
    CTimeLineSet &set = content.timeLineSet;
    if (!append) {
        set.Clear();
    }
    for (size_t i = 0; i < read.size(); ++i) {
        if (i < set.timeLines.size()) {
            Append(set.timeLines[i], read[i]);
        } else {
            set.timeLines.push_back(std::move(read[i]));
        }
    }
}
