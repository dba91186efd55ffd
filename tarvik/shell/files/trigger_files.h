#pragma once

#include <QString>
#include <functional>

class QWidget;

/// The file that holds the triggers of presets and channels. The show names it, and is saved with it.
class CTriggerFiles {
public:
    explicit CTriggerFiles(QWidget &window) : window(window) {}

    // What the user asks for
    void OpenTriggers();
    /// Only when they changed. `then` is called when they are written.
    void SaveTriggers(const std::function<void()> &then = {});
    void ResetTriggers();

    /// Where the triggers go when the show is saved at `showPath`; `use` gets the path once the disk has answered, and
    /// an empty one when they aren't saved. A show with a new name gets a file of its own. `asks`: the user may be
    /// asked for a name.
    void FindPlace(const QString &showPath, bool asks, const std::function<void(const QString &path)> &use);

private:
    void Read(const QString &path);
    QString AskName(const QString &showPath);

    QWidget &window;
};
