#pragma once

#include <QPixmap>
#include <QWidget>

class QSpinBox;

/// Pages through the channels of a universe, and chooses how many a page has. Looks like the universe selector, below
/// which it stands.
class CGetNbChannelsCtrl : public QWidget {
    Q_OBJECT

public:
    /// The sign stands for channels, before the caption.
    CGetNbChannelsCtrl(int pageSize, const QPixmap &sign, QWidget *parent = nullptr);

    int PageSize() const { return pageSize; }
    /// Takes the size that was typed, and goes to the first page.
    void Apply();

signals:
    /// From 0. The last page may be short.
    void pageChanged(int first, int count);

protected:
    void paintEvent(QPaintEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;

private:
    void ShowPage(int firstChannel);

    const QPixmap sign;
    int first = 0;
    int pageSize;
    int heldStep = 0;  // -1 the left arrow, 1 the right one
    QSpinBox *sizeBox;
};
