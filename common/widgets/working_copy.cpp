#include "common/widgets/working_copy.h"

#include <QDialog>
#include <QKeyEvent>
#include <algorithm>

#include "common/base/texts.h"
#include "common/widgets/modal_boxes.h"
#include "common/widgets/program/end_signals.h"

namespace {

/// In the order in which they were opened.
QVector<CWorkingCopy *> &OpenCopies() {
    static QVector<CWorkingCopy *> copies;
    return copies;
}

bool IsEscape(const QEvent &keyEvent) {
    return static_cast<const QKeyEvent &>(keyEvent).matches(QKeySequence::Cancel);
}

bool IsLeaving(const QEvent &event) {
    return event.type() == QEvent::Close || (event.type() == QEvent::KeyPress && IsEscape(event));
}

}  // namespace

CWorkingCopy::CWorkingCopy(QWidget &editedIn, std::function<bool()> hasChanged, std::function<bool()> keepIt,
                           std::function<void()> dropIt)
    : editor(editedIn), isChanged(std::move(hasChanged)), keep(std::move(keepIt)), drop(std::move(dropIt)) {
    OpenCopies().append(this);
    editor.installEventFilter(this);
}

CWorkingCopy::~CWorkingCopy() {
    OpenCopies().removeOne(this);
}

bool CWorkingCopy::MayClose() {
    if (isAsking || isKeeping) {
        return false;
    }
    if (!isChanged() || IsToldToEnd()) {
        return true;
    }
    const QPointer<CWorkingCopy> self(this);
    isAsking = true;
    // The title of the program's own window names a file, which isn't what the question is about.
    const QWidget *window = editor.window();
    const QString title = window->parentWidget() ? window->windowTitle() : QCoreApplication::applicationName();
    const auto answer = AskToSave(&editor, title, Name());
    if (!self) {
        return false;
    }
    isAsking = false;
    const bool isAlone = answer == QMessageBox::NoButton;  // who would go on with what can't be kept?
    if (answer == QMessageBox::Yes || isAlone) {
        return !keep() && isAlone;
    }
    return answer == QMessageBox::No;
}

bool CWorkingCopy::eventFilter(QObject *object, QEvent *event) {
    if (event->type() == QEvent::ShortcutOverride && IsEscape(*event)) {
        event->accept();  // or the Cancel button, whose shortcut it may be, would drop everything
        return true;
    }
    if (object != &editor || !editor.isWindow() || !editor.isVisible() || !IsLeaving(*event) || MayClose()) {
        return false;
    }
    event->setAccepted(event->type() != QEvent::Close);
    return true;
}

QString CWorkingCopy::Name() const {
    const QWidget *named = &editor;
    while (named->windowTitle().isEmpty() && named->parentWidget()) {
        named = named->parentWidget();
    }
    return NameThings({}, {named->windowTitle()});
}

void CWorkingCopy::Drop() {
    if (drop) {
        drop();
    } else if (auto *dialog = qobject_cast<QDialog *>(&editor)) {
        dialog->reject();
    }
}

/// One that was left may only not yet be deleted.
bool CWorkingCopy::HasWork() const {
    return editor.window()->isVisible() && isChanged();
}

bool CWorkingCopy::AnyChanged() {
    const auto &copies = OpenCopies();
    return std::any_of(copies.begin(), copies.end(), std::mem_fn(&CWorkingCopy::HasWork));
}

QVector<QPointer<CWorkingCopy>> CWorkingCopy::InnermostFirst() {
    QVector<QPointer<CWorkingCopy>> copies;
    for (CWorkingCopy *copy : OpenCopies()) {
        copies.prepend(copy);
    }
    return copies;
}

bool CWorkingCopy::AskAll() {
    const auto copies = InnermostFirst();
    return std::all_of(copies.begin(), copies.end(), [](const auto &copy) {
        if (!copy || !copy->HasWork()) {
            return true;
        }
        if (copy->MayClose()) {
            copy->Drop();
            return true;
        }
        return !copy || !copy->HasWork();  // kept
    });
}

void CWorkingCopy::KeepAll() {
    for (const auto &copy : InnermostFirst()) {
        // The screen may go meanwhile, and whoever hears of it begins anew with the others.
        if (copy && copy->HasWork() && !std::exchange(copy->isKeeping, true)) {
            copy->keep();
            if (copy) {
                copy->isKeeping = false;
            }
        }
    }
}
