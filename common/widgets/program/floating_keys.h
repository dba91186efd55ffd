#pragma once

class QWidget;

// In the main window and in what floats around it, keys are triggers, except while the user types into a field.

/// Keys that nothing in a floating window uses go on to its parent, so that the triggers of the main window work there
/// too. Escape stays with the window.
void PassKeysToParent(QWidget &floating);

/// For a window without a parent, which would be deaf to the shortcuts of the main one's menus.
void ShareShortcuts(const QWidget &mainWindow, QWidget &window);

/// Whether a dialog, a menu or a list keeps the keys for itself.
bool IsKeyboardTaken();

/// The text or number that has the keyboard; null for none.
QWidget *TypedField();
/// Whether the field is one of an editor or a dialog. There Tab goes on to the next, and no key is a trigger.
bool IsInForm(const QWidget &field);
/// Gives the keyboard back to the show.
void LeaveField(QWidget &field);
