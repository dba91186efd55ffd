#pragma once

#include <QWidget>

#include "tarvik/windows/fixtures_window.h"

class QToolButton;

/// The buttons with which the user paints on the fixtures view, picks a colour there, or puts a picture on a matrix.
/// The view does the work. It draws only while the buttons can be seen, and one row of them has the say at a time.
class CDrawingTools : public QWidget {
    Q_OBJECT

public:
    explicit CDrawingTools(QWidget *parent);

    DrawMode Mode() const { return mode; }
    /// The one that is on goes off.
    void SetDrawMode(DrawMode tool);
    void ClearDrawMode();
    /// Back to the tool before, if the user is picking. False when he isn't.
    bool EndPicking();
    /// In red, green and blue. Nothing happens without a tool.
    void SetDrawColor(const HeadColor &color) const;
    void UpdateImportButton();

signals:
    void toolChosen();

protected:
    void hideEvent(QHideEvent *event) override;

private:
    void OnImport();
    void ShowMode();

    DrawMode mode = DrawMode::None;
    DrawMode lastMode = DrawMode::None;
    QToolButton *importButton;
    QVector<QToolButton *> toolButtons;
};
