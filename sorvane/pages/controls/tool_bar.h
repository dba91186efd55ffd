#pragma once

#include "sorvane/pages/controls/button.h"

namespace sorvane {

class CSession;

/// A dark strip of equally wide places for buttons. With a session, one more place at the right shows how the link is.
class CToolBar : public QWidget {
    Q_OBJECT

public:
    CToolBar(int count, const CSession *session, QWidget *parent);

    CButton *AddButton(int place, Icon icon, const QString &name);
    /// Stands at the left, where the caller leaves places free.
    void SetTitle(const QString &text);

protected:
    void MoveButton(CButton *button, int place);
    void paintEvent(QPaintEvent *event) override;
    void resizeEvent(QResizeEvent *event) override;

private:
    void PlaceAll();

    const int placeCount;
    QHash<QWidget *, int> places;
    QString title;
};

}  // namespace sorvane
