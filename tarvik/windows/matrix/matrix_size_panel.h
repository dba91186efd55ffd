#pragma once

#include <QWidget>

class CMatrixLayout;
class QCheckBox;
class QComboBox;
class QLabel;
class QSpinBox;

/// The columns and rows of a matrix, and the channels that it uses in each universe. It never lets the matrix grow
/// beyond what fits.
class CMatrixSizePanel : public QWidget {
    Q_OBJECT

public:
    CMatrixSizePanel(CMatrixLayout &matrix, int mostFixtures, QWidget *parent = nullptr);

    /// After fixtures were added or removed: empty places take no channels.
    void UpdateRanges();
    void ApplyMatrixSize();
    /// True while the fields show another size than the matrix has.
    bool HasTypedSize() const;

signals:
    void layoutChanged();
    void sizeApplied();

private:
    QLayout *NewSizeForm();
    QLayout *NewAddressForm();
    void FillFixturesList();
    void OnFixturesPerUniverse();

    CMatrixLayout &matrix;
    const int mostFixtures;
    int capacity;
    QSpinBox *columnsBox, *rowsBox;
    QCheckBox *keepBox;
    QComboBox *firstList, *fixturesList;
    QLabel *lastLabel;
};
