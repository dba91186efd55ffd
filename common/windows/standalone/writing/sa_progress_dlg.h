#pragma once

#include <QDialog>
#include <QTimer>
#include <optional>

#include "common/widgets/modal_boxes.h"

class QLabel;
class QProgressBar;
class QPushButton;

/// Stands before the program while it writes stand-alone shows, and says how far it is. It closes by itself only after
/// a write without any problem; else it lists these until the user has read them.
class CSaProgressDlg : public QDialog {
    Q_OBJECT

public:
    explicit CSaProgressDlg(QWidget *parent);

    void Begin(const QString &title);
    /// May be called for every step: only a few each second are shown. Without a total the bar just moves.
    void SetProgress(const QString &text, qint64 done = 0, qint64 total = 0);
    void SetCancellable(bool on);
    void End(const QStringList &problems);

    void reject() override;

signals:
    void cancelled();

private:
    void ShowProgress();

    QLabel *const sign, *const label;
    QProgressBar *const bar;
    QPushButton *const button;
    QTimer timer;                        ///< runs while something is written
    std::optional<CModalGuard> closing;  ///< while it lists problems
    QString text;
    int percent = -1;
};
