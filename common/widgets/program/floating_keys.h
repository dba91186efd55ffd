#pragma once

class QWidget;

/// Keys that nothing in a floating window uses go on to its parent, so that the triggers of the main window work there
/// too. Escape stays with the window.
void PassKeysToParent(QWidget &floating);
