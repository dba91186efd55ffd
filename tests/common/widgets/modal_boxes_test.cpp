/*
 * Checks message boxes, questions and file dialogs by using them as a person would. Most of these
 * calls block until the box is closed, so a test first arms WithNextBox, whose timer runs in the
 * event loop of the box and answers it. The fixture records the two hooks that are called when the
 * first modal box opens and the last one closes. Other tests watch which window gets the keyboard
 * afterwards, and what becomes of a message when the dialogs below it are destroyed.
 */
#include "common/widgets/modal_boxes.h"

#include <gtest/gtest.h>

#include <QAbstractButton>
#include <QApplication>
#include <QFileDialog>
#include <QInputDialog>
#include <QLineEdit>
#include <QMainWindow>
#include <QPointer>
#include <QTemporaryDir>
#include <QTest>
#include <QTimer>

#include "common/widgets/dialog_copy.h"

namespace {

/// Uses the next box as a person would, as soon as it stands.
template <typename Use>
void WithNextBox(Use use) {
    // Asks again every 50 ms until a modal widget is active. It has to be called before the box is
    // opened, and it takes whichever is on top by then, even a dialog that has been open for a
    // while.
    QTimer::singleShot(50, [use] {
        if (QWidget *box = QApplication::activeModalWidget()) {
            use(box);
        } else {
            WithNextBox(use);
        }
    });
}

void Press(QWidget *box, Qt::Key key) {
    QTest::keyClick(box, key);
}

class ModalBoxesTest : public testing::Test {
protected:
    void SetUp() override {
        SetModalHooks([this] { calls += "aside "; }, [this] { calls += "back "; });
    }
    // The hooks hold a pointer to this fixture, which is destroyed after each test.
    void TearDown() override { SetModalHooks({}, {}); }

