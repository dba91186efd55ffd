#pragma once

#include <QStringList>

#include "common/profiles/profile.h"
#include "grelmo/project/access.h"
#include "grelmo/project/layout/wiring.h"
#include "grelmo/project/mapper.h"
#include "grelmo/project/project.h"

/// Notes what the core tells the program.
class CRecordingMapper : public CMapper {
public:
    void SceneState(CMatrixScene &scene, bool on) override { log << (on ? "+" : "-") + scene.name; }
    void SceneGone(CMatrixScene &scene) override { log << "gone " + scene.name; }
    void TransitionGone(CTransition &transition) override { log << "gone " + transition.name; }
    void MatrixGone(int index) override { log << QString("gone matrix %1").arg(index); }
    void TriggerOutput(const CTriggerSet &triggers, bool on) override {
        lamps.removeAll(&triggers);
        if (on) {
            lamps << &triggers;
        }
    }

    /// What was told since the last call: "+Red -Blue".
    QString Take() { return std::exchange(log, {}).join(' '); }

    QVector<const CTriggerSet *> lamps;  // those that are lit on controllers

private:
    QStringList log;
};

/// One channel of a made-up profile, and the beams that it drives.
struct TestChannel {
    int type;
    std::vector<int> beams = {};
};
std::shared_ptr<CProfile> MakeProfile(const std::vector<TestChannel> &channels, const std::vector<QPointF> &beams = {});

/// A published, empty project, and short ways to fill it and to look at it.
class CTestProject {
public:
    /// A grid wired row by row, right of the matrices that are there. Without a profile it is RGB.
    CMatrix &AddMatrix(QSize fixtures, int startChannel, std::shared_ptr<const CProfile> profile = nullptr);
    /// Stages of RGB pixels, in a project without matrices.
    void AddVolume(QSize size, int stages);
    /// With one colour layer. Returns its index.
    int AddScene(const QString &name, const QColor &color);
    CMatrixScene &Scene(int index) { return *project.content.scenes.At(index); }
    CTransition &AddTransition(int duration, TransitionFamily family = TransitionFamily::Fade, int kind = 0);
    /// An area for each rectangle.
    CMatrixSelection &AddSelection(const std::vector<QRect> &rects, int matrix = 0);

    /// Makes the selection current, as its button does.
    void Choose(CMatrixSelection &selection);
    bool PlayOn(CMatrixSelection &selection, int scene);
    /// Ticks of 25 ms.
    void Advance(int ms);

    /// What the views show, without alpha.
    QRgb Shown(int x, int y, int matrix = 0) const;
    /// Three levels from an absolute channel on.
    QRgb Sent(int channel) const;
    bool IsDark() const;
    /// The names of what plays, slot by slot: "Red Blue | Green". What fades out is in brackets.
    QString Playing() const;

    CRecordingMapper mapper;
    CProject project;

private:
    CPublished published{project, mapper};
};

/// Colours that differ by no more than rounding does.
bool IsNear(QRgb a, QRgb b, int tolerance = 2);
