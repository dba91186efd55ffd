#pragma once

#include <QObject>
#include <QPointer>
#include <QVector>
#include <functional>

class QWidget;

/// What an editor or dialog holds until its tick is pressed. It is a member or child of the editor and lives while that
/// is open, so that whoever leaves it, or closes the program, is asked before work is lost.
///
/// A window or dialog of its own asks by itself at Escape and at its cross; its Cancel button still drops at once. An
/// editor within the main window asks with MayClose. The question names what is edited by its window title, which any
/// widget can have.
class CWorkingCopy : public QObject {
public:
    /// `keep` does what the tick does, closing included. False when that can't be done, and the user goes on editing.
    /// `drop` does what the Cancel button does, without a question; a dialog needs none to be rejected.
    CWorkingCopy(QWidget &editor, std::function<bool()> isChanged, std::function<bool()> keep,
                 std::function<void()> drop = {});
    ~CWorkingCopy();

    /// True when nothing has changed, or the user drops it: the editor then closes as with its Cancel button. False
    /// when he goes back to the editor, or has saved, which has closed it.
    bool MayClose();

    // --- All that are open, for whoever closes the program

    static bool AnyChanged();
    /// Asks about each that has changed, the innermost editor first, and keeps or drops it. False when the user goes
    /// back to one of them, or it could not be kept.
    static bool AskAll();
    /// Without a question, for a program that is told to end: what can't be kept stays open.
    static void KeepAll();

protected:
    bool eventFilter(QObject *object, QEvent *event) override;

private:
    static QVector<QPointer<CWorkingCopy>> InnermostFirst();
    bool HasWork() const;
    QString Name() const;
    void Drop();

    QWidget &editor;
    const std::function<bool()> isChanged, keep;
    const std::function<void()> drop;
    bool isAsking = false, isKeeping = false;
};
