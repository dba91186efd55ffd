#pragma once

#include <QWidget>

#include "tarvik/document/patching/matrix_layout.h"

class QCheckBox;
class QComboBox;

/// The orders in which addresses can run through a matrix, and the colours of its universes.
class CMatrixOrderPanel : public QWidget {
    Q_OBJECT

public:
    explicit CMatrixOrderPanel(const CMatrixLayout &matrix, QWidget *parent = nullptr);

    /// Only selected fixtures can be sent to a universe.
    void SetHasSelection(bool has);

signals:
    void orderChosen(const MatrixOrder &order, std::optional<int> universe);

private:
    QWidget *NewOrders();
    QWidget *NewLegend(int firstUniverse);
    void Choose(int order);
    void UpdateUniverseList();

    QCheckBox *universeBox;
    QComboBox *universeList;
};
