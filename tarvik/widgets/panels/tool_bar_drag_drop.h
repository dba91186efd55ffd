#pragma once

#include <QWidget>

class QLabel;

/// The handle by which a control is dragged to another place.
class CToolBarDragDrop : public QWidget {
    Q_OBJECT

public:
    CToolBarDragDrop(int id, const QString &text, QWidget *parent = nullptr);

    void SetText(const QString &text);
    void SetPixmap(const QPixmap &picture);

signals:
    /// Once for each press, when the mouse has moved far enough.
    void startDrag(int id);

protected:
    void mousePressEvent(QMouseEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;

private:
    int id;
    bool pressed = false;
    QLabel *picture;
    QLabel *caption;
};
