/*
 * Sets up a desk with lamps, a matrix, two heads and a presets window, and gives tests the steps
 * of a user in the effect editors. The usual path is Select, then NewEffect or NewEffectInScene,
 * then Set or Use, and at last a look at the output. Frames are computed in the background, so
 * Settle stands between a change and a reading. Select comes first as a rule, because the editor
 * works on the fixtures that are selected.
 */
#pragma once

#include <QListWidget>
#include <QMessageBox>

#include "tarvik/document/effects_file.h"
#include "tarvik/effects/matrix.h"
#include "tarvik/model/fixtures/fixture_profile_data.h"
#include "tarvik/windows/effects/controls/effect_tiles.h"
#include "tarvik/windows/effects/editors/effect_wnd.h"
#include "tarvik/windows/effects/effects_wnd.h"
#include "tarvik/windows/pages/editors/editor_stack.h"
#include "tarvik/windows/presets/presets_wnd.h"
#include "tests/common/support/form_user.h"
#include "tests/tarvik/windows/pages/pages_fixture.h"

/// A show with four RGB fixtures from address 0, a matrix of 4 x 4 from 12, and two moving heads.
class Effects : public PagesWindow {
protected:
    static constexpr int kMatrixAddress = 12, kHeadAddress = 100, kOtherHeadAddress = 130;

    // Each lamp takes 3 channels, so the matrix ends at 59, well before the heads. The windows are
    // opened last, when the fixtures and the presets window are in place.
    Effects() {
        for (int i = 0; i < 3; ++i) {
            pars += &desk.AddFixture(GenericProfile::Rgb, 0, 3 + 3 * i);
        }
        for (int i = 0; i < 16; ++i) {
            cells += &desk.AddFixture(GenericProfile::Rgb, 0, kMatrixAddress + 3 * i);
        }
        desk.AddMatrix({cells.begin(), cells.end()}, 4);
        for (const int address : {kHeadAddress, kOtherHeadAddress}) {
            heads += &desk.AddFixture(GenericProfile::MovingHead, 0, address);
        }
        wired.windows.Add(presets);
        wired.windows.presets = &presets;
        Open();
    }
    // Closes the editors while the presets window and the show they work with still exist; members
    // and base class are destroyed after this body.
    ~Effects() override { window->Editors().CloseAll(); }

    // Replaces the selection of the current group. The old cells are cleared first, or they would
    // remain selected. Matrices count as selected if the first fixture belongs to one, so an empty
    // list selects none. The notice comes last, when all of this is consistent.
    void Select(const QVector<CFixture *> &fixtures) {
        CGroup &group = *desk.show.Content().currentGroup;
        for (CFixture *fixture : qAsConst(group.fixtures)) {
            fixture->SelectAllCells(false);
        }
        desk.Select(fixtures);
        group.selectedMatrices =
            !fixtures.isEmpty() && fixtures[0]->matrixId >= 0 ? group.matrices : QVector<CMatrix *>();
        desk.show.selection.OnSelectionChanged();
    }

    void PressKind(const QString &name) {
        // Told from other lists by its length of at least 9 entries.
        QListWidget &list = Visible<QListWidget>(*window, [](const QListWidget &one) { return one.count() >= 9; });
        for (int i = 0; i < list.count(); ++i) {
            if (list.item(i)->toolTip() == name) {
                // Item rectangles are in viewport coordinates, so the click has to go to the
                // viewport and not to the list.
                QTest::mouseClick(list.viewport(), Qt::LeftButton, {}, list.visualItemRect(list.item(i)).center());
                return;
            }
        }
        ADD_FAILURE() << name.toStdString();
    }
    CEffectScene &EditNewEffectScene() {
        CEffectScene &scene = desk.show.effectPlayback.NewEffectScene();
        Edit(scene);
        return scene;
    }
    void Edit(const CEffectScene &scene) {
        window->SetCurrentPage(0);
        window->RefreshButtons();
        window->EditEffectScene(desk.show.Content().effectScenes.IndexOf(&scene));
    }
    // Leaves the editor open with its first frames computed. Tests that look at the moment before
    // that call the two steps themselves.
    CEffectScene &NewEffect(const QString &kind) {
        CEffectScene &scene = EditNewEffectScene();
        PressKind(kind);
        Settle();
        return scene;
    }
    // Page 1 holds the plain scenes. The buttons are refreshed before the scene is opened, as it
    // was only just added.
    CScene &NewEffectInScene(const QString &kind) {
        CScene &scene = desk.AddScene("Plain");
        window->SetCurrentPage(1);
        window->RefreshButtons();
        window->EditScene(desk.Page().scenes.IndexOf(&scene));
        PressKind(kind);
        Settle();
        return scene;
    }

    CEffectWnd &Editor() { return *dynamic_cast<CEffectsWnd &>(*window->Editors().Front()).Editor(); }
    template <class Effect>
    Effect &Edited() {
        return dynamic_cast<Effect &>(Editor().Effect());
    }
    /// Until the frames are there and the output shows them.
    void Settle() {
        // A failed assertion only leaves this method, not the test that called it.
        ASSERT_TRUE(QTest::qWaitFor([this] { return !Editor().IsComputing(); }, 30000));
        // No time passes, but the new frames are rendered to the output.
        Play(0);
    }
    // The windows come first, so that what an editor does on its timer is already in the output of
    // the same tick.
    void Play(int ms) {
        wired.windows.ForEach(&CDeskWindow::TimerTick, ms);
        desk.Tick(ms);
    }
    QByteArray Output(int address, int count) {
        return {reinterpret_cast<const char *>(&desk.show.layers.outputLevels[0][size_t(address)]), count};
    }
    Rgbw ColorAt(int address) {
        return {desk.Output(0, address), desk.Output(0, address + 1), desk.Output(0, address + 2), 0};
    }

    void Use(const QString &tip) { Button(*window, tip).click(); }
    void Answer(QMessageBox::StandardButton answer, const std::function<void()> &act) {
        InDialog<QMessageBox>(act, [answer](QMessageBox &box) { box.button(answer)->click(); });
    }
    template <class Tile = CEffectSlider>
    Tile &TileOf(const QString &label) {
        return Visible<Tile>(*window, [&label](const Tile &tile) { return tile.Label() == label; });
    }
    void Set(const QString &label, int value) {
        TileOf(label).SetValue(value, true);
        Settle();
    }

    // The effect as it would stand in a file. Tests compare two of these texts to find any change
    // that would be saved.
    static QByteArray Saved(const CEffect &effect) {
        CEffectsFile file;
        file.NewDocument();
        file.AddElement("VNEffects");
        file.AddEffect(effect.Type());
        effect.WriteXml(file);
        return file.GetXml(0);
    }

    // The first lamp comes from the base class; the constructor adds the other three.
    QVector<CFixture *> pars{red}, cells, heads;
    CPresetsWnd presets;
};
