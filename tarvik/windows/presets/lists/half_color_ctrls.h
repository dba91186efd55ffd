#pragma once

#include "tarvik/windows/presets/lists/presets_list.h"

class CMultiColorSelect;

/// A panel that offers one preset of several colours, to be dragged out or taken from its list.
class CHalfColorCtrl : public QWidget {
public:
    CPresetsList &List() const { return *list; }

protected:
    explicit CHalfColorCtrl(QWidget *parent);

    void AddBelow(QWidget *widget);
    void paintEvent(QPaintEvent *event) override;

private:
    CPresetsList *list;
};

/// Its preset takes the colours of its neighbours in the channel.
class CHalfColorAutoCtrl : public CHalfColorCtrl {
public:
    static constexpr int kVariant = -2;

    explicit CHalfColorAutoCtrl(QWidget *parent = nullptr);
};

/// Its preset has two, three or four colours that the user chooses.
class CMultiColorCtrl : public CHalfColorCtrl {
public:
    explicit CMultiColorCtrl(QWidget *parent = nullptr);

    /// For the square that is marked.
    void SetCurrentColor(const QColor &color);

private:
    void ShowEntry();

    CMultiColorSelect *squares;
};
