#pragma once

#include <QWidget>

namespace sorvane {

class CChannelCells;

/// Sixteen pages on a track, between the two buttons that turn one.
class CChannelsScrollBar : public QWidget {
    Q_OBJECT

public:
    explicit CChannelsScrollBar(QWidget *parent);

signals:
    void pageMoved(int page);

protected:
    void paintEvent(QPaintEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;

private:
    QRect Track() const;
    void TurnTo(int newPage);

    int page = 0;
};

/// Channel cells between the buttons for the universes and the bar for the pages.
class CChannelsGridTab : public QWidget {
public:
    CChannelsGridTab(CChannelCells *cells, QWidget *parent);
};

}  // namespace sorvane
