#pragma once

#include <QWidget>
#include <vector>

class CSaSession;
class QComboBox;
class QSpinBox;

/// What the DMX lines of an interface do when it plays alone: their universes, how many channels of each are stored,
/// and the universes of an Art-Net show. Nothing is sent before the memory is written.
class CSaDeviceConfigTab : public QWidget {
public:
    explicit CSaDeviceConfigTab(CSaSession &session);

private:
    struct Line {
        QComboBox *universe, *channels;
    };

    QComboBox *NewUniverseList() const;
    void AddLine();
    void LayOutFull();
    void LayOutCompact();
    void ShowConfig();

    CSaSession &session;
    QComboBox *const ioMode;
    QComboBox *const artNetFirst, *const artNetLast;
    QSpinBox *const inputChannels;
    std::vector<Line> lines;
};
