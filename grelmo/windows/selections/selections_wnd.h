#pragma once

#include "grelmo/windows/panels/button_panel.h"

class CMatrixSelection;

/// The buttons of the saved selections, each showing what plays on it. A click makes one current, or none.
class CSelectionsWnd : public CButtonPanel {
public:
    static constexpr char kDragFormat[] = "ol-selectionbut";
    static constexpr QSize kCell{100, 100};

    explicit CSelectionsWnd(QWidget *parent = nullptr);

    /// Of the areas that the user has drawn. False when there are none, or he may not.
    bool AddSelection();
    /// Runs the editor, if the user may.
    void EditSelection(int index);

    /// While it is set, a press only names the selection to it: the editor of trigger buttons chooses so.
    std::function<void(int selection)> chooseSelection;

protected:
    int Count() const override;
    GridButton &PlaceOf(int index) const override;
    QColor ColorOf(int index) const override;
    QString NameOf(int index) const override;
    void PaintButton(QPainter &painter, int index, const QRect &rect) const override;
    void Pressed(const QMouseEvent &event) override;

private:
    CMatrixSelection &SelectedSelection() const;
    void ChooseUnlessCurrent();
    void SaveSelection();
    void MergeSelection();
    void RemoveSelection();
    void ShowContextMenu(const QPoint &globalPos);
};
