#include "common/widgets/modal_boxes.h"

#include <QFileDialog>
#include <QFileInfo>
#include <QInputDialog>
#include <QLineEdit>

namespace {

std::function<void()> beforeBoxes;
std::function<void()> afterBoxes;
int openBoxes = 0;

}  // namespace

void SetModalHooks(std::function<void()> before, std::function<void()> after) {
    beforeBoxes = std::move(before);
    afterBoxes = std::move(after);
}

CModalGuard::CModalGuard() {
    if (++openBoxes == 1 && beforeBoxes) {
        beforeBoxes();
    }
}

CModalGuard::~CModalGuard() {
    if (--openBoxes == 0 && afterBoxes) {
        afterBoxes();
    }
}

void ShowInformation(QWidget *parent, const QString &title, const QString &text) {
    const CModalGuard guard;
    QMessageBox::information(parent, title, text, QMessageBox::Ok, QMessageBox::NoButton);
}

QMessageBox::StandardButton AskQuestion(QWidget *parent, const QString &title, const QString &text) {
    const CModalGuard guard;
    return QMessageBox::question(parent, title, text, QMessageBox::Yes | QMessageBox::No, QMessageBox::NoButton);
}

namespace {

QString AskLine(QWidget *parent, const QString &title, const QString &label, QLineEdit::EchoMode echo,
                const QString &text) {
    const CModalGuard guard;
    bool accepted = false;
    const QString typed = QInputDialog::getText(parent, title, label, echo, text, &accepted);
    return accepted ? typed : QString();
}

}  // namespace

QString AskText(QWidget *parent, const QString &title, const QString &label, const QString &text) {
    return AskLine(parent, title, label, QLineEdit::Normal, text);
}

QString AskPassword(QWidget *parent, const QString &title, const QString &label) {
    return AskLine(parent, title, label, QLineEdit::Password, {});
}

QString AskOpenFile(QWidget *parent, const QString &title, QString &folder, const QString &filter) {
    const CModalGuard guard;
    const QString path = QFileDialog::getOpenFileName(parent, title, folder, filter);
    if (!path.isEmpty()) {
        folder = QFileInfo(path).path();
    }
    return path;
}

QString AskSaveFile(QWidget *parent, const QString &title, QString &folder, const QString &name, const QString &filter,
                    const QString &suffix) {
    const CModalGuard guard;
    QFileDialog dialog(parent, title, folder, filter);
    dialog.setAcceptMode(QFileDialog::AcceptSave);
    dialog.setDefaultSuffix(suffix);
    dialog.selectFile(name);
    if (dialog.exec() != QDialog::Accepted || dialog.selectedFiles().isEmpty()) {
        return {};
    }
    const QString path = dialog.selectedFiles().first();
    folder = QFileInfo(path).path();
    return path;
}
