#include "common/widgets/modal_boxes.h"

#include <QApplication>
#include <QFileDialog>
#include <QFileInfo>
#include <QFileSystemModel>
#include <QHeaderView>
#include <QInputDialog>
#include <QLineEdit>
#include <QMainWindow>
#include <QPointer>
#include <QStyledItemDelegate>
#include <QTimer>
#include <QTreeView>
#include <algorithm>
#include <memory>
#include <vector>

#include "common/base/shown_time.h"
#include "common/base/texts.h"
#include "common/widgets/message_box.h"
#include "common/widgets/program/end_signals.h"

namespace {

std::function<void()> beforeBoxes;
std::function<void()> afterBoxes;
/// The window in which the user was before each box that is open.
std::vector<std::pair<const CModalGuard *, QPointer<QWidget>>> askers;
QPointer<QWidget> mainWindow;  // behind the first of them
QPointer<QWidget> lastAsker;   // while the keyboard is on its way back to it

constexpr int kFocusMs = 200;  // a window manager hands the keyboard on faster

/// The window itself, or the next one behind it that is still there.
QWidget *StandingWindow(QWidget *window) {
    while (window && !window->isVisible()) {
        window = window->parentWidget() ? window->parentWidget()->window() : nullptr;
    }
    return window;
}

/// Where the user is. No window is active just after a dialog has closed.
QWidget *FrontWindow() {
    QWidget *active = QApplication::activeWindow();
    return active ? active : StandingWindow(askers.empty() ? lastAsker : askers.back().second);
}

QMessageBox::StandardButton RunBox(QMessageBox::Icon kind, QWidget *parent, const QString &title, const QString &text,
                                   QMessageBox::StandardButtons buttons,
                                   QMessageBox::StandardButton preset = QMessageBox::NoButton) {
    const CModalGuard guard;
    CMessageBox box(kind, title, text, buttons, parent);
    box.setDefaultButton(preset);
    return box.Run();
}

constexpr int kNameColumn = 0, kSizeColumn = 1, kDateColumn = 3;

/// Sizes and dates of files, which Qt writes as the system does: in other digits, perhaps.
class CFileFacts : public QStyledItemDelegate {
public:
    using QStyledItemDelegate::QStyledItemDelegate;

protected:
    void initStyleOption(QStyleOptionViewItem *option, const QModelIndex &index) const override {
        QStyledItemDelegate::initStyleOption(option, index);
        const auto &files = static_cast<const QFileSystemModel &>(*index.model());
        if (index.column() == kDateColumn) {
            const QDateTime changed = files.lastModified(index);
            option->text = ShownDate(changed.date()) + QLocale::c().toString(changed.time(), QStringLiteral("  hh:mm"));
        } else if (!files.isDir(index)) {
            option->text = TextLocale().formattedDataSize(files.size(index));
        }
    }
};

/// Qt leaves too little room for sizes and dates, and a click that slips would move a file into the folder below it.
void Prepare(QFileDialog &dialog) {
    if (auto *files = dialog.findChild<QTreeView *>()) {
        for (const int column : {kSizeColumn, kDateColumn}) {
            files->setItemDelegateForColumn(column, new CFileFacts(files));
        }
        files->header()->setSectionResizeMode(QHeaderView::ResizeToContents);
        files->header()->setSectionResizeMode(kNameColumn, QHeaderView::Stretch);
    }
    for (const char *name : {"treeView", "listView"}) {
        if (auto *files = dialog.findChild<QAbstractItemView *>(name)) {
            files->setDragDropMode(QAbstractItemView::DragOnly);  // to the places beside them
        }
    }
    dialog.resize(dialog.size().expandedTo({800, 480}));
}

/// The box stays when the dialog closes over which it came: the user may not have read it.
void Outlast(QWidget *dialog, QWidget *box) {
    if (auto *closing = qobject_cast<QDialog *>(dialog)) {
        QObject::connect(closing, &QDialog::finished, box, [closing, box] {
            QWidget *next = StandingWindow(closing);
            box->setParent(next, box->windowFlags());
            box->show();
            Outlast(next, box);
        });
    }
}

/// A program that has just started may have no active window yet, and its own would come to lie over a box of nobody.
QWidget *ShownMainWindow() {
    for (QWidget *window : QApplication::topLevelWidgets()) {
        if (window->isVisible() && qobject_cast<QMainWindow *>(window)) {
            return window;
        }
    }
    return nullptr;
}

/// `waits`: nothing else can be done before it is read.
void PostBox(QMessageBox::Icon kind, const QString &title, const QString &text, bool waits) {
    QWidget *front = QApplication::activeModalWidget();
    while (qobject_cast<QMessageBox *>(front)) {
        front = front->parentWidget();  // it would take this one along when it closes
    }
    front = front ? front : FrontWindow();
    auto *box = new CMessageBox(kind, title, text, QMessageBox::Ok, front ? front : ShownMainWindow());
    box->setAttribute(Qt::WA_DeleteOnClose);
    box->setModal(waits);
    box->setAttribute(Qt::WA_ShowWithoutActivating, !waits);
    if (waits) {
        QObject::connect(box, &QObject::destroyed, [guard = std::make_shared<CModalGuard>()] {});
    }
    box->show();
    Outlast(box->parentWidget(), box);
}

QString AskLine(QWidget *parent, const QString &title, const QString &label, QLineEdit::EchoMode echo,
                const QString &text) {
    const CModalGuard guard;
    bool accepted = false;
    const QString typed = QInputDialog::getText(parent, title, label, echo, text, &accepted);
    return accepted ? typed : QString();
}

/// What is typed is a name, whatever dots it has.
QString WithSuffix(const QString &path, const QString &suffix) {
    const QString ending = '.' + suffix;
    return path.endsWith(ending, Qt::CaseInsensitive) ? path : path + ending;
}

/// Cameras write "IMG_0101.JPG", and the dialogs of some desktops take "*.jpg" at its word.
QString WithCapitals(QString filter) {
    const int begin = filter.lastIndexOf('(') + 1, end = filter.lastIndexOf(')');
    return filter.insert(end, ' ' + filter.mid(begin, end - begin).toUpper());
}

/// A dialog that closes together with its question leaves the keyboard to nobody: the show's keys would be dead.
void ReturnKeyboard(QWidget *asker) {
    lastAsker = nullptr;
    // One that is still there has asked for the keyboard, and a busy window manager is about to hand it on. But while a
    // dialog that only hides has it, a window manager doesn't hear of the wish.
    QWidget *standing = StandingWindow(asker), *heir = standing ? standing : mainWindow.data();
    const QWidget *active = QApplication::activeWindow();
    const bool isPassedOver = active == mainWindow && heir && heir->windowType() == Qt::Tool;
    if (heir && (!active || isPassedOver) && !QApplication::activeModalWidget()) {
        heir->activateWindow();
    }
}

}  // namespace

