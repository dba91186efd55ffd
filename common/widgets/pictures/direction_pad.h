#pragma once

#include <QPixmap>
#include <QVector>
#include <QWidget>
#include <functional>

/// Where a press gives which value.
struct DirZone {
    QRect rect;
    int value;
};

/// A picture of arrows, one of which is chosen.
class CDirectionPad : public QWidget {
    Q_OBJECT

public:
    /// The first zone at the pointer counts. The picture belongs to a value.
    CDirectionPad(const QSize &size, const QVector<DirZone> &zones, std::function<QPixmap(int value)> picture,
                  int value, QWidget *parent = nullptr);

    void SetZones(const QVector<DirZone> &newZones);
    void SetValue(int newValue);  ///< without a signal
    /// A press on the chosen arrow gives 0.
    void SetToggle(bool on) { toggles = on; }
    int Value() const { return value; }
    QRect ZoneOf(int zoneValue) const;  ///< null for none

signals:
    /// Only for another value than before.
    void valuePicked(int value);

protected:
    void mousePressEvent(QMouseEvent *event) override;
    void paintEvent(QPaintEvent *event) override;

private:
    QVector<DirZone> zones;
    const std::function<QPixmap(int)> picture;
    int value;
    bool toggles = false;
};
