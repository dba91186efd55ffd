#pragma once

#include <Qt>
#include <functional>
#include <utility>
#include <vector>

class QWidget;

// Delete and Ctrl+A, C, V, X, Y, Z belong to what the user works in: the pane in which he clicked or dropped something
// last. Where that has no use for them they do nothing. A field that he types in keeps them for its text, and a dialog
// keeps them from all that lies behind it.

enum class EditingKey { Remove, SelectAll, Copy, Paste, Cut, Redo, Undo };

using EditingCommands = std::vector<std::pair<EditingKey, std::function<void()>>>;

enum class EditingPane {
    Plain,
    Editor,  ///< has the keys as soon as it is shown, and after each click that no other pane wants
};

/// Another call for the same pane takes the place of the first.
void OfferEditingKeys(QWidget &pane, EditingCommands commands, EditingPane kind = EditingPane::Plain);
/// A pane whose clicks only help others, as long as that holds.
void WithdrawEditingKeys(QWidget &pane);

/// Whether it lies in a pane that was offered as an editor.
bool IsInEditor(const QWidget &widget);

/// Such a key fires no trigger, also where nobody has a use for it.
bool IsEditingKey(int key, Qt::KeyboardModifiers modifiers);
