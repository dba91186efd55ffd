#include "tarvik/document/sections/time_show_section.h"

#include <algorithm>
#include <iterator>
#include <tuple>
#include <utility>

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
    if (Io::kReads || set.paused) {
        io("VNTLPaused", set.paused);
    }
    if (Io::kReads || set.isLitByHand) {
        io("VNTLByHand", set.isLitByHand);
    }
}

void WriteScene(CTarvikFile &file, const CTimeBlockData &block) {
    const bool plays = block.page && block.scene;
    file.WriteInt("VNTBPage", plays ? block.page->pageIndex : -1);
    file.WriteInt("VNTBScene", plays ? block.scene->pagePosition : -1);
    if (block.holdsAtEnd) {
        file.WriteBool("VNTBHold", true);
    }
}

void SetScene(const ShowContent &content, int page, int scene, CTimeBlockData &block) {
    CPage *const found = content.pages.At(page);
    block.scene = found ? found->scenes.At(scene) : nullptr;
    block.page = block.scene ? found : nullptr;
}

/// The scenes of another show, as this one has them: those of the same names. Where there is none, what has the same
/// numbers plays in its place.
class CImportedScenes {
public:
    CImportedScenes(CTarvikFile &file, const ShowContent &content) : content(content) {
        if (!file.SelectSection("VNPages")) {
            return;
        }
        ForEachElement(file, "VNPage", [&] {
            StoredPage &page = pages.emplace_back();
            file.ReadString("VNName", page.name);
            if (file.SelectElement("VNScenes")) {
                ForEachElement(file, "VNScene", [&] { file.ReadString("VNName", page.scenes.emplace_back()); });
                file.SelectElement("..");
            }
        });
    }

    void SetScene(int page, int scene, CTimeBlockData &block) {
        ::SetScene(content, page, scene, block);
        if (page < 0 || size_t(page) >= pages.size() || scene < 0 ||
            size_t(scene) >= pages[size_t(page)].scenes.size()) {
            return;
        }
        const StoredPage &stored = pages[size_t(page)];
        const QString &name = stored.scenes[size_t(scene)];
        int best = 0;
        for (int i = 0; i < content.pages.Count(); ++i) {
            CPage &own = *content.pages.At(i);
            for (int j = 0; j < own.scenes.Count(); ++j) {
                // Of several the one on the page of that name, then the one at the same place.
                const int likeness = 1 + 4 * (own.name == stored.name) + 2 * (i == page) + (j == scene);
                if (own.scenes.At(j)->name == name && likeness > best) {
                    best = likeness;
                    block.page = &own;
                    block.scene = own.scenes.At(j);
                }
            }
        }
        if (best == 0 && !missing.contains(name)) {
            missing << name;
        }
    }

    QStringList missing;  // that this show doesn't have by name

private:
    struct StoredPage {
        QString name;
        std::vector<QString> scenes;
    };

    const ShowContent &content;
    std::vector<StoredPage> pages;
};

