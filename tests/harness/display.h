#pragma once

#include <QImage>

#include "tests/harness/child.h"
#include "tests/harness/folder.h"

/// An X display of its own, with a window manager, so that windows get the focus and maximise.
/// Clicks and keys are real ones: they go through the X server to whatever window is there.
/// Throws std::runtime_error when no display can be started.
class CDisplay {
public:
    explicit CDisplay(QSize size = {1920, 1080});

    /// What the program's environment variable DISPLAY must hold.
    QByteArray Name() const { return name; }

    void Click(QPoint position, int button = 1);
    void DoubleClick(QPoint position);
    void Drag(QPoint from, QPoint to);
    /// Only what an American keyboard has: other letters get lost when the machine is busy.
    void Type(const QString &text);
    /// One key with its modifiers, named as xdotool does: "ctrl+s", "alt+F4", "Return".
    void Key(const QString &key);

    /// Runs xdotool on this display and returns what it printed. Gives up after `timeoutMs`.
    QByteArray Tool(const QStringList &arguments, int timeoutMs = 10000) const;
    /// How far the hand moves the mouse between press and release, whenever it clicks.
    QPoint slip{2, 2};

    /// The visible windows whose titles match.
    QList<qulonglong> Windows(const QString &titlePattern = ".") const;
    bool IsShown(const QString &titlePattern) const { return !Windows(titlePattern).isEmpty(); }

    /// What the screen shows right now.
    QImage Picture() const;

    /// As it goes when the system shuts down, without a word to the programs on it.
    void End();

private:
    bool StartServer(int number, QSize size);
    void StartManager();
    void RunTool(CChild &tool, const QStringList &arguments, int timeoutMs) const;
    QStringList Slipping(const QStringList &steps) const;

    CTestFolder folder;
    QByteArray name;
    CChild server;
    CChild manager;
};
