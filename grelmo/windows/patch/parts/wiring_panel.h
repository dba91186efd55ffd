#pragma once

#include <QScrollArea>

struct AddressRange;
class OLButtonsWnd;
class QCheckBox;
class QComboBox;
class QVBoxLayout;

/// The column beside a grid: how each universe is filled, and the ways in the plane and along Z. It scrolls on a low
/// screen.
class CWiringPanel : public QScrollArea {
    Q_OBJECT

public:
    explicit CWiringPanel(int zWay);

    /// After a page has added controls of its own.
    void FitWidth();
    void ShowRange(const AddressRange &range);
    void ShowZ(bool on) { zSection->setVisible(on); }
    void ShowZWay(int way);

    QComboBox *const firstAddress, *const perUniverse;
    QCheckBox *const stopsAtEndOfZ;
    OLButtonsWnd *const xyWays, *const zWays;
    /// For a page's own controls: below the two kinds of buttons, and below all.
    QVBoxLayout *xyLayout, *zLayout, *const column;

signals:
    /// Another first address comes with as many as fit behind it.
    void rangeChosen(int firstAddress, int perUniverse);
    void zWayChosen(int zWay);

private:
    QWidget *AddSection(const QString &title, QLayout *content);

    QWidget *zSection;
    int blockChannels = 1;
};
