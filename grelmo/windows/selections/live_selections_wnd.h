#pragma once

#include <QPixmap>

#include "grelmo/effects/matrix_selection.h"
#include "grelmo/windows/panels/button_panel.h"

/// A button for each place where something plays that is no saved selection.
class CLiveSelectionsWnd : public CButtonPanel {
public:
    explicit CLiveSelectionsWnd(QWidget *parent = nullptr);

    /// Reads the play slots anew.
    void Refresh();

protected:
    int Count() const override { return int(shown.size()); }
    GridButton &PlaceOf(int index) const override { return shown[size_t(index)].selection.button; }
    QColor ColorOf(int index) const override { return shown[size_t(index)].selection.color; }
    QString NameOf(int index) const override { return shown[size_t(index)].selection.name; }
    void PaintGround(QPainter &painter) const override;
    void PaintButton(QPainter &painter, int index, const QRect &rect) const override;
    void Pressed(const QMouseEvent &event) override;

private:
    struct Entry {
        CMatrixSelection selection;  // a copy: the slot may go at any time
        QPixmap picture;
    };

    mutable std::vector<Entry> shown;
};
