/*
 * Shows how far a write is, then either closes or stays open as a list of problems. SetProgress
 * only stores a text and a percentage, and the timer started by Begin copies them into the widgets
 * at its own pace. Whether that timer runs also tells reject what closing means: a wish to cancel
 * during a write, a real close after End. Begin shows the stored text at once, so SetProgress has
 * to come before it.
 */
#include "common/windows/standalone/writing/sa_progress_dlg.h"

#include <QProgressBar>

#include "common/widgets/form.h"
#include "common/widgets/program/end_signals.h"

namespace {

constexpr int kShowMs = 150;
constexpr int kWidth = 460, kSignSize = 32, kTextLines = 2;
constexpr int kMostProblems = 12;

}  // namespace

CSaProgressDlg::CSaProgressDlg(QWidget *parent)
    : QDialog(parent, Qt::Tool),
      sign(new QLabel),
      label(new QLabel),
      bar(new QProgressBar),
      button(Form::Button(Text::Cancel)) {
    setWindowModality(Qt::ApplicationModal);
    label->setObjectName("message");
    label->setTextFormat(Qt::PlainText);
    label->setWordWrap(true);
    label->setFixedWidth(kWidth);
    label->setMinimumHeight(kTextLines * label->fontMetrics().lineSpacing());
    auto *column = new QVBoxLayout(this);
    column->addLayout(Form::Row({sign, label}));
    column->addWidget(bar);
    column->addLayout(Form::Row({nullptr, button}));
    column->setSizeConstraint(QLayout::SetFixedSize);

    connect(button, &QPushButton::clicked, this, &CSaProgressDlg::reject);
    connect(&timer, &QTimer::timeout, this, &CSaProgressDlg::ShowProgress);
    connect(this, &QDialog::finished, this, [this] { closing.reset(); });
}

void CSaProgressDlg::Begin(const QString &title) {
    setWindowTitle(title);
    sign->hide();
    bar->show();
    button->setText(Translate(Text::Cancel));
    button->setDefault(false);
    SetCancellable(false);
    setProperty(kIsWriting, true);
    ShowProgress();
    timer.start(kShowMs);
    show();
}

void CSaProgressDlg::SetProgress(const QString &newText, qint64 done, qint64 total) {
    text = newText;
    // The product is formed in 64 bits before the division, so large totals don't overflow; 1 of 3
    // gives 33. -1 stands for an unknown total.
    percent = total > 0 ? int(done * 100 / total) : -1;
}

void CSaProgressDlg::SetCancellable(bool on) {
    button->setEnabled(on);
}

void CSaProgressDlg::ShowProgress() {
    label->setText(text);
    // A bar whose minimum and maximum are both 0 is drawn by Qt as busy, without a percentage.
    bar->setMaximum(percent < 0 ? 0 : 100);
    bar->setValue(std::max(percent, 0));
}

void CSaProgressDlg::End(const QStringList &problems) {
    // Has to stop before the problems are listed: another tick would overwrite them with the last
    // progress text, and reject would still refuse to close.
    timer.stop();
    setProperty(kIsWriting, false);
    if (problems.isEmpty()) {
        accept();
        return;
    }
    closing.emplace();
    QStringList lines = problems.mid(0, kMostProblems);
    if (problems.size() > kMostProblems) {
        // With 15 problems the first 12 are listed, followed by "... (+3)".
        lines += QStringLiteral("... (+%1)").arg(problems.size() - kMostProblems);
    }
    setWindowTitle(Translate(Text::Warning));
    sign->setPixmap(Theme().Picture(Pic::Warning, kSignSize));
    sign->show();
    label->setText(lines.join(QLatin1String("\n\n")));
    bar->hide();
    button->setText(Translate(Text::Ok));
    button->setEnabled(true);
    button->setDefault(true);
    button->setFocus();
}

void CSaProgressDlg::reject() {
    if (!timer.isActive()) {
        QDialog::reject();
    } else if (button->isEnabled()) {
        emit cancelled();
    }
}
