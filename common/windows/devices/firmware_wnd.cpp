#include "common/windows/devices/firmware_wnd.h"

#include "common/widgets/program/end_signals.h"

#include <QBoxLayout>
#include <QLabel>
#include <QMovie>

namespace {

constexpr QSize kTextSize(280, 100);
constexpr QSize kAnimationSize(280, 200);

}  // namespace

CFirmwareWnd::CFirmwareWnd(QWidget *parent)
    : QDialog(parent, Qt::Dialog | Qt::CustomizeWindowHint | Qt::WindowStaysOnTopHint),
      message(new QLabel(QStringLiteral("..."))),
      animation(new QLabel),
      movie(new QMovie(this)) {
    setProperty(kIsWriting, true);  // it goes by itself
    message->setAlignment(Qt::AlignCenter);
    message->setWordWrap(true);
    animation->setFixedSize(260, 155);
    animation->setMovie(movie);
    animation->hide();

    auto *column = new QVBoxLayout(this);
    column->setContentsMargins(10, 10, 10, 10);
    column->addStretch();
    column->addWidget(message);
    column->addStretch();
    column->addWidget(animation, 0, Qt::AlignHCenter);
    setFixedSize(kTextSize);
}

void CFirmwareWnd::ShowBold(bool bold) {
    QFont font = message->font();
    font.setBold(bold);
    message->setFont(font);
}

void CFirmwareWnd::SetText(const QString &text) {
    message->setText(text);
}

void CFirmwareWnd::SetMessage(const QString &animationFile, const QString &text) {
    ShowBold(true);
    SetText(text);
    movie->stop();
    movie->setFileName(animationFile);
    movie->start();
    animation->show();
    setFixedSize(kAnimationSize);
}

void CFirmwareWnd::SetFinished() {
    ShowBold(false);
    movie->stop();
    animation->hide();
    setFixedSize(kTextSize);
}
