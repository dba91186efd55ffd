#pragma once

#include "common/effects/picture_area.h"
#include "grelmo/effects/awaited_effect.h"
#include "grelmo/effects/effect.h"

class CPictureFile;

/// A picture file, or a part of it, stretched over the area. It is transparent until a worker has read the file; the
/// next Play shows it.
class CPictureEffect : public CEffect, public CAwaitedEffect {
public:
    CPictureEffect() : CEffect(EffectType::Picture) {}
    CPictureEffect(const CPictureEffect &other) : CEffect(other), file(other.file), part(other.part) {}

    EffectIcon Icon() const override;
    void InitName() override;
    void Init(const EffectArea &area) override;
    void Play(int elapsedMs) override;
    bool FetchPicture() override;
    bool IsTimeDriven() const override { return isWaiting; }
    void Load(CProjectXml &xml) override;
    void Save(CProjectXml &xml) const override;

    void SetFile(const QString &path);
    /// After a change of `part`. The file that it shows already isn't read again.
    void LoadFile();

    QString file;  ///< follows when the file is found only in the folder "Media"
    PictureArea part;

private:
    std::shared_ptr<CPictureFile> source;
    bool isWaiting = false;
};
