/*
 * Plays a looping video into the effect's image by counting the played time and asking a decoder
 * feed for the matching picture. Init joins or creates the feed, Play counts on and asks, and
 * FetchPicture waits briefly for the picture asked for last. Both hand their picture to Show,
 * which samples it only when it differs from the last one.
 */
#include "grelmo/effects/pictures/video_effect.h"

#include <QtCore/QFileInfo>

#include "common/media/video_manager.h"
#include "grelmo/effects/pictures/video_feed.h"
#include "grelmo/project/file/project_xml.h"

// Takes over the settings and the shared `firstFeed`, but neither the feed nor the playing state,
// so a copy needs Init before it plays.
CVideoEffect::CVideoEffect(const CVideoEffect &other)
    : CEffect(other),
      file(other.file),
      videoLength(other.videoLength),
      start(other.start),
      stop(other.stop),
      part(other.part),
      firstFeed(other.firstFeed) {}

EffectIcon CVideoEffect::Icon() const {
    constexpr int kFilm = 3;
    return {QStringLiteral("Effects.png"), kFilm};
}

void CVideoEffect::InitName() {
    if (name.isEmpty()) {
        name = QFileInfo(file).fileName();
    }
}

void CVideoEffect::Init(const EffectArea &area) {
    CEffect::Init(area);
    // Area 0 opens a new feed and publishes it, so it has to start before the others, which join
    // while that feed is alive.
    feed = area.index > 0 ? firstFeed->lock() : nullptr;
    if (!feed) {
        feed = std::make_shared<CVideoFeed>(file);
        *firstFeed = feed;
    }
    playedMs = 0;
    turn = 0;
    shownKey = 0;
    Play(0);
}

void CVideoEffect::Play(int elapsedMs) {
    // Clears the flag, so that one Play after PlayAhead is skipped: its time is already counted.
    if (std::exchange(hasPlayedAhead, false) || !feed) {
        return;
    }
    playedMs += elapsedMs;
    Show(feed->PictureAt({start, stop, playedMs}, ++turn));
}

void CVideoEffect::PlayAhead(int elapsedMs) {
    Play(elapsedMs);
    hasPlayedAhead = true;
}

bool CVideoEffect::FetchPicture() {
    // Without a feed the null picture counts as fetched, so nobody waits for it; Show ignores it.
    const std::optional<QImage> picture = feed ? feed->LastPicture(kShortWaitMs) : QImage();
    if (picture) {
        Show(*picture);
    }
    return picture.has_value();
}

void CVideoEffect::Show(const QImage &picture) {
    if (!picture.isNull() && std::exchange(shownKey, picture.cacheKey()) != picture.cacheKey()) {
        file = feed->FoundPath();
        part.Sample(picture, image);
    }
}

void CVideoEffect::UpdateFrame(CAvVideoManager &player) {
    if (player.GetFrame().isNull()) {
        return;
    }
    part.Sample(player.GetFrame(), image);
    // With start and stop both at 2000 ms each frame seeks back, which holds one picture.
    if (player.GetPosition() < start || player.GetPosition() >= stop) {
        player.Seek(start);
    }
}

void CVideoEffect::Load(CProjectXml &xml) {
    CEffect::Load(xml);
    xml.ReadMediaPath("VNEFile", file);
    xml.ReadClamped("VNEVideoLen", videoLength, 0, INT_MAX);
    xml.ReadClamped("VNEVideoStart", start, 0, INT_MAX);
    stop = videoLength;
    xml.ReadClamped("VNEVideoStop", stop, 0, INT_MAX);
    part.ReadXml(xml);
}

void CVideoEffect::Save(CProjectXml &xml) const {
    CEffect::Save(xml);
    xml.WriteString("VNEFile", file);
    xml.WriteInt("VNEVideoLen", videoLength);
    xml.WriteInt("VNEVideoStart", start);
    xml.WriteInt("VNEVideoStop", stop);
    part.WriteXml(xml);
}
