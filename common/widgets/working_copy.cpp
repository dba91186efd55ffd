#include "common/widgets/working_copy.h"

#include <QKeyEvent>
#include <QPointer>
#include <algorithm>

#include "common/base/texts.h"
#include "common/widgets/modal_boxes.h"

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

CWorkingCopy::CWorkingCopy(QWidget &editedIn, std::function<bool()> hasChanged, std::function<bool()> keepIt)
    : editor(editedIn), isChanged(std::move(hasChanged)), keep(std::move(keepIt)) {
    OpenCopies().append(this);
    editor.installEventFilter(this);
}

CWorkingCopy::~CWorkingCopy() {
    OpenCopies().removeOne(this);
}

bool CWorkingCopy::MayClose() {
    if (isAsking) {
        return false;
    }
    if (!isChanged()) {
        return true;
    }
    const QPointer<CWorkingCopy> self(this);
    isAsking = true;
    const auto answer = AskQuestion(&editor, editor.window()->windowTitle(), Translate(Text::SaveChangesQuestion));
    if (!self) {
        return false;
    }
    isAsking = false;
    if (answer == QMessageBox::Yes) {
        keep();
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

/// A dialog that was left may only not yet be deleted.
bool CWorkingCopy::HasWork() const {
    return (!editor.isWindow() || editor.isVisible()) && isChanged();
}

bool CWorkingCopy::AnyChanged() {
    const auto &copies = OpenCopies();
    return std::any_of(copies.begin(), copies.end(), std::mem_fn(&CWorkingCopy::HasWork));
}

bool CWorkingCopy::KeepAll() {
    QVector<QPointer<CWorkingCopy>> copies;
    for (CWorkingCopy *copy : OpenCopies()) {
        copies.prepend(copy);
    }
    return std::all_of(copies.begin(), copies.end(),
                       [](const auto &copy) { return !copy || !copy->HasWork() || copy->keep(); });
}
