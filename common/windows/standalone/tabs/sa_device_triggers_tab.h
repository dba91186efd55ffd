#pragma once

#include <QStringListModel>
#include <QWidget>
#include <vector>

class CSaSession;
class QComboBox;

/// Gives contact codes to the functions of an interface. A code that a function gets is taken from all scenes and from
/// the other functions.
class CSaDeviceTriggersTab : public QWidget {
public:
    explicit CSaDeviceTriggersTab(CSaSession &session);

private:
    void SetCode(size_t function, int code);
    void ShowCodes();

    CSaSession &session;
    QStringListModel *const codes;  ///< of all lists
    std::vector<QComboBox *> lists;
};
