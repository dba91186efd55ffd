/*
 * Fills a project with matrices, scenes, transitions and selections, plays it, and reads back what
 * it shows and sends. Changes to the layout end with UpdateMatrices, so the project is ready for
 * ticks when a helper returns. The references handed out point to objects that the project's own
 * lists hold. Shown and Sent both give colours with zero alpha, so that the picture and the
 * channels can be compared directly.
 */
#include "tests/grelmo/support/test_project.h"

#include "common/profiles/channel_types.h"
#include "common/profiles/profile_policy.h"
#include "grelmo/effects/basic/color_effect.h"

std::shared_ptr<CProfile> MakeProfile(const std::vector<TestChannel> &channels, const std::vector<QPointF> &beams) {
    auto profile = std::make_shared<CProfile>();
    profile->beams = beams;
    for (const TestChannel &wanted : channels) {
        CProfileChannel &channel = *profile->Mode()->Append(std::make_unique<CProfileChannel>());
        channel.type = wanted.type;
        channel.name = GetChannelTypeName(wanted.type, kMapperProfiles);
        channel.beams = wanted.beams;
        // The channel is already in the list here, so the first one gets index 0.
        channel.index = profile->GetChannelCount() - 1;
    }
    // Must come after the loop, when the types and beams of all channels are set.
    profile->UpdateDerived();
    return profile;
}

CMatrix &CTestProject::AddMatrix(QSize fixtures, int startChannel, std::shared_ptr<const CProfile> profile) {
    CMatrixLayout &layout = project.Layout();
    auto matrix =
        std::make_unique<CMatrix>("Matrix", PatchKind::Grid, fixtures, profile ? profile : CreateRgbProfile());
    // In an empty layout this asks for index -1 and relies on getting null; the first matrix then
    // keeps its default offset. After a matrix 5 fixtures wide at offset 0, the next one stands at
    // 5 times the pitch.
    if (const CMatrix *last = layout.matrices.At(layout.matrices.Count() - 1)) {
        matrix->viewOffsetX = last->viewOffsetX + float(last->width) * layout.cells.Pitch().x();
    }
    PatchMatrix(*matrix, startChannel);
    CMatrix &added = *layout.matrices.Append(std::move(matrix));
    project.UpdateMatrices();
    return added;
}

void CTestProject::AddVolume(QSize size, int stages) {
    project.SetModes(true, 0, kZForward);
    const auto profile = CreateRgbProfile();
    for (int i = 0; i < stages; ++i) {
        project.Layout().matrices.Append(std::make_unique<CMatrix>("Stage", PatchKind::Grid, size, profile, true));
    }
    // Patches the layout as a whole from channel 0, so it has to wait until all stages are in.
    // That is also why the project must have no other matrices.
    Patch3DMatrices(project.Layout(), 0);
    project.UpdateMatrices();
}

int CTestProject::AddScene(const QString &name, const QColor &color) {
    auto effect = std::make_unique<CColorEffect>();
    effect->color = color;
    project.content.scenes.Append(std::make_unique<CMatrixScene>(name))->layers.push_back(std::move(effect));
    return project.content.scenes.Count() - 1;
}

CTransition &CTestProject::AddTransition(int duration, TransitionFamily family, int kind) {
    CTransition &transition = *project.content.transitions.Append(std::make_unique<CTransition>("Way", family, kind));
    transition.duration = duration;
    return transition;
}

CMatrixSelection &CTestProject::AddSelection(const std::vector<QRect> &rects, int matrix) {
    CMatrixSelection &selection = *project.content.selections.Append(std::make_unique<CMatrixSelection>("Part"));
    for (const QRect &rect : rects) {
        // QRect counts its right and bottom edge as inside: a rectangle at 0, 0 of 3 by 2 gives
        // columns 0 to 2 and rows 0 to 1.
        selection.areaLists.push_back({{matrix, rect.left(), rect.right(), rect.top(), rect.bottom()}});
    }
    selection.UpdateGeometry(project.Layout());
    return selection;
}

void CTestProject::Choose(CMatrixSelection &selection) {
    project.choices.SetCurrentSelection(selection);
    project.choices.RefreshPlaySelection();
}

bool CTestProject::PlayOn(CMatrixSelection &selection, int scene) {
    Choose(selection);
    return project.playback.PlayScene(scene);
}

void CTestProject::Advance(int ms) {
    // Only whole ticks are played, so the time is rounded up: 60 ms take three ticks, which is 75
    // ms.
    for (int played = 0; played < ms; played += 25) {
        project.Tick(25);
    }
}

QRgb CTestProject::Shown(int x, int y, int matrix) const {
    return project.frames.frameImages.at(size_t(matrix)).pixel(x, y) & RGB_MASK;
}

QRgb CTestProject::Sent(int channel) const {
    // Takes the levels at the channel and the two after it, so the channel must have two more
    // behind it. They are read as red, green and blue whatever the profile says.
    const quint8 *levels = &project.universes.output.at(size_t(channel));
    return qRgba(levels[0], levels[1], levels[2], 0);
}

bool CTestProject::IsDark() const {
    // Compares every channel with zero, so a lamp that is dark but has a pan level counts as lit.
    return project.universes.output == LevelBank{};
}

// A slot in which nothing plays still has its place: "Red" in the first of two slots gives "Red |
// ".
QString CTestProject::Playing() const {
    QStringList all;
    for (int slot = 0; slot < project.playSlots.Count(); ++slot) {
        QStringList names;
        for (const CSceneRenderer *item : project.playSlots.At(slot)->Playing()) {
            names << QString(item->state == CSceneRenderer::State::Closing ? "(%1)" : "%1").arg(item->scene.name);
        }
        all << names.join(' ');
    }
    return all.join(" | ");
}

// Alpha is ignored and the tolerance is included: 250 and 252 are near by default, 250 and 253 are
// not.
bool IsNear(QRgb a, QRgb b, int tolerance) {
    return std::abs(qRed(a) - qRed(b)) <= tolerance && std::abs(qGreen(a) - qGreen(b)) <= tolerance &&
           std::abs(qBlue(a) - qBlue(b)) <= tolerance;
}