void SetModalHooks(std::function<void()> before, std::function<void()> after) {
    beforeBoxes = std::move(before);
    afterBoxes = std::move(after);
}

CModalGuard::CModalGuard() {
    askers.emplace_back(this, FrontWindow());
    if (askers.size() > 1) {
        return;
    }
    mainWindow = askers.front().second;
    while (mainWindow && mainWindow->parentWidget()) {
        mainWindow = mainWindow->parentWidget()->window();
    }
    if (beforeBoxes) {
        beforeBoxes();
    }
}

CModalGuard::~CModalGuard() {
    const auto own = std::find_if(askers.begin(), askers.end(), [this](const auto &one) { return one.first == this; });
    const QPointer<QWidget> asker = own->second;
    askers.erase(own);
    if (askers.empty()) {
        lastAsker = asker;
        if (afterBoxes) {
            afterBoxes();
        }
    }
    // Window managers pass over tool windows: the next keys would go to the main window behind. If the answer closes
    // the tool window too, it must not ask for the keyboard first.
    QTimer::singleShot(0, qApp, [asker] {
        QWidget *heir = StandingWindow(asker);
        const QWidget *modal = QApplication::activeModalWidget();
        if (heir && heir->windowType() == Qt::Tool && (!modal || modal == heir)) {
            heir->activateWindow();
        }
    });
    if (askers.empty()) {
        QTimer::singleShot(kFocusMs, qApp, [asker] { ReturnKeyboard(asker); });
    }
}

void ShowInformation(QWidget *parent, const QString &title, const QString &text) {
    RunBox(QMessageBox::Information, parent, title, text, QMessageBox::Ok);
}

void ShowWarning(QWidget *parent, const QString &title, const QString &text) {
    RunBox(QMessageBox::Warning, parent, title, text, QMessageBox::Ok);
}

void ShowError(QWidget *parent, const QString &title, const QString &text) {
    RunBox(QMessageBox::Critical, parent, title, text, QMessageBox::Ok);
}

void PostInformation(const QString &title, const QString &text) {
    PostBox(QMessageBox::Information, title, text, true);
}

void PostWarning(const QString &text) {
    PostBox(QMessageBox::Warning, Translate(Text::Warning), text, false);
}

QMessageBox::StandardButton AskQuestion(QWidget *parent, const QString &title, const QString &text) {
    return RunBox(QMessageBox::Question, parent, title, text, QMessageBox::Yes | QMessageBox::No);
}

