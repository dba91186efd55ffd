#pragma once

#include <QWidget>

class CTriggerSet;

/// A strip that shows what fires a control: a small picture for each kind of trigger, with its key, number or channel.
class CTriggerSummary : public QWidget {
    Q_OBJECT

public:
    explicit CTriggerSummary(QWidget *parent = nullptr);

    /// Null for none. The strip reads the set whenever it is painted, so call it again before the set goes.
    void SetTriggerSet(const CTriggerSet *set);

protected:
    void paintEvent(QPaintEvent *event) override;

private:
    const CTriggerSet *triggers = nullptr;
};
