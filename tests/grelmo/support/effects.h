#pragma once

#include "grelmo/effects/awaited_effect.h"
#include "grelmo/effects/effect.h"
#include "tests/grelmo/support/test_project.h"

/// A project for effects that play by themselves, outside any scene.
class CEffectProject : public CTestProject {
public:
    /// All matrices; valid until the next call.
    EffectArea WholeArea();

    /// From the text of its element.
    template <class Effect = CEffect>
    std::unique_ptr<Effect> Loaded(const QString &element) {
        return std::unique_ptr<Effect>(static_cast<Effect *>(Load(element).release()));
    }
    QString Saved(const CEffect &effect);

private:
    std::unique_ptr<CEffect> Load(const QString &element);

    CMatrixSelection whole;
};

/// Until the effect shows the picture that it ordered last.
void AwaitPicture(CAwaitedEffect &effect);

/// A picture as text, rows divided by blanks: each pixel is the index of its colour in the list, or "?".
std::string Letters(const QImage &image, const std::vector<QColor> &colors);
