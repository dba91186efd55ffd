#pragma once

#include "grelmo/effects/2d_effect.h"
#include "grelmo/effects/awaited_effect.h"
#include "grelmo/effects/pictures/picture_file.h"

/// An animated picture file. Its frames follow the effect's clock and not the delays in the file, and fade into each
/// other. It begins when a worker has read the file.
class CGifEffect : public C2DEffect, public CAwaitedEffect {
public:
    CGifEffect() : C2DEffect(EffectType::Gif) {}
    CGifEffect(const CGifEffect &other) : C2DEffect(other), file(other.file) {}

    /// Reads the file.
    EffectIcon Icon() const override;
    void InitName() override;
    void Init(const EffectArea &area) override;
    void Play(int elapsedMs) override;
    bool FetchPicture() override;
    void Step() override;
    bool CanStepOnBeat() const override { return true; }
    /// Also on beats, while it waits for its file.
    bool IsTimeDriven() const override { return C2DEffect::IsTimeDriven() || (source && !content); }
    void Load(CProjectXml &xml) override;
    void Save(CProjectXml &xml) const override;

    void SetFile(const QString &path);
    void LoadFile();

    QString file;  ///< follows when the file is found only in the folder "Media"

private:
    /// Begins when the file has just arrived. False while there is nothing to show.
    bool HasFrames();
    void ShowFrame(float fraction);

    std::shared_ptr<CPictureFile> source;
    const CPictureFile::Content *content = nullptr;  ///< of the source, once it is there
};
