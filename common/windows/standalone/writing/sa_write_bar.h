#pragma once

#include <QWidget>

#include "common/windows/standalone/writing/sa_writer.h"
#include "common/windows/standalone/writing/write_memory_dlg.h"

class QProgressBar;
class QPushButton;

/// The buttons that write the show, erase the memory and let the interfaces play alone, with a gauge of how full the
/// memory of the current one would be.
class CSaWriteBar : public QWidget {
public:
    CSaWriteBar(CSaSession &session, std::vector<SaWriteChoice> choices);

    CSaWriter *const writer;
    /// What goes into the folder that the user chose. As it stands: one image for the current interface, and a backup
    /// beside an image of steps.
    std::function<void(const QString &folder, SaTarget target)> writeToFolder;

private:
    void Write();
    void ResetMemory();
    int PercentUsed() const;
    void ShowState();

    CSaSession &session;
    const std::vector<SaWriteChoice> choices;
    QPushButton *const write, *const reset, *const mode;
    QProgressBar *const gauge;
};
