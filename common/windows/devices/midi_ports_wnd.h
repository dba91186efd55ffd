#pragma once

#include <QWidget>
#include <functional>
#include <vector>

class QCheckBox;
class QHBoxLayout;
class QLabel;
class QScrollArea;

/// The MIDI inputs or the outputs of the machine, with a check box for each that the program is to open.
/// One that was unplugged stays, so that the user sees which is missing, and may do without it.
class CMidiPortsWnd : public QWidget {
    Q_OBJECT

public:
    /// The manager of the inputs or that of the outputs; it has to outlive the window.
    template <class Manager>
    CMidiPortsWnd(Manager &manager, QWidget *parent = nullptr)
        : CMidiPortsWnd(Ports{[&manager] { return manager.GetNbDevices(); },
                              [&manager](int i) { return manager.GetDeviceName(i); },
                              [&manager](int i) { return manager.IsDeviceHere(i); },
                              [&manager](int i) { return manager.IsDeviceWanted(i); },
                              [&manager](int i) { return manager.IsDeviceOpen(i); },
                              [&manager](int i, bool open) { manager.SetDeviceOpen(i, open); }},
                        parent) {}

    void SetTitle(const QString &title);
    void SetEmptyNotice(const QString &notice);  ///< stands in the list while there is no port
    QHBoxLayout &Head() { return *head; }        ///< holds the title, and has room for buttons

    void Refresh();  ///< after the manager has looked for ports anew
    int Count() const { return int(boxes.size()); }
    /// Opens the checked ports and closes the others. Returns the names of those that the user has just checked and
    /// that can't be opened; of others he knows by the program's icon.
    QStringList Apply();

private:
    struct Ports {
        std::function<int()> count;
        std::function<QString(int)> name;
        std::function<bool(int)> isHere, isWanted, isOpen;
        std::function<void(int, bool)> setOpen;
    };
    CMidiPortsWnd(const Ports &ports, QWidget *parent);

    const Ports ports;
    QLabel *titleLabel;
    QHBoxLayout *head;
    QScrollArea *area;
    QString emptyNotice;
    std::vector<QCheckBox *> boxes;
};

/// Applies both lists; one box names all ports that can't be opened.
void ApplyMidiPorts(CMidiPortsWnd &inputs, CMidiPortsWnd &outputs);
