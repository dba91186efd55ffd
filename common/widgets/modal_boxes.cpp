#include "common/widgets/modal_boxes.h"

#include <QApplication>
#include <QFileDialog>
#include <QFileInfo>
#include <QInputDialog>
#include <QLineEdit>
#include <memory>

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

void ShowWarning(QWidget *parent, const QString &title, const QString &text) {
    const CModalGuard guard;
    QMessageBox::warning(parent, title, text);
}

void PostInformation(const QString &title, const QString &text) {
    QWidget *front = QApplication::activeModalWidget();
    while (qobject_cast<QMessageBox *>(front)) {
        front = front->parentWidget();  // it would take this one along when it closes
    }
    auto *box = new QMessageBox(QMessageBox::Information, title, text, QMessageBox::Ok,
                                front ? front : QApplication::activeWindow());
    box->setAttribute(Qt::WA_DeleteOnClose);
    QObject::connect(box, &QObject::destroyed, [guard = std::make_shared<CModalGuard>()] {});
    box->show();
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
