#pragma once

#include <QObject>
#include <functional>

class QWidget;

/// What an editor or dialog holds until its tick is pressed. It is a member or child of the editor and lives while that
/// is open, so that whoever leaves it, or closes the program, is asked before work is lost.
///
/// A window or dialog of its own asks by itself at Escape and at its cross; its Cancel button still drops at once. An
/// editor within the main window asks with MayClose.
class CWorkingCopy : public QObject {
public:
    /// `keep` does what the tick does, closing included. False when that can't be done, and the user goes on editing.
    CWorkingCopy(QWidget &editor, std::function<bool()> isChanged, std::function<bool()> keep);
    ~CWorkingCopy();

    /// True when nothing has changed, or the user drops it: the editor then closes as with its Cancel button. False
    /// when he goes back to the editor, or has saved, which has closed it.
    bool MayClose();

    // --- All that are open, for whoever closes the program

    static bool AnyChanged();
    /// The innermost editor first. False when one of them could not be kept.
    static bool KeepAll();

protected:
    bool eventFilter(QObject *object, QEvent *event) override;

private:
    bool HasWork() const;

    QWidget &editor;
    const std::function<bool()> isChanged, keep;
    bool isAsking = false;
};