    QString calls;
};

TEST_F(ModalBoxesTest, TheVideoWindowStepsAsideWhileABoxIsOpen) {
    WithNextBox([this](QWidget *box) {
        EXPECT_EQ(calls, "aside ");
        Press(box, Qt::Key_Escape);
    });
    ShowInformation(nullptr, "Show", "Saved");
    EXPECT_EQ(calls, "aside back ");
}

TEST_F(ModalBoxesTest, ABoxInADialogLeavesTheVideoWindowAside) {
    {
        // Counts as an open dialog as long as it lives, so the question within it calls neither
        // hook.
        const CModalGuard dialog;
        WithNextBox([](QWidget *box) { Press(box, Qt::Key_Escape); });
        EXPECT_NE(AskQuestion(nullptr, "Show", "Save?"), QMessageBox::Yes);
        EXPECT_EQ(calls, "aside ");
    }
    EXPECT_EQ(calls, "aside back ");
}

// QTest counts a window as active when its parent is.
bool HasKeyboard(const QWidget &window) {
    // Waits, because the window system may activate a window some time after the call.
    return QTest::qWaitFor([&window] { return QApplication::activeWindow() == &window; });
}

TEST_F(ModalBoxesTest, TheKeyboardGoesBackToTheToolWindowThatAsked) {
    QWidget mainWindow;
    mainWindow.show();
    QDialog editor(&mainWindow, Qt::Tool);
    editor.show();
    editor.activateWindow();
    ASSERT_TRUE(HasKeyboard(editor));
    WithNextBox([&](QWidget *box) {
        EXPECT_TRUE(HasKeyboard(*box));
        Press(box, Qt::Key_Escape);
    });
    ShowInformation(&editor, "Show", "Saved");
    EXPECT_TRUE(HasKeyboard(editor));
    {
        // Declared before options and so destroyed after it: the guard ends when the dialog has
        // already gone.
        const CModalGuard guard;
        QDialog options(&editor, Qt::Tool);
        options.setModal(true);
        options.show();
        options.activateWindow();
        ASSERT_TRUE(HasKeyboard(options));
        // Finds options itself, which is already modal when exec() starts its loop.
        WithNextBox([&](QWidget *) {
            // Armed from within the first use; by the time it fires, the message below is open and
            // lies on top.
            WithNextBox([](QWidget *box) { Press(box, Qt::Key_Escape); });
            ShowInformation(&options, "Show", "Saved");
            EXPECT_TRUE(HasKeyboard(options)) << "not the window behind";
            options.close();
        });
        options.exec();
    }
    EXPECT_TRUE(HasKeyboard(editor));
    // Gives a late activation of the main window time to happen, which the check before would
    // miss.
    QTest::qWait(300);
    EXPECT_EQ(QApplication::activeWindow(), &editor) << "the main window has taken it after all";
}

TEST_F(ModalBoxesTest, TheKeyboardGoesBackBehindADialogThatClosesAndBehindTheMessageThatFollows) {
    QWidget mainWindow;
    mainWindow.show();
    QDialog editor(&mainWindow, Qt::Tool), dialog(&editor, Qt::Tool);
    editor.show();
    dialog.setModal(true);
    for (const bool hasMessage : {false, true}) {
        for (const bool isLong : {false, true}) {  // then nobody remembers who opened it
            editor.activateWindow();
            ASSERT_TRUE(HasKeyboard(editor));
            // A guard made now begins while the editor is active. In the long case it is made only
            // after the dialog has the keyboard, so the editor can't be learned from the active
            // window.
            auto guard = isLong ? nullptr : std::make_unique<CModalGuard>();
            dialog.show();
            dialog.activateWindow();
            ASSERT_TRUE(HasKeyboard(dialog));
            guard = isLong ? std::make_unique<CModalGuard>() : std::move(guard);
            dialog.close();
            if (hasMessage) {
                PostInformation("Show", "Written");
                QWidget *box = QApplication::activeModalWidget();
                ASSERT_TRUE(box && HasKeyboard(*box));
                // The guard ends while the message is still open, so the keyboard must be given
                // back later, when the message closes.
                guard.reset();
                QTest::qWait(300);
                Press(box, Qt::Key_Return);
            }
            // Does nothing if the guard has already ended with the message.
            guard.reset();
            QTest::qWait(400);
            EXPECT_EQ(QApplication::activeWindow(), &editor) << hasMessage << isLong;
        }
    }
}

TEST_F(ModalBoxesTest, AWarningStaysWhenTheDialogsCloseOverWhichItCame) {
    QWidget mainWindow;
    mainWindow.show();
    // Turns null when the box is deleted, so the checks can tell a destroyed box from a hidden
    // one.
    QPointer<QMessageBox> box;
    {
        QDialog scene(&mainWindow);
        scene.setModal(true);
        scene.show();
        {
            QDialog effect(&scene);
            effect.setModal(true);
            effect.show();
            PostWarning("The disk is full");
            box = effect.findChild<QMessageBox *>();
            // The box is a child of this dialog and would be deleted with it at the end of the
            // block. It has to move to a window that stays, first to the scene and then to the
            // main window.
            effect.accept();
        }
        ASSERT_TRUE(box && box->isVisible());
        scene.accept();
    }
    ASSERT_TRUE(box && box->isVisible());
    EXPECT_EQ(box->parentWidget(), &mainWindow);
    box->close();
}

TEST_F(ModalBoxesTest, AWarningLiesOverAMainWindowThatIsNotActiveYet) {
    QMainWindow mainWindow;
    mainWindow.show();
    ASSERT_TRUE(HasKeyboard(mainWindow));
    // Leaves the application without an active window that the box could take as its parent.
    QApplication::setActiveWindow(nullptr);
    PostWarning("The port is taken");
    EXPECT_TRUE(mainWindow.findChild<QMessageBox *>());
}

TEST_F(ModalBoxesTest, TheKeyboardGoesBackToTheMainWindowWhenADialogClosesWithItsQuestion) {
    QWidget mainWindow;
    mainWindow.show();
    for (const Qt::WindowFlags kind : {Qt::Dialog, Qt::Tool}) {
        QDialog editor(&mainWindow, kind);
        // With this function returning true, closing the editor brings up a question first.
        const CDialogCopy copy(editor, [] { return true; });
        editor.show();
        editor.activateWindow();
        ASSERT_TRUE(HasKeyboard(editor));
        WithNextBox([&](QWidget *box) {
            EXPECT_TRUE(HasKeyboard(*box));
            Press(box, Qt::Key_Return);
        });
        // Returns only after the question has been answered by the use armed above, and the editor
        // has closed with it.
        Press(&editor, Qt::Key_Escape);
        EXPECT_FALSE(editor.isVisible());
        EXPECT_TRUE(HasKeyboard(mainWindow));
    }
}

TEST_F(ModalBoxesTest, WhoeverLeavesTheQuestionAboutChangesHasSaidNothing) {
    // Only the button itself says no. Return saves, while Escape and the cross of the window both
    // cancel, so that closing the box by accident can't throw changes away.
    const struct {
        const char *name;
        std::function<void(QWidget *)> leave;
        QMessageBox::StandardButton answer;
    } cases[] = {
        {"no", [](QWidget *box) { qobject_cast<QMessageBox *>(box)->button(QMessageBox::No)->click(); },
         QMessageBox::No},
        {"return", [](QWidget *box) { Press(box, Qt::Key_Return); }, QMessageBox::Yes},
        {"escape", [](QWidget *box) { Press(box, Qt::Key_Escape); }, QMessageBox::Cancel},
        {"cross", &QWidget::close, QMessageBox::Cancel},
    };
    for (const auto &test : cases) {
        WithNextBox([&test](QWidget *box) {
            EXPECT_TRUE(qobject_cast<QMessageBox *>(box)->text().endsWith("'Evening'"));
            test.leave(box);
        });
        EXPECT_EQ(AskToSave(nullptr, "Show", "'Evening'"), test.answer) << test.name;
    }
}

TEST_F(ModalBoxesTest, APhotoIsOfferedWithACapitalSuffixToo) {
    QString folder;
    WithNextBox([](QWidget *dialog) {
        // Each pattern is repeated in capitals, since some file systems tell the two apart.
        EXPECT_EQ(qobject_cast<QFileDialog *>(dialog)->nameFilters(), QStringList("Images (*.jpg *.png *.JPG *.PNG)"));
        dialog->close();
    });
    EXPECT_EQ(AskOpenFile(nullptr, "Open", folder, "Images (*.jpg *.png)"), "");
}

TEST_F(ModalBoxesTest, AFileIsCalledWhatWasTypedWithItsSuffix) {
    const QTemporaryDir home;
    // Opening it for writing creates the file, so that the name is taken.
    QFile taken(home.filePath("Taken.ol3"));
    ASSERT_TRUE(taken.open(QIODevice::WriteOnly));
    // Makes a use that enters the name and accepts. The field is found by the object name it has
    // within Qt's own file dialog.
    const auto type = [](const QString &name) {
        return [name](QWidget *dialog) {
            dialog->findChild<QLineEdit *>("fileNameEdit")->setText(name);
            qobject_cast<QDialog *>(dialog)->accept();
        };
    };
    QString folder = home.path();
    // The dots of a date are no suffix, so ".ol3" is added after 2026. A suffix in capitals is
    // recognised and left as typed.
    for (const auto &[typed, name] :
         {std::pair("Konzert 31.12.2026", "Konzert 31.12.2026.ol3"), {"St. Pauli.OL3", "St. Pauli.OL3"}}) {
        WithNextBox(type(typed));
        EXPECT_EQ(AskSaveFile(nullptr, "Save", folder, "Show.ol3", "Shows (*.ol3)", "ol3"), home.filePath(name));
    }
    // A file that is there is named first; whoever keeps it chooses another name.
    WithNextBox([&](QWidget *dialog) {
        // Armed before "Taken" is accepted, because accepting opens the question and waits for it.
        // In the same way "Free" is armed before the question is closed, after which a name is
        // asked for again.
        WithNextBox([&](QWidget *question) {
            EXPECT_TRUE(qobject_cast<QMessageBox *>(question)->text().contains("'Taken.ol3'"));
            WithNextBox(type("Free"));
            Press(question, Qt::Key_Return);
        });
        type("Taken")(dialog);
    });
    EXPECT_EQ(AskSaveFile(nullptr, "Save", folder, "Show.ol3", "Shows (*.ol3)", "ol3"), home.filePath("Free.ol3"));
}

TEST_F(ModalBoxesTest, WhatWouldBeLostIsNamedAndReturnKeepsIt) {
    EXPECT_EQ(NameThings("Fixture", {"Par.3"}), "Fixture 'Par.3'");
    EXPECT_EQ(NameThings("Fixture", {"Par.3", "Par.4"}), "Fixture 'Par.3', 'Par.4'");

    // Both questions take the same arguments and follow the same rules, so they share the checks.
    for (const auto ask : {AskToRemove, AskToReplace}) {
        WithNextBox([](QWidget *box) {
            EXPECT_TRUE(qobject_cast<QMessageBox *>(box)->text().contains("Scene 'Red'"));
            Press(box, Qt::Key_Y);
            // A message box can answer to the bare letter of a button with an animated click,
            // which holds the button down before it is clicked. Looking at isDown() catches that
            // before an answer is given.
            EXPECT_FALSE(qobject_cast<QMessageBox *>(box)->button(QMessageBox::Yes)->isDown()) << "it plays a scene";
            Press(box, Qt::Key_Return);
        });
        EXPECT_FALSE(ask(nullptr, "Scene 'Red'"));
        // Only a click on the button itself agrees; Return above has chosen to keep things.
        WithNextBox([](QWidget *box) { qobject_cast<QMessageBox *>(box)->button(QMessageBox::Yes)->click(); });
        EXPECT_TRUE(ask(nullptr, "Scene 'Red'"));
    }
}

TEST_F(ModalBoxesTest, ATextIsReturnedWhenItIsConfirmed) {
    for (const bool confirmed : {true, false}) {
        WithNextBox([confirmed](QWidget *box) {
            EXPECT_EQ(qobject_cast<QInputDialog *>(box)->textValue(), "Page 1");
            qobject_cast<QInputDialog *>(box)->setTextValue("Page 2");
            Press(box, confirmed ? Qt::Key_Return : Qt::Key_Escape);
        });
        // An empty text stands for a cancelled box, although "Page 2" had been entered.
        EXPECT_EQ(AskText(nullptr, "Page", "Name", "Page 1"), confirmed ? "Page 2" : "");
    }
}

TEST_F(ModalBoxesTest, APasswordIsNotShown) {
    WithNextBox([](QWidget *box) {
        EXPECT_EQ(box->findChild<QLineEdit *>()->echoMode(), QLineEdit::Password);
        qobject_cast<QInputDialog *>(box)->setTextValue("secret");
        Press(box, Qt::Key_Return);
    });
    // The typed text goes to the function passed in, whose verdict decides the result.
    EXPECT_TRUE(AskPassword(nullptr, "Lock", {}, [](const QString &typed) { return typed == "secret"; }));
}

}  // namespace
