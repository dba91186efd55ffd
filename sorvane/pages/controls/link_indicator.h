#pragma once

#include <QMovie>
#include <QWidget>

namespace sorvane {

class CSession;

/// Shows on which way the peer is reached and whether it answers, or turns while an answer is awaited.
class CLinkIndicator : public QWidget {
    Q_OBJECT

public:
    CLinkIndicator(const CSession &session, QWidget *parent);

protected:
    void paintEvent(QPaintEvent *event) override;
    void showEvent(QShowEvent *event) override;
    void hideEvent(QHideEvent *event) override;

private:
    void Refresh();

    const CSession &session;
    QMovie loading{QStringLiteral(":/Sorvane/Images/Loading.gif")};
};

}  // namespace sorvane
