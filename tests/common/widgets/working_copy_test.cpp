/*
 * Tests CWorkingCopy, which guards a dialog's unsaved work through two callbacks: one tells
 * whether there are changes, the other tries to keep them. Editor is a small dialog with such a
 * copy, and Answers replies to the message boxes that appear. The first test closes single editors
 * by Escape or by the window's close; the second asks all open editors at once, from the innermost
 * outwards. Both compare the number of questions, what was kept and whether the dialog is still
 * open.
 */
#include "common/widgets/working_copy.h"

#include <gtest/gtest.h>

#include <QAbstractButton>
#include <QApplication>
#include <QDialog>
#include <QMessageBox>
#include <QTest>
#include <QTimer>

namespace {

/// As the editors of the suite are built: the tick keeps, Cancel rejects.
struct Editor : QDialog {
    // open() shows the dialog as modal and returns at once, so the test keeps control; exec()
    // would block here.
    explicit Editor(QWidget *parent = nullptr) : QDialog(parent) { open(); }

    bool isChanged = false, canKeep = true;
    int kept = 0;
    // Declared after the members its callbacks use, so it is built after them and destroyed before
    // them.
    CWorkingCopy copy{*this, [this] { return isChanged; },
                      [this] {
                          if (canKeep) {
                              kept++;
                              isChanged = false;
                              accept();
                          }
                          // False tells the copy that nothing was kept, and the editor then has to
                          // stay open.
                          return canKeep;
                      }};
};

/// Answers each question that comes while it lives. NoButton: Escape.
struct Answers {
    explicit Answers(QMessageBox::StandardButton button) {
        // A question blocks its caller in an event loop of its own. The timer still fires inside
        // that loop and can answer from there.
        QObject::connect(&timer, &QTimer::timeout, [this, button] {
            // The active modal widget may be the editor itself; the cast then gives null and the
            // timer waits for its next turn.
            if (auto *box = qobject_cast<QMessageBox *>(QApplication::activeModalWidget())) {
                questions++;
                if (button == QMessageBox::NoButton) {
                    QTest::keyClick(box, Qt::Key_Escape);
                } else {
                    box->button(button)->click();
                }
            }
        });
        timer.start(5);
    }

    QTimer timer;
    int questions = 0;
};

}  // namespace

TEST(WorkingCopy, EscapeAndTheCrossAskBeforeWorkIsLost) {
    const std::function<void(QDialog &)> ways[] = {[](QDialog &dialog) { QTest::keyClick(&dialog, Qt::Key_Escape); },
                                                   [](QDialog &dialog) { dialog.close(); }};
    const struct {
        const char *name;
        bool isChanged, canKeep;
        QMessageBox::StandardButton answer;
        int questions, kept;
        bool staysOpen;
    } cases[] = {
        {"untouched", false, true, QMessageBox::Yes, 0, 0, false},   {"yes", true, true, QMessageBox::Yes, 1, 1, false},
        {"yes, in vain", true, false, QMessageBox::Yes, 1, 0, true}, {"no", true, true, QMessageBox::No, 1, 0, false},
        {"back", true, true, QMessageBox::NoButton, 1, 0, true},
    };
    for (const auto &leave : ways) {
        for (const auto &test : cases) {
            Editor editor;
            editor.isChanged = test.isChanged;
            editor.canKeep = test.canKeep;
            // Has to live before the editor is left, since that call returns after the question is
            // answered.
            const Answers answers(test.answer);
            leave(editor);
            EXPECT_EQ(answers.questions, test.questions) << test.name;
            EXPECT_EQ(editor.kept, test.kept) << test.name;
            EXPECT_EQ(editor.isVisible(), test.staysOpen) << test.name;
        }
    }
    Editor cancelled;
    cancelled.isChanged = true;
    // A direct reject() bypasses the question. No Answers lives here, so a question would block
    // the test.
    cancelled.reject();
    EXPECT_FALSE(cancelled.isVisible()) << "its own Cancel button drops at once";
}

TEST(WorkingCopy, TheProgramAsksForEachTheInnermostEditorFirst) {
    const struct {
        const char *name;
        QMessageBox::StandardButton answer;
        int kept;
        bool goesOn;
    } cases[] = {
        {"yes", QMessageBox::Yes, 1, true}, {"no", QMessageBox::No, 0, true}, {"back", QMessageBox::Cancel, 0, false}};
    for (const auto &test : cases) {
        SCOPED_TRACE(test.name);
        EXPECT_FALSE(CWorkingCopy::AnyChanged());
        Editor scene;
        // Child of the scene and declared after it, so it is destroyed first and the scene never
        // deletes it a second time.
        Editor effect(&scene);
        effect.isChanged = true;
        EXPECT_TRUE(CWorkingCopy::AnyChanged());
        // What the effect leaves behind is a change of its scene.
        QObject::connect(&effect, &QDialog::accepted, [&scene] { scene.isChanged = true; });
        const Answers answers(test.answer);
        EXPECT_EQ(CWorkingCopy::AskAll(), test.goesOn);
        // With yes, keeping the effect changes the scene, which brings a second question: 1 + 1.
        // With no, the scene stays unchanged and one question is enough; with back, the first
        // answer ends the round.
        EXPECT_EQ(answers.questions, 1 + test.kept);
        EXPECT_EQ(effect.kept, test.kept);
        EXPECT_EQ(scene.kept, test.kept);
        EXPECT_EQ(CWorkingCopy::AnyChanged(), !test.goesOn);
        EXPECT_EQ(effect.isVisible(), !test.goesOn);
    }
}
