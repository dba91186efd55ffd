#pragma once

#include <QDialog>

class CVNScrollArea;

/// A window for a tool that was taken out of the tools panel. However it is closed, the tool wants to go back.
class CToolWnd : public QDialog {
    Q_OBJECT

public:
    enum Kind { kPresets, kCursors, kLiveCommands, kFading, kTimeLine };

    explicit CToolWnd(QWidget *parent = nullptr);

    /// Shows the window too.
    void SetContent(QWidget *tool, Kind kind, Qt::Alignment alignment, Qt::ScrollBarPolicy horizontalBar);
    QWidget *TakeContent();
    void Retranslate();
    void reject() override;

signals:
    void attach();

protected:
    void closeEvent(QCloseEvent *event) override;

private:
    Kind kind = kPresets;
    CVNScrollArea *content;
};
