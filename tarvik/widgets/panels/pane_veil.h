#pragma once

class QWidget;

/// Enables a pane, or disables it and lays a veil over it: the desk's controls paint themselves, and look the same in
/// both states.
void EnablePane(QWidget &pane, bool on);
