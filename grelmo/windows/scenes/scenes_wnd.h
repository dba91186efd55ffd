#pragma once

#include <map>

#include "grelmo/project/forward.h"
#include "grelmo/windows/panels/button_panel.h"

class CCustomColorButton;

/// The buttons of the scenes. A click starts a scene on the current selection, raises it or stops it.
class CScenesWnd : public CButtonPanel {
public:
    static constexpr char kDragFormat[] = "ol-scenebut";

    explicit CScenesWnd(QWidget *parent = nullptr);

    /// The one that was pressed last, or is being dragged; may be null.
    CMatrixScene *CurrentScene() const;
    /// Both false when the user may not.
    bool AddScene();
    bool AddColorPicker();
    /// As the user would on the control's face; for remote clients.
    void SetControlColor(CMatrixScene &control, const QColor &color);
    /// Before the scene ends; null for all.
    void ForgetScene(const CMatrixScene *scene);

    /// Opens the editor on a scene. While it is empty, editing isn't offered.
    std::function<void(int scene)> editScene;
    /// While it is set, a press only names the scene to it: the editor of trigger buttons chooses so.
    std::function<void(int scene)> chooseScene;
    bool isEditing = false;  // then a click opens the scene in the editor

protected:
    int Count() const override;
    GridButton &PlaceOf(int index) const override;
    QColor ColorOf(int index) const override;
    QString NameOf(int index) const override;
    void PaintButton(QPainter &painter, int index, const QRect &rect) const override;
    void Pressed(const QMouseEvent &event) override;
    void LaidOut() override;

private:
    void Append(std::unique_ptr<CMatrixScene> scene);
    void TakeColor(CMatrixScene &control, const QColor &color);
    void EditScene();
    void ShowMenu(const QPoint &globalPos);

    std::map<const CMatrixScene *, CCustomColorButton *> faces;  // children
};
