/*
 * A message box with signs of its own, scrolling for long texts, and an end even if nobody
 * answers. The constructor sets up the look; Run shows the box and turns the way it was closed
 * into a button. The key and close handlers go past QMessageBox to QDialog, so that closing works
 * without a button for it, and Run reports that as Cancel.
 */
#include "common/widgets/message_box.h"

#include <QAbstractButton>
#include <QKeyEvent>
#include <QLabel>
#include <QLayout>
#include <QPainter>
#include <QPainterPath>
#include <QScrollArea>
#include <QScrollBar>

#include "common/widgets/countdown.h"
#include "common/widgets/program/attendance.h"
#include "common/widgets/program/end_signals.h"

namespace {

constexpr int kSignSize = 40;
constexpr int kMostLines = 30;  // of a text that is shown as a whole, even on a small screen

/// White strokes on a coloured disc, or black ones on a triangle for a warning.
QPixmap DrawSign(QMessageBox::Icon kind, qreal screenRatio) {
    QPixmap sign(QSize(kSignSize, kSignSize) * screenRatio);
    // From here on the painter counts in 40 by 40 units, whatever the number of pixels.
    sign.setDevicePixelRatio(screenRatio);
    sign.fill(Qt::transparent);
    QPainter painter(&sign);
    painter.setRenderHint(QPainter::Antialiasing);
    const auto pen = [](const QColor &color) { return QPen(color, 4, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin); };

    const QColor amber(245, 180, 30), red(215, 55, 50), blue(45, 125, 210);
    const QColor ground = kind == QMessageBox::Warning ? amber : kind == QMessageBox::Critical ? red : blue;
    // The outline in the same colour rounds the triangle's corners and adds 2 on each side: the
    // disc of radius 17 ends at 19, within the 20 there are.
    painter.setPen(pen(ground));
    painter.setBrush(ground);
    if (kind == QMessageBox::Warning) {
        painter.drawPolygon(QPolygonF({{20, 4}, {37, 35}, {3, 35}}));
    } else {
        painter.drawEllipse(QPointF(20, 20), 17, 17);
    }

    painter.setPen(pen(kind == QMessageBox::Warning ? Qt::black : Qt::white));
    painter.setBrush(Qt::NoBrush);
    if (kind == QMessageBox::Critical) {
        painter.drawLines(QVector<QLineF>{{13, 13, 27, 27}, {27, 13, 13, 27}});
    } else if (kind == QMessageBox::Information) {
        painter.drawPoint(QPointF(20, 11));
        painter.drawLine(QLineF(20, 18, 20, 29));
    } else {
        QPainterPath stroke(kind == QMessageBox::Question ? QPointF(14, 15) : QPointF(20, 15));
        if (kind == QMessageBox::Question) {
            // Clockwise from the left over the top and the right to the bottom at (20, 21), where
            // the straight stroke goes on.
            stroke.arcTo(14, 9, 12, 12, 180, -270);
        }
        stroke.lineTo(20, 24);
        painter.drawPath(stroke);
        painter.drawPoint(QPointF(20, 31));
    }
    return sign;
}

}  // namespace

CMessageBox::CMessageBox(Icon kind, const QString &title, const QString &text, StandardButtons offered, QWidget *parent)
    : QMessageBox(NoIcon, title, text, offered, parent) {
    setIconPixmap(DrawSign(kind, devicePixelRatioF()));
    // Line breaks are counted, so scrolling begins with 32 lines.
    if (text.count('\n') > kMostLines) {
        LetTextScroll();
    }
    for (QAbstractButton *button : buttons()) {
        button->setIcon({});
    }
}

void CMessageBox::LetTextScroll() {
    auto *label = findChild<QLabel *>(QStringLiteral("qt_msgbox_label"));
    auto *area = new QScrollArea;
    // replaceWidget hands back the old layout item, which is ours to delete; the label itself
    // lives on and moves into the scroll area.
    delete layout()->replaceWidget(label, area);
    area->setWidget(label);
    area->setWidgetResizable(true);
    area->setFrameShape(QFrame::NoFrame);
    // Wide enough for its lines: they are in columns.
    area->setMinimumSize(label->sizeHint().width() + area->verticalScrollBar()->sizeHint().width(),
                         kMostLines * label->fontMetrics().lineSpacing());
}

QMessageBox::StandardButton CMessageBox::Run() {
    // No box is opened, and the caller gets the same value as for a question left unanswered at
    // the end.
    if (IsRescuing()) {
        return NoButton;
    }
    bool isUnanswered = false;
    if (IsToldToEnd() || !CAttendance::IsAnybodyThere()) {
        auto *countdown = new CCountdown;
        auto *grid = static_cast<QGridLayout *>(layout());
        grid->addWidget(countdown, grid->rowCount(), 0, 1, grid->columnCount());
        connect(countdown, &CCountdown::over, this, [this, &isUnanswered] {
            // Asked again when the time is over: only a program told to end reports NoButton,
            // while an absent user counts as Cancel.
            isUnanswered = IsToldToEnd();
            reject();
        });
        countdown->Start();
    }
    exec();
    // Cancel may come back even if it wasn't among the offered buttons.
    return clickedButton() ? standardButton(clickedButton()) : isUnanswered ? NoButton : Cancel;
}

void CMessageBox::keyPressEvent(QKeyEvent *event) {
    if (event->matches(QKeySequence::Cancel)) {
        reject();
    } else if (event->matches(QKeySequence::Copy)) {
        QMessageBox::keyPressEvent(event);
    } else {
        // Qt's own box takes a letter without Alt for an answer, but with letters an operator plays his scenes.
        QDialog::keyPressEvent(event);
    }
}

void CMessageBox::closeEvent(QCloseEvent *event) {
    // QMessageBox would ignore the closing when it finds no button that stands for Escape.
    QDialog::closeEvent(event);
}
