#pragma once

#include <QWidget>

#include "sorvane/link/store/customs.h"

namespace sorvane {

/// One set of the icon library to choose from. The choice stays while other sets are shown.
class CIconList : public QWidget {
    Q_OBJECT

public:
    explicit CIconList(QWidget *parent);

    void ShowIconSet(int set);
    void SetSelection(const IconRef &icon);
    IconRef Selection() const { return selection; }
    QRect CellRect(int index) const;

signals:
    void selChanged();

protected:
    void paintEvent(QPaintEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;

private:
    int shownSet = 0;
    IconRef selection;
};

}  // namespace sorvane