QString NameThings(const QString &kind, const QStringList &names) {
    constexpr int kMostNames = 2;
    QStringList shown;
    for (const QString &name : names.mid(0, names.size() > kMostNames ? 1 : kMostNames)) {
        shown.append('\'' + name + '\'');
    }
    const QString things = (kind + ' ' + shown.join(QStringLiteral(", "))).trimmed();
    return names.size() > kMostNames ? Translate(Text::AndOthers).arg(things, QString::number(names.size() - 1))
                                     : things;
}

bool AskBeforeLoss(QWidget *parent, const QString &question) {
    return IsRescuing() || RunBox(QMessageBox::Question, parent, Translate(Text::Warning), question,
                                  QMessageBox::Yes | QMessageBox::No, QMessageBox::No) == QMessageBox::Yes;
}

bool AskToRemove(QWidget *parent, const QString &things) {
    return AskBeforeLoss(parent, Translate(Text::RemoveQuestion) + '\n' + things);
}

bool AskToReplace(QWidget *parent, const QString &things) {
    return AskBeforeLoss(parent, Translate(Text::ReplaceQuestion) + '\n' + things);
}

bool AskToGoOn(QWidget *parent, const QString &title, const QString &text) {
    return IsRescuing() || RunBox(QMessageBox::Warning, parent, title, text, QMessageBox::Ok | QMessageBox::Cancel,
                                  QMessageBox::Cancel) == QMessageBox::Ok;
}

QMessageBox::StandardButton AskToSave(QWidget *parent, const QString &title, const QString &thing) {
    return RunBox(QMessageBox::Question, parent, title, Translate(Text::SaveChangesQuestion) + '\n' + thing,
                  QMessageBox::Yes | QMessageBox::No | QMessageBox::Cancel);
}

QString AskText(QWidget *parent, const QString &title, const QString &label, const QString &text) {
    return AskLine(parent, title, label, QLineEdit::Normal, text);
}

bool AskPassword(QWidget *parent, const QString &title, const QString &locked,
                 const std::function<bool(const QString &)> &isRight) {
    const QString label = Translate(Text::Password) + QStringLiteral(" :");
    const QString typed =
        AskLine(parent, title, locked.isEmpty() ? label : locked + '\n' + label, QLineEdit::Password, {});
    if (typed.isEmpty()) {
        return false;
    }
    const bool isOpen = isRight(typed);
    if (!isOpen) {
        ShowWarning(parent, title, Translate(Text::WrongPassword));
    }
    return isOpen;
}

QString AskOpenFile(QWidget *parent, const QString &title, QString &folder, const QString &filter) {
    const CModalGuard guard;
    QFileDialog dialog(parent, title, folder, WithCapitals(filter));
    dialog.setFileMode(QFileDialog::ExistingFile);
    Prepare(dialog);
    if (dialog.exec() != QDialog::Accepted || dialog.selectedFiles().isEmpty()) {
        return {};
    }
    const QString path = dialog.selectedFiles().first();
    folder = QFileInfo(path).path();
    return path;
}

QString AskFolder(QWidget *parent, const QString &title, const QString &folder) {
    const CModalGuard guard;
    QFileDialog dialog(parent, title, folder);
    dialog.setFileMode(QFileDialog::Directory);
    dialog.setOption(QFileDialog::ShowDirsOnly);
    Prepare(dialog);
    return dialog.exec() == QDialog::Accepted ? dialog.selectedFiles().value(0) : QString();
}

QString AskSaveFile(QWidget *parent, const QString &title, QString &folder, const QString &name, const QString &filter,
                    const QString &suffix) {
    if (IsRescuing()) {  // it may have any name, but none that is taken
        QString path = WithSuffix(folder + '/' + name, suffix);
        while (QFileInfo::exists(path)) {
            path.insert(path.size() - suffix.size() - 1, '~');
        }
        return path;
    }
    const CModalGuard guard;
    QFileDialog dialog(parent, title, folder, filter);
    dialog.setAcceptMode(QFileDialog::AcceptSave);
    dialog.setOption(QFileDialog::DontConfirmOverwrite);  // it would look for a file without the suffix
    dialog.selectFile(name);
    Prepare(dialog);
    while (dialog.exec() == QDialog::Accepted && !dialog.selectedFiles().isEmpty()) {
        const QFileInfo file(WithSuffix(dialog.selectedFiles().first(), suffix));
        if (!file.exists() || AskToReplace(parent, NameThings({}, {file.fileName()}))) {
            folder = file.path();
            return file.filePath();
        }
    }
    return {};
}
