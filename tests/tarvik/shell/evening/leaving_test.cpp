/*
 * Leaves dialogs and editors that hold changes and checks what is asked and what each answer does
 * to the work. The first test runs through a table of dialogs, each with one function that makes
 * it and one that changes it, and leaves them by Escape and by close(). The other two call
 * MayLeave on the desk's file, which asks about the open editor first and then about the show.
 * Answers are handed to boxes before the step that brings up the question, and IsDone then tells
 * whether all of them were used.
 */
#include <QCheckBox>
#include <QLineEdit>
#include <QTableWidget>

#include "common/widgets/working_copy.h"
#include "tarvik/document/patching/patch_copy.h"
#include "tarvik/model/fixtures/fixture_profile_data.h"
#include "tarvik/windows/fixtures/dialogs/fixture_options_dlg.h"
#include "tarvik/windows/fixtures/dialogs/group_options_dlg.h"
#include "tarvik/windows/live/commands/add_channel_dlg.h"
#include "tarvik/windows/matrix/matrix_dlg.h"
#include "tarvik/windows/options/options_dlg.h"
#include "tarvik/windows/pages/dialogs/page_options_dlg.h"
#include "tarvik/windows/patch/add_fixtures_dlg.h"
#include "tarvik/windows/profiles/assign_beam_dlg.h"
#include "tarvik/windows/scenes/effects_list.h"
#include "tarvik/windows/scenes/scene_media_dlg.h"
#include "tarvik/windows/standalone/areas/sa_areas_dlg.h"
#include "tarvik/windows/standalone/sa_dimmer_channels_dlg.h"
#include "tests/common/support/form_user.h"
#include "tests/tarvik/shell/box_answers.h"
#include "tests/tarvik/shell/evening/desk_evening.h"

namespace {

struct Leaving : DeskEvening {
    /// In the first field that takes it.
    static void Type(QWidget &where) { TypeText(where, QStringLiteral("Changed %1").arg(++typed)); }
    static void TypeText(QWidget &where, const QString &text) {
        const QList<QLineEdit *> fields = where.findChildren<QLineEdit *>();
        // Fields with a validator are passed over, as they may not take free text.
        const auto field = std::find_if(fields.begin(), fields.end(), [](const QLineEdit *edit) {
            return edit->isVisible() && edit->isEnabled() && !edit->isReadOnly() && !edit->validator();
        });
        ASSERT_NE(field, fields.end());
        (*field)->setText(text);
        // setText emits neither of these signals, so they are sent by hand, as if the user had
        // typed and left the field.
        emit(*field)->textEdited(text);
        emit(*field)->editingFinished();
    }
    static void Click(QWidget &widget, const QPoint &place) { QTest::mouseClick(&widget, Qt::LeftButton, {}, place); }

    static inline int typed = 0;  // each text is another one
    CBoxAnswers boxes;
};

}  // namespace

TEST_F(Leaving, EachDialogAsksBeforeWorkIsLost) {
    QWidget *const parent = desk.get();
    CPage &page = *desk->document.Content().pages.At(0);
    CScene &scene = *page.scenes.At(0);
    CGroup &group = *desk->document.Content().allFixturesGroup;
    Select(false);
    // A copy, so the dialogs that are given this profile don't work on the one in the show.
    CProfile profile = *group.selectedFixtures.last()->profile;
    CMatrixLayout layout(3, 0, kUniverseChannels, 4, 4);

    // The functions hold references to the locals above, which outlive the table. make hands over
    // a new dialog, which open() below puts under a unique_ptr.
    const struct {
        const char *name;
        std::function<QDialog *()> make;
        std::function<void(QDialog &)> change;
    } dialogs[] = {
        {"patch", [&] { return new CAddFixturesDlg([](CPatchCopy &) { return true; }, parent); },
         [](QDialog &dialog) { static_cast<CAddFixturesDlg &>(dialog).patch.entries.At(0)->name = "Changed"; }},
        {"fixtures", [&] { return new CFixtureOptionsDlg(group.selectedFixtures, parent); }, Type},
        {"group",
         [&] {
             return new CGroupOptionsDlg(group, {600, 400}, {100, 100}, parent);
         },
         Type},
        {"page",
         [&] {
             return new CPageOptionsDlg({&page.name, page.triggers, page.picture, page.displayMode, page.drawPicture},
                                        parent);
         },
         Type},
        {"fader", [&] { return new CAddChannelDlg(nullptr, parent); }, Type},
        {"media", [&] { return new CSceneMediaDlg(scene, parent); },
         [](QDialog &dialog) { dialog.findChild<QCheckBox *>()->toggle(); }},
        {"beams", [&] { return new CAssignBeamDlg(profile, parent); },
         [](QDialog &dialog) {
             auto &grid = Part<CAssignBeamWnd>(dialog);
             Click(grid, grid.CellRect(0, 1).center());
         }},
        {"matrix",
         [&] {
             // Made anew for each dialog, because the change below removes a cell from this same
             // layout. Otherwise the next dialog would start with a cell missing.
             layout = CMatrixLayout(3, 0, kUniverseChannels, 4, 4);
             return new CMatrixDlg(profile, layout, 100, parent);
         },
         [&](QDialog &) { layout.RemoveCells({0}); }},
        {"options", [&]() -> QDialog * { return new COptionsDlg(*desk->Engine(), COptionsDlg::General, parent); },
         [](QDialog &dialog) { dialog.findChild<QCheckBox *>()->toggle(); }},
        {"areas",
         [&] {
             return new CSaAreasDlg({100, 200, 300, 400, 511}, false, parent);
         },
         [](QDialog &dialog) { emit dialog.findChild<CDynamicSaAreasCtrl *>()->areaChanged(0, 50); }},
        {"dimmers", [&] { return new CSaDimmerChannelsDlg(parent); },
         [](QDialog &dialog) {
             Click(Part<CSaDimmerChannelsWnd>(dialog), CSaDimmerChannelsWnd::CellRect(9).center());
         }},
    };
    const auto leave = [](QDialog &dialog, bool byKey) {
        // keyClick returns nothing while close() returns a bool, so the cast is needed to give
        // both branches the same type.
        byKey ? QTest::keyClick(&dialog, Qt::Key_Escape) : void(dialog.close());
    };
    for (const auto &row : dialogs) {
        SCOPED_TRACE(row.name);
        for (const bool byKey : {true, false}) {
            const auto open = [&] {
                std::unique_ptr<QDialog> dialog(row.make());
                dialog->show();
                EXPECT_TRUE(QTest::qWaitForWindowExposed(dialog.get()));
                return dialog;
            };
            // An untouched dialog has to go at once, without a question.
            std::unique_ptr<QDialog> dialog = open();
            leave(*dialog, byKey);
            EXPECT_FALSE(dialog->isVisible());
            EXPECT_EQ(boxes.Said(), QStringList()) << "nothing has changed";

            dialog = open();
            row.change(*dialog);
            // Cancel keeps the dialog open with its change, so the same dialog can then be left
            // with No, which drops the change and ends as Rejected.
            boxes.Cancel();
            leave(*dialog, byKey);
            EXPECT_TRUE(dialog->isVisible());
            boxes.Press(QMessageBox::No);
            leave(*dialog, byKey);
            EXPECT_FALSE(dialog->isVisible());
            EXPECT_EQ(dialog->result(), QDialog::Rejected);

            dialog = open();
            row.change(*dialog);
            // Yes has to end the dialog in the same way as its own OK, with Accepted.
            boxes.Press(QMessageBox::Yes);
            leave(*dialog, byKey);
            EXPECT_FALSE(dialog->isVisible());
            EXPECT_EQ(dialog->result(), QDialog::Accepted);
            EXPECT_TRUE(boxes.IsDone());
            // Takes out what was said, so that the next round's check for an empty list starts
            // afresh.
            boxes.Said();
        }
    }
}

