#pragma once

#include <QWidget>
#include <functional>

class QLabel;

namespace sorvane {

/// Asks for a confirmation on a card over the whole window, which takes no other touch meanwhile.
class CMessageWnd : public QWidget {
    Q_OBJECT

public:
    explicit CMessageWnd(QWidget *parent);
    /// Replaces a question that is still open. Escape is no answer.
    void ShowMessage(const QString &text, int points, std::function<void()> onOk, std::function<void()> onCancel = {});

protected:
    void keyPressEvent(QKeyEvent *event) override;
    void hideEvent(QHideEvent *event) override;
    void paintEvent(QPaintEvent *event) override;

private:
    QLabel *label;
    QWidget *card;
    std::function<void()> confirmed, refused;
};

}  // namespace sorvane
