#pragma once

#include "common/timeline/blocks.h"

// Between a stored track and a shown line. Media blocks are the same in all programs; the others are the caller's.

/// `make(record, index)` gives the block for a record.
template <class Record, class Make>
std::unique_ptr<CTimeLine> LineFromTrack(const TrackData<Record> &track, Make make) {
    auto line = std::make_unique<CTimeLine>(track.name, track.kind);
    line->sound = track.sound;
    line->wave = track.wave;
    line->display = track.display;
    for (const Record &record : track.blocks) {
        if (track.IsMedia()) {
            line->blocks.push_back(std::make_unique<CMediaTimeBlock>(record));
        } else {
            line->blocks.push_back(make(record, int(line->blocks.size())));
        }
    }
    return line;
}

/// `make(block)` gives a record with what only the program knows of any block; times and media are added here.
template <class Record, class Make>
TrackData<Record> TrackFromLine(const CTimeLine &line, Make make) {
    TrackData<Record> track{line.name, line.kind, line.display, line.sound, line.wave, {}};
    for (const auto &block : line.blocks) {
        Record &record = track.blocks.emplace_back(make(*block));
        record.start = block->start;
        record.stop = block->stop;
        record.length = block->length;
        if (const CMediaTimeBlock *media = block->AsMedia()) {
            record.media = media->media;
        }
    }
    return track;
}
