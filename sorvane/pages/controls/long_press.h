#pragma once

#include <QTimer>

class QMouseEvent;

namespace sorvane {

/// The two ways to say "edit this": holding it for a second, or the one entry of the right button's menu.
class CLongPress : public QObject {
    Q_OBJECT

public:
    explicit CLongPress(QWidget &widget);

    void Press(const QMouseEvent &event);
    /// For a release or a drag. True when the press was still waiting.
    bool Cancel();

signals:
    void edit();

private:
    QWidget &widget;
    QTimer timer;
};

}  // namespace sorvane
