#pragma once

#include <gtest/gtest.h>

#include <QAbstractButton>
#include <QApplication>
#include <QLineEdit>
#include <QListView>
#include <QMessageBox>
#include <QPointer>
#include <QTest>
#include <QTimer>

using Answer = std::function<void(QDialog &)>;

/// Answers the dialogs that open, one after the other. Each one too many or too few fails the test.
class CUser {
public:
    CUser() {
        QObject::connect(&timer, &QTimer::timeout, [this] { Look(); });
        timer.start(5);
    }
    ~CUser() { EXPECT_TRUE(answers.empty()) << "a dialog didn't open"; }

    void Will(std::initializer_list<Answer> more) { answers.append(more); }
    bool WaitUntilDone() {
        return QTest::qWaitFor([this] { return answers.empty() && answered.count(nullptr) == answered.size(); }, 20000);
    }

private:
    void Look() {
        auto *dialog = qobject_cast<QDialog *>(QApplication::activeModalWidget());
        if (!dialog || answered.contains(dialog)) {
            return;
        }
        answered << dialog;
        if (answers.empty()) {
            const auto *box = qobject_cast<QMessageBox *>(dialog);
            ADD_FAILURE() << "unexpected: " << dialog->windowTitle().toStdString() << '\n'
                          << (box ? box->text().toStdString() : "");
            dialog->reject();
        } else {
            // Outside this timer, which has to see the dialogs that an answer opens.
            QTimer::singleShot(0, dialog, [dialog, answer = answers.takeFirst()] { answer(*dialog); });
        }
    }

    QList<Answer> answers;
    QList<QPointer<QDialog>> answered;
    QTimer timer;
};

inline Answer Press(QMessageBox::StandardButton button) {
    return [button](QDialog &box) { dynamic_cast<QMessageBox &>(box).button(button)->click(); };
}

inline Answer TypeAndAccept(const QString &text) {
    return [text](QDialog &dialog) {
        auto *name = dialog.findChild<QLineEdit *>("fileNameEdit");
        if (name) {
            dialog.findChild<QListView *>("listView")->clearSelection();  // it would count more than the name
        }
        (name ? name : dialog.findChild<QLineEdit *>())->setText(text);
        dialog.accept();
    };
}

inline const Answer kCancel = [](QDialog &dialog) { dialog.reject(); };
