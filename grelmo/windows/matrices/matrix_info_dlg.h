#pragma once

#include <QDialog>
#include <QVector>

class CArtNetNode;
class CMatrixLayout;

/// What a matrix, or the volume, occupies: a row for each universe, with the node that sends it.
class CMatrixInfoDlg : public QDialog {
public:
    CMatrixInfoDlg(const CMatrixLayout &layout, int matrix, const QVector<CArtNetNode> &nodes, QWidget *parent);
};

/// Its rows.
class CMatrixInfoWnd : public QWidget {
public:
    struct Row {
        int universe;
        QString addresses;
        QString node;  // empty for none
    };

    CMatrixInfoWnd(const CMatrixLayout &layout, int matrix, const QVector<CArtNetNode> &nodes, QWidget *parent);

    const std::vector<Row> rows;

protected:
    void paintEvent(QPaintEvent *event) override;
};