/// `setScene(page, scene, block)` finds what the stored numbers mean.
template <class SetScene>
std::vector<CTimeLineData> ReadTimeLines(CTarvikFile &file, bool withOptions, SetScene setScene) {
    std::vector<CTimeLineData> timeLines;
    const auto read = [&] {
        ReadTimeLine(AttributeReader{file}, timeLines.emplace_back(), kFormat, withOptions,
                     [&](const CTimeLineTrack &track, CTimeBlockData &block) {
                         if (track.IsMedia()) {
                             return;
                         }
                         int page = -1, scene = -1;
                         file.ReadInt("VNTBPage", page);
                         file.ReadInt("VNTBScene", scene);
                         file.ReadBool("VNTBHold", block.holdsAtEnd);
                         setScene(page, scene, block);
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
void Join(CTimeLineData &timeLine, CTimeLineData &other) {
    const auto shift = [offset = timeLine.length](int &time) { time = std::min(time + offset, kLongestTime); };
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
    shift(other.length);
    timeLine.length = other.length;
    timeLine.name = other.name;
    std::move(other.tracks.begin(), other.tracks.end(), std::back_inserter(timeLine.tracks));
    std::move(other.markers.begin(), other.markers.end(), std::back_inserter(timeLine.markers));
}

/// The one that takes the place of an old time line: that of the same name, unless several have it, as new ones do;
/// else the one at the same place, if there is one.
size_t FindSuccessor(const std::vector<CTimeLineData> &before, size_t line, const std::vector<CTimeLineData> &now) {
    const auto hasName = [&name = before[line].name](const CTimeLineData &other) { return other.name == name; };
    const auto isOnlyOne = [&hasName](const std::vector<CTimeLineData> &timeLines) {
        return std::count_if(timeLines.begin(), timeLines.end(), hasName) == 1;
    };
    const bool isKnown = isOnlyOne(before) && isOnlyOne(now);
    return isKnown ? size_t(std::find_if(now.begin(), now.end(), hasName) - now.begin()) : line;
}

/// What an old marker has become on a time line, or -1: of several with its name the same one, or else the last. One
/// without a name is the one at its time, or else, `byNumber`, the same one of those without a name.
int FindMarker(const std::vector<CTimeMarkerData> &before, size_t marker, const std::vector<CTimeMarkerData> &now,
               bool byNumber) {
    const CTimeMarkerData &old = before[marker];
    const bool isNamed = !old.name.isEmpty();
    auto earlier = std::count_if(before.begin(), before.begin() + int(marker),
                                 [&old](const CTimeMarkerData &other) { return other.name == old.name; });
    int found = -1;
    for (size_t i = 0; i < now.size(); ++i) {
        if (now[i].name != old.name) {
            continue;
        }
        if (!isNamed && now[i].time == old.time) {
            return int(i);
        }
        found = earlier >= 0 ? int(i) : found;
        --earlier;
    }
    return isNamed || (byNumber && earlier < 0) ? found : -1;
}

/// Trigger buttons that went to a marker go to the same one on the new time lines, if there is one.
void FollowMarkers(const ShowContent &content, const std::vector<CTimeLineData> &before,
                   const std::vector<CTimeLineData> &now) {
    const auto findMarker = [&](size_t line, size_t marker) {
        if (line >= before.size() || marker >= before[line].markers.size()) {
            return std::pair(-1, -1);
        }
        const size_t successor = FindSuccessor(before, line, now);
        std::vector<size_t> places{successor, line};
        for (size_t i = 0; i < now.size(); ++i) {
            places.push_back(i);
        }
        for (const size_t place : places) {
            const int found = place < now.size()
                                  ? FindMarker(before[line].markers, marker, now[place].markers, place == successor)
                                  : -1;
            if (found >= 0) {
                return std::pair(int(place), found);
            }
        }
        return std::pair(-1, -1);
    };
    for (const auto &page : content.pages) {
        for (const auto &button : page->buttons) {
            std::tie(button->timeLineIndex, button->markerIndex) =
                findMarker(size_t(button->timeLineIndex), size_t(button->markerIndex));
        }
    }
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
    set.timeLines = ReadTimeLines(
        file, true, [&content](int page, int scene, CTimeBlockData &block) { SetScene(content, page, scene, block); });
    if (set.timeLines.empty()) {
        set.timeLines.emplace_back();
    }
}

QStringList ImportTimeShow(CTarvikFile &file, ShowContent &content, bool append) {
    CImportedScenes scenes(file, content);
    std::vector<CTimeLineData> read = ReadTimeLines(
        file, false, [&scenes](int page, int scene, CTimeBlockData &block) { scenes.SetScene(page, scene, block); });
    CTimeLineSet &set = content.timeLineSet;
    if (!append && !read.empty()) {
        const std::vector<CTimeLineData> before = std::move(set.timeLines);
        set.Clear();
        FollowMarkers(content, before, read);
    }
    for (size_t i = 0; i < read.size(); ++i) {
        if (i < set.timeLines.size()) {
            Join(set.timeLines[i], read[i]);
        } else {
            set.timeLines.push_back(std::move(read[i]));
        }
    }
    return scenes.missing;
}
