#pragma once

#include <QAbstractScrollArea>
#include <QElapsedTimer>
#include <memory>

class QMimeData;

/// Shows one item of a CCardList; which one changes as the list scrolls or changes.
class CCard : public QWidget {
protected:
    /// Fills the controls from the item, without changing it.
    virtual void Load() = 0;

    int Index() const { return index; }
    /// False for a moment after the list has grown: the press that made it grow must not delete or open anything.
    bool TakesPresses() const;

private:
    friend class CCardList;

    int index = -1;
    QElapsedTimer age;
};

/// Cards of one size, from left to right or from the bottom up, that can be dragged within the list, and between which
/// new ones can be dropped. Only those in view have widgets, and no widget goes before the list does, so a card may
/// remove its own item. A place is the number of the card before which something goes.
class CCardList : public QAbstractScrollArea {
public:
    /// After any change of the items.
    void Refresh();
    void ScrollToCard(int card);
    QRect CardRect(int card) const;  // in the viewport

protected:
    CCardList(Qt::Orientation orientation, int cardLength, const QString &dragFormat, QWidget *parent);

    virtual int CardCount() const = 0;
    virtual CCard *NewCard() = 0;
    virtual QColor DropColor() const = 0;

    /// -1 for a press beside all cards.
    virtual void OnPressed(int card, const QMouseEvent &event) = 0;
    virtual QPixmap DragPicture(int card) const = 0;
    virtual void OnDragged(int card, int place, bool withCtrl) = 0;
    /// From outside.
    virtual void OnDropped(const QMimeData &data, int place, bool withCtrl) = 0;

    void paintEvent(QPaintEvent *event) override;
    void resizeEvent(QResizeEvent *event) override;
    void scrollContentsBy(int dx, int dy) override;
    void keyPressEvent(QKeyEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;
    void dragEnterEvent(QDragEnterEvent *event) override;
    void dragMoveEvent(QDragMoveEvent *event) override;
    void dragLeaveEvent(QDragLeaveEvent *event) override;
    void dropEvent(QDropEvent *event) override;

private:
    // Distances run along the list, from its beginning.
    QScrollBar &Bar() const;
    int ViewLength() const;
    int ViewStart() const;
    int DistanceOf(const QPoint &point) const;
    QRect Band(int from, int length) const;
    int PlaceAt(const QPoint &point) const;

    void PlaceCards(bool reload);
    void MarkDrop(int place);

    const bool isVertical;
    const int cardLength;
    const QString dragFormat;
    std::vector<CCard *> pool;  // card n has widget n modulo their number
    int count = 0;
    int pressed = -1, dragged = -1, dropPlace = -1;
    bool dragsWithCtrl = false;
};

/// Drags the data with the picture centred under the pointer; returns after the drop.
void DragWithPicture(QWidget *source, const QString &format, const QByteArray &data, const QPixmap &picture);