TEST_F(Leaving, ClosingTheDeskKeepsWhatItsEditorsHold) {
    const std::pair<const char *, std::function<void()>> editors[] = {
        {"scene", [this] { EditScene(*this); }},
        {"button", [this] { AddTriggerButton(*this); }},
    };
    for (const auto &[name, open] : editors) {
        SCOPED_TRACE(name);
        open();
        // Opening an editor may itself change the show, as adding a button does. After this only
        // the text typed below counts.
        desk->state.showChanges.SetSaved();
        EXPECT_FALSE(CWorkingCopy::AnyChanged());
        TypeText(*user->Find("CPagesWnd"), "Changed");
        EXPECT_TRUE(CWorkingCopy::AnyChanged());
        // One Cancel is enough: the question about the editor already stops the leaving, and the
        // working copy keeps its change.
        boxes.Cancel();
        EXPECT_FALSE(desk->file.MayLeave()) << "Escape goes back to the editor";
        EXPECT_TRUE(CWorkingCopy::AnyChanged());
        boxes.Press(QMessageBox::Yes).Press(QMessageBox::Yes);  // the editor, then the show
        EXPECT_TRUE(desk->file.MayLeave());
        EXPECT_TRUE(boxes.IsDone());
        EXPECT_FALSE(CWorkingCopy::AnyChanged());
    }
    // Reads the show back from its file, so the names below prove that both editors' work was
    // saved and not just held in memory.
    desk->file.OpenFirst(show);
    const CPage &page = *desk->document.Content().pages.At(0);
    EXPECT_EQ(page.scenes.At(0)->name, "Changed");
    // AddTriggerButton leaves its new button at the end of the page, hence the last index.
    EXPECT_EQ(page.buttons.At(page.buttons.Count() - 1)->name, "Changed");
}

TEST_F(Leaving, ASceneIsDroppedThoughAnEffectIsLookedAtInItsEditor) {
    Select(false);
    EditScene(*this);
    TypeText(*user->Find("CPagesWnd"), "Changed");
    // Looking at an effect leaves the scene editor's mode while the changed scene is still held.
    // The assertion after it makes sure that this state is really reached.
    emit desk->findChild<CEffectsList *>()->chosen(EffectType::Rgb);
    ASSERT_NE(desk->state.pagesMode, PagesMode::SceneEditor);
    // No drops the scene, but Cancel at the second question still stops the leaving. So MayLeave
    // is false although the editor is gone.
    boxes.Press(QMessageBox::No).Cancel();  // the scene, then the show
    EXPECT_FALSE(desk->file.MayLeave());
    EXPECT_TRUE(boxes.IsDone());
    EXPECT_EQ(desk->state.pagesMode, PagesMode::Buttons);
    // The name that WriteShow gave is still there, so the typed text never reached the show.
    EXPECT_EQ(desk->document.Content().pages.At(0)->scenes.At(0)->name, "Scene 0");
}
