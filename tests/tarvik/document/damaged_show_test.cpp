/*
 * Loads damaged copies of a saved show and plays those that still open, so that a bad index or an
 * overflow comes to light. SavedXml gives the text of a whole show, the tests alter it, OpenXml
 * loads it and UseShow runs its scenes and effects. One desk serves for all the copies of a test,
 * so each load also has to replace what the last one left.
 */
#include <gtest/gtest.h>

#include <QFile>
#include <QRegularExpression>

#include "tarvik/document/tarvik_file.h"
#include "tarvik/effects/effect_scene.h"
#include "tests/common/support/mutator.h"
#include "tests/tarvik/document/full_show.h"

namespace {

/// Each kind as an effect scene, and as steps of a scene.
void AddEveryEffect(ShowBuilder &desk) {
    const std::vector<CFixture *> cells = desk.AddFixtures(GenericProfile::Rgb, 4, 1);
    desk.AddMatrix(cells, 2);
    desk.Select({cells[0], cells[1], cells[2], cells[3], &desk.AddFixture(GenericProfile::MovingHead, 2, 200)});
    CScene &scene = desk.AddScene("Effects");
    for (int type = 0; type <= int(EffectType::MatrixVideo); ++type) {
        std::unique_ptr<CEffect> effect = CreateEffect(type);
        if (!effect) {
            continue;
        }
        effect->length = 160;
        // The effect scene gets a copy before the effect is bound, because ComputeEffect takes the
        // effect itself and leaves the pointer empty.
        desk.show.effectPlayback.NewEffectScene().effects.Append(CloneEffect(effect.get()));
        desk.show.effectBinding.BindEffect(*effect);
        desk.show.effectSteps.ComputeEffect(std::move(effect), scene, scene.steps.Count());
    }
}

/// Whoever reads a bad index would use it here.
void UseShow(ShowBuilder &desk) {
    desk.show.StartSavedScenes();
    for (const auto &page : desk.show.Content().pages) {
        for (const auto &scene : page->scenes) {
            page->StartScene(scene.get());
            desk.Tick();
        }
    }
    for (int i = 0; i < desk.show.Content().effectScenes.Count(); ++i) {
        desk.show.effectPlayback.StartEffectSceneAt(i);
        desk.Tick();
    }
    desk.Tick(5000, 2);
    desk.show.PrepareStandAloneLists();
    desk.desk.Take();
}

QByteArray SavedXml(FullShow &desk) {
    desk.show.saver.Save(desk.Path("whole.ol3"), {}, {});
    CTarvikFile file;
    // The order counts: the file may only be read once Wait has reported the save as done.
    EXPECT_TRUE(desk.show.saver.Wait().ok && file.Load(desk.Path("whole.ol3")));
    return file.GetXml(0);
}

bool OpenXml(FullShow &desk, const QByteArray &xml) {
    QFile file(desk.Path("damaged.ol3"));
    // The file is still open when the show reads it by name, so without the flush its end could be
    // missing.
    EXPECT_TRUE(file.open(QIODevice::WriteOnly) && file.write(xml) == xml.size() && file.flush());
    return desk.show.LoadFromFile(file.fileName()).ok;
}

}  // namespace

TEST(DamagedShow, MutantsAreRefusedOrPlayAndAreSaved) {
    FullShow desk;
    const QByteArray plain = SavedXml(desk);
    AddEveryEffect(desk);
    // Both texts are saved before the first mutant, so damage doesn't add up from one to the next.
    const QByteArray withEffects = SavedXml(desk);

    TryMutants(500, [&](CMutator &mutator) {
        const bool opens = OpenXml(desk, mutator.Xml(mutator.Below(2) ? plain : withEffects));
        if (opens) {
            UseShow(desk);
            desk.show.saver.Save(desk.Path("again.ol3"), {}, {});
            EXPECT_TRUE(desk.show.saver.Wait().ok);
        }
        return opens;
    });
}

TEST(DamagedShow, EffectsOfAbsurdLengthDontOverflowTheirScene) {
    FullShow desk;
    AddEveryEffect(desk);
    const QString xml = SavedXml(desk);
    for (const QString name : {"VNELen", "VNELoopLen"}) {
        // `\K` drops what was matched so far, so only the digits are replaced, and `[^>]*` keeps
        // the search within one tag.
        const QRegularExpression value("VNEType=\"[134]\"[^>]* " + name + "=\"\\K\\d+");
        for (const char *absurd : {"2147483647", "-2147483648"}) {
            ASSERT_TRUE(OpenXml(desk, QString(xml).replace(value, absurd).toUtf8()));
            UseShow(desk);
        }
    }
}
