/*
 * Lays out a dialog of fixed size with a text, a percentage bar and a button. The button only
 * emits cancel(), and SetProgress() feeds the other two.
 */
#include "common/widgets/numbers/text_progress.h"

#include <QBoxLayout>
#include <QLabel>
#include <QProgressBar>
#include <QPushButton>

#include "common/base/texts.h"

CTextProgressBarWnd::CTextProgressBarWnd(QWidget *parent)
    : QDialog(parent, Qt::WindowStaysOnTopHint | Qt::CustomizeWindowHint),
      textLabel(new QLabel(QStringLiteral("..."))),
      progressBar(new QProgressBar) {
    setFixedSize(300, 130);
    textLabel->setAlignment(Qt::AlignCenter);
    progressBar->setRange(0, 100);
    progressBar->setValue(0);
    auto *button = new QPushButton(Translate(Text::Cancel));
    connect(button, &QPushButton::pressed, this, &CTextProgressBarWnd::cancel);

    auto *layout = new QVBoxLayout(this);
    layout->addStretch();
    layout->addWidget(textLabel);
    layout->addStretch();
    layout->addWidget(progressBar);
    layout->addStretch();
    // The widgets were made without a parent; the layout gives them to the dialog, which then
    // deletes them.
    layout->addWidget(button, 0, Qt::AlignRight);
}

void CTextProgressBarWnd::SetProgress(qint64 done, qint64 total, const QString &text) {
    textLabel->setText(text);
    if (total > 0) {
        // 50 of 200 gives 25. 300 of 200 would give 150 and is held at 100, since QProgressBar
        // ignores values outside its range.
        progressBar->setValue(int(qBound(0.0, 100.0 * double(done) / double(total), 100.0)));
    }
}
