#pragma once

#include <QWidget>
#include <functional>
#include <vector>

class QCheckBox;
class QLabel;

/// The MIDI inputs or the outputs of the machine, with a check box for each that the program is to open.
class CMidiPortsWnd : public QWidget {
    Q_OBJECT

public:
    /// The manager of the inputs or that of the outputs; it has to outlive the window.
    template <class Manager>
    CMidiPortsWnd(Manager &manager, QWidget *parent = nullptr)
        : CMidiPortsWnd(Ports{manager.GetNbDevices(), [&manager](int i) { return manager.GetDeviceName(i); },
                              [&manager](int i) { return manager.IsDeviceOpen(i); },
                              [&manager](int i, bool open) { manager.SetDeviceOpen(i, open); }},
                        parent) {}

    void SetTitle(const QString &title);
    int Count() const { return ports.count; }
    /// Opens the checked ports and closes the others. Returns the names of those that can't be opened.
    QStringList Apply();

private:
    struct Ports {
        int count;
        std::function<QString(int)> name;
        std::function<bool(int)> isOpen;
        std::function<void(int, bool)> setOpen;
    };
    CMidiPortsWnd(const Ports &ports, QWidget *parent);

    const Ports ports;
    QLabel *titleLabel;
    std::vector<QCheckBox *> boxes;
};
