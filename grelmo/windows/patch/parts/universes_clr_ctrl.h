#pragma once

#include <QWidget>
#include <set>

/// Every universe as a cell of its colour, which a click marks.
class CUniversesClrArea : public QWidget {
    Q_OBJECT

public:
    explicit CUniversesClrArea(QWidget *parent);

    QRect CellRect(int universe) const;
    void ClearMarks();

signals:
    void universePressed(int universe);

protected:
    void paintEvent(QPaintEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;

private:
    std::set<int> marked;
};

/// The narrow panel in which they scroll sideways.
class CUniversesClrCtrl : public QWidget {
public:
    explicit CUniversesClrCtrl(QWidget *parent);

    CUniversesClrArea *const area;

protected:
    void paintEvent(QPaintEvent *event) override;
};
