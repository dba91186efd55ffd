#pragma once

#include "grelmo/windows/panels/button_panel.h"

class CTriggerButtonData;
class CTriggerButtonPlayer;

/// The trigger buttons. A click plays one.
class CTriggersWnd : public CButtonPanel {
public:
    CTriggersWnd(CTriggerButtonPlayer &player, QWidget *parent);

    /// False when the user may not.
    bool AddTriggerButton();
    /// Hands it to the editor, if the user may.
    void EditTriggerButton(int index);

    std::function<void(int button)> editTrigger;
    bool isEditing = false;  // then a click opens the button in the editor

protected:
    int Count() const override;
    GridButton &PlaceOf(int index) const override;
    QColor ColorOf(int index) const override;
    QString NameOf(int index) const override;
    void PaintButton(QPainter &painter, int index, const QRect &rect) const override;
    void Pressed(const QMouseEvent &event) override;

private:
    CTriggerButtonData &SelectedButton() const;
    void RenameTriggerButton();
    void RemoveTriggerButton();
    void ShowButtonMenu(const QPoint &globalPos);

    CTriggerButtonPlayer &player;
};
