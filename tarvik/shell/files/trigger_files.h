#pragma once

#include <QString>

class QWidget;

/// Reads and writes the file that holds the triggers of presets and channels. The show names it.
class CTriggerFiles {
public:
    explicit CTriggerFiles(QWidget &window) : window(window) {}

    void OpenTriggers();
    /// Only when they changed. Asks for a name when there is no file yet; `showPath` gives the first choice. False when
    /// they still aren't saved.
    bool SaveTriggers(const QString &showPath);
    /// For a show that gets another name: a trigger file of its own lies beside it, and the old show keeps the other
    /// one.
    bool SaveTriggersAs(const QString &showPath);
    /// The first ones of a show, without a question: its automatic saving asks nothing.
    bool SaveFirstTriggers(const QString &showPath);
    void ResetTriggers();

private:
    bool Write(const QString &path);
    bool WriteBeside(const QString &showPath);

    QWidget &window;
};
