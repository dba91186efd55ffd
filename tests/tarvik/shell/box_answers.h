#pragma once

#include <QAbstractButton>
#include <QApplication>
#include <QFileDialog>
#include <QLineEdit>
#include <QMessageBox>
#include <QPointer>
#include <QTimer>
#include <functional>

/// Answers the boxes that open while it lives, as a person would, and remembers what they said. A box without an answer
/// is confirmed.
class CBoxAnswers {
public:
    using Answer = std::function<void(QDialog &)>;

    CBoxAnswers() {
        QObject::connect(&timer, &QTimer::timeout, [this] { Look(); });
        timer.start(5);
    }

    CBoxAnswers &Then(Answer answer) {
        answers.append(std::move(answer));
        return *this;
    }
    CBoxAnswers &Cancel() {
        return Then([](QDialog &box) { box.reject(); });
    }
    CBoxAnswers &Press(QMessageBox::StandardButton button) {
        return Then([button](QDialog &box) { static_cast<QMessageBox &>(box).button(button)->click(); });
    }
    CBoxAnswers &Choose(const QString &file) {
        return Then([file](QDialog &box) {
            static_cast<QFileDialog &>(box).selectFile(file);
            box.accept();
        });
    }
    CBoxAnswers &Type(const QString &text) {
        return Then([text](QDialog &box) {
            box.findChild<QLineEdit *>()->setText(text);
            box.accept();
        });
    }

    /// From now on whatever plays may stop, and nothing is saved.
    void LeaveAll() { leavesAll = true; }

    /// What the boxes since the last call said; of those that aren't messages, the title.
    QStringList Said() { return std::exchange(said, {}); }
    bool IsDone() const { return answers.isEmpty(); }

private:
    void Look() {
        auto *box = qobject_cast<QDialog *>(QApplication::activeModalWidget());
        if (!box || box == answered) {
            return;
        }
        answered = box;
        const auto *message = qobject_cast<QMessageBox *>(box);
        said.append(message ? message->text() : box->windowTitle());
        if (leavesAll && message && message->button(QMessageBox::Yes)) {
            const bool asksToSave = message->button(QMessageBox::Cancel);
            message->button(asksToSave ? QMessageBox::No : QMessageBox::Yes)->click();
        } else if (answers.isEmpty()) {
            box->accept();
        } else {
            answers.takeFirst()(*box);
        }
    }

    QTimer timer;
    QVector<Answer> answers;
    QPointer<QDialog> answered;
    QStringList said;
    bool leavesAll = false;
};
