#pragma once

#include "common/effects/picture_area.h"
#include "grelmo/effects/awaited_effect.h"
#include "grelmo/effects/effect.h"

class CAvVideoManager;
class CVideoFeed;

/// A video file, or a part of its picture, that loops without sound. The copies that a scene starts for its areas share
/// one decoder.
class CVideoEffect : public CEffect, public CAwaitedEffect {
public:
    CVideoEffect() : CEffect(EffectType::Video) {}
    CVideoEffect(const CVideoEffect &other);

    EffectIcon Icon() const override;
    void InitName() override;
    void Init(const EffectArea &area) override;
    void Play(int elapsedMs) override;
    void PlayAhead(int elapsedMs) override;
    bool FetchPicture() override;
    bool HasPicture() override { return shownKey != 0; }
    void Rewind() override { playedMs = 0; }
    void Stop() override { feed.reset(); }
    bool IsTimeDriven() const override { return true; }
    void Load(CProjectXml &xml) override;
    void Save(CProjectXml &xml) const override;

    /// In place of Play, for an editor that has a player of its own: shows its picture and keeps it within the loop.
    void UpdateFrame(CAvVideoManager &player);

    QString file;         ///< follows when the file is found only in the folder "Media"
    int videoLength = 0;  ///< ms, as the editor measured it
    int start = 0;        ///< ms
    int stop = 0;         ///< ms; up to the start it holds one picture
    PictureArea part;

private:
    void Show(const QImage &picture);

    /// One for an effect and all its copies: the feed that was started last for a first area.
    std::shared_ptr<std::weak_ptr<CVideoFeed>> firstFeed = std::make_shared<std::weak_ptr<CVideoFeed>>();
    std::shared_ptr<CVideoFeed> feed;
    qint64 playedMs = 0;
    quint64 turn = 0;
    qint64 shownKey = 0;
    bool hasPlayedAhead = false;
};
