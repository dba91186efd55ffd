#pragma once

#include "grelmo/windows/panels/button_panel.h"

class CTransition;

QPixmap TransitionIcon(const CTransition &transition);

/// The buttons of the transitions. A click makes one current, or none.
class CTransitionsWnd : public CButtonPanel {
public:
    static constexpr char kDragFormat[] = "ol-transitionbut";

    explicit CTransitionsWnd(QWidget *parent = nullptr);

    /// The one that was pressed last, or is being dragged; may be null.
    CTransition *GetSelectedTransition() const;
    /// False when the user may not.
    bool AddTransition();
    /// Runs the editor, if the user may.
    void EditTransition(int index);
    /// Null for none.
    void SelectTransition(CTransition *transition);

    /// While it is set, a press only names the transition to it: the editor of trigger buttons chooses so.
    std::function<void(int transition, Qt::MouseButton button)> chooseTransition;

protected:
    int Count() const override;
    GridButton &PlaceOf(int index) const override;
    QColor ColorOf(int index) const override;
    QString NameOf(int index) const override;
    void PaintButton(QPainter &painter, int index, const QRect &rect) const override;
    void Pressed(const QMouseEvent &event) override;

private:
    void RemoveTransition();
    void ShowContextMenu(const QPoint &globalPos);
};
