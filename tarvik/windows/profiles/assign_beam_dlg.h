#pragma once

#include "common/widgets/bars/entry_dlg.h"
#include "common/widgets/dialog_copy.h"

class CProfile;

/// A grid in which the user ticks, for each channel, the beams that it drives. It changes nothing in the profile.
class CAssignBeamWnd : public QWidget {
public:
    CAssignBeamWnd(const CProfile &profile, QWidget *parent);

    /// Column 0 is for all beams, column 1 for the first. Row -1 is the header.
    QRect CellRect(int channel, int column) const;
    const std::vector<int> &BeamsOf(int channel) const { return beams[size_t(channel)]; }
    bool IsChanged() const { return beams != opening; }

protected:
    void paintEvent(QPaintEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;

private:
    void PaintRow(QPainter &painter, int row, int firstColumn, int lastColumn) const;

    const CProfile &profile;
    std::vector<std::vector<int>> beams, opening;
};

/// Asks which channel drives which beam.
class CAssignBeamDlg : public CEntryDlg {
public:
    CAssignBeamDlg(const CProfile &profile, QWidget *parent);

    void Apply(CProfile &profile) const;

private:
    CAssignBeamWnd *grid;
    CDialogCopy copy{*this, [this] { return grid->IsChanged(); }};
};
