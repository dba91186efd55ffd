#pragma once

#include <QWidget>
#include <array>

#include "common/windows/triggers/trigger_surroundings.h"

class CTriggerSet;
class QComboBox;
class QGroupBox;
class QKeyEvent;
class QSpinBox;

/// The key that fires a trigger set, and the inputs of a stand-alone device that do.
class CShortCutTab : public QWidget {
    Q_OBJECT

public:
    /// The surroundings must outlive it. The value box is the dialog's; null when it stands elsewhere.
    CShortCutTab(const CTriggerSet &set, const TriggerSurroundings &surroundings, QSpinBox *valueBox);

    /// Takes the pressed key. False for one that can't fire anything, such as Shift.
    bool LearnKey(const QKeyEvent &event);
    /// The numbers of a button, a remote key and a contact; 0 for none.
    void SetStandAloneInputs(const std::array<quint8, 3> &numbers);
    void Apply(CTriggerSet &set) const;

signals:
    /// By a key that was pressed in the key box, which takes them like the rest of the tab.
    void keyLearned();

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    QGroupBox *MakeKeyGroup(const QString &shortCut, QSpinBox *valueBox);
    QGroupBox *MakeDeviceGroup(const TriggerSurroundings &program);

    QComboBox *keys;
    std::array<QComboBox *, 3> inputs{};
};
