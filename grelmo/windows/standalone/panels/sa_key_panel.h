#pragma once

#include <optional>

#include "common/windows/standalone/scenes/sa_device_ctrl.h"
#include "grelmo/widgets/skin_manager.h"

/// What the mapper's drawn panels have in common: eight places for scenes, keys in the look of the interfaces, and on
/// some of them a display and two keys that turn the pages.
class CSaKeyPanel : public CSaDeviceCtrl {
public:
    explicit CSaKeyPanel(CSaSession &session);

    void SetPage(int page);

protected:
    static constexpr QSize kPanelSize{600, 340}, kKeySize{50, 50};

    struct Pager {
        QRect display;
        QPoint back, forward;
    };

    /// Where a scene is dropped for this position of the page. Of two that overlap the first counts.
    virtual QRect Place(int position) const = 0;
    int ButtonAt(const QPoint &point) const override;
    int NumberOf(int position) const { return page * kButtonsOfPage + position; }

    void mousePressEvent(QMouseEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;

    /// Of a row of keys in the order of DeviceKey, the one that tells whether a scene lies on it or is dragged over it.
    DeviceKey KeyFor(int position, DeviceKey blue) const;
    void PaintKey(QPainter &painter, int position, DeviceKey key, int margin = 0) const;
    void PaintPager(QPainter &painter) const;
    /// A key with its number, and a frame with the names of its scenes that fills the rest of its place.
    void PaintRow(QPainter &painter, int position, DeviceKey key, const QString &names) const;
    void PaintName(QPainter &painter, const QColor &ink, const QRect &place, int alignment, const QString &name) const;
    void UseFont(QPainter &painter, const QColor &ink, int points, QFont::Weight weight = QFont::Normal) const;

    std::optional<Pager> pager;

private:
    int heldWay = 0;  ///< 1 while the key for the next page is pressed, -1 for the one before
};
