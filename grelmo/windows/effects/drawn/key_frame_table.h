#pragma once

#include <QTableWidget>

#include "grelmo/effects/objects/sequence.h"

/// The key frames of a sequence, a row for each. It edits them in place.
class CKeyFrameTable : public QTableWidget {
    Q_OBJECT

public:
    enum Column { kColor, kSize, kPosition, kRotation, kFade, kDuration, kColumns };

    /// The list must outlive it.
    explicit CKeyFrameTable(std::vector<Transformation> &frames, QWidget *parent = nullptr);

    /// After key frames came or went.
    void Refresh();
    /// -1 for none.
    int SelectedRow() const;

signals:
    /// Another row is selected, or its key frame has another look.
    void poseChanged();
    void fadeSwitched();

protected:
    void closeEditor(QWidget *editor, QAbstractItemDelegate::EndEditHint hint) override;
    void keyPressEvent(QKeyEvent *event) override;

private:
    void FillRow(int row);
    void ChooseColor(int row);

    std::vector<Transformation> &frames;
};
