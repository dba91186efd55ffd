#pragma once

#include <QScrollArea>

namespace sorvane {

/// A list that is scrolled by dragging it. Tells a tap from a drag.
class CScrollChild : public QWidget {
    Q_OBJECT

public:
    using QWidget::QWidget;

signals:
    /// Positive towards the end of the list.
    void scrolled(int pixels);

protected:
    /// The finger was put down at `from` and lifted at `to` without scrolling.
    virtual void OnTap(const QPoint &from, const QPoint &to) = 0;
    /// The press has become a drag, or is over.
    virtual void OnPressEnded() {}
    /// The finger that is down will tap nothing.
    void CancelTap();

    void mousePressEvent(QMouseEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;

private:
    bool isTap = false;
    QPoint pressedAt;
    int firstY = 0, lastY = 0;  ///< on the screen, since the list moves
};

/// The frame in which such a list moves.
class CScrollParent : public QScrollArea {
public:
    CScrollParent(CScrollChild *child, QWidget *parent);
    void ScrollToTop();
};

}  // namespace sorvane
