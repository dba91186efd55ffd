#pragma once

#include <QDialog>

class QLabel;
class QProgressBar;

/// Shows how far a download is. Its owner hides it, also after cancel().
class CTextProgressBarWnd : public QDialog {
    Q_OBJECT

public:
    explicit CTextProgressBarWnd(QWidget *parent = nullptr);

    /// A total that isn't known yet is 0 or less: the bar then stays as it is.
    void SetProgress(qint64 done, qint64 total, const QString &text);

signals:
    void cancel();

private:
    QLabel *textLabel;
    QProgressBar *progressBar;
};
