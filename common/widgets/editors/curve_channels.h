#pragma once

#include <QTableWidget>

#include "common/effects/curve_entry.h"

/// Like channels of several heads, which are edited together: red, green, blue, white, pan or tilt.
constexpr int kCurveGroups = 6;

/// The channels of a curve effect, as its editor lists them.
class ICurveChannels {
public:
    /// Neighbouring channels. Those of no group have rows of their own.
    struct Range {
        int first, count;
        int group = -1;  // 0 to kCurveGroups - 1
    };

    virtual ~ICurveChannels() = default;
    /// In the order of the table.
    virtual QVector<Range> Ranges() const = 0;
    virtual CurveEntry &Entry(int channel) = 0;
    virtual QString Name(int channel) const = 0;
    virtual bool &GroupTicked(int group) = 0;
    virtual bool &GroupFolded(int group) = 0;
};

/// Switches the channels of a curve effect, one by one or by groups that fold, and chooses those that are edited.
class CCurveChannelTable : public QTableWidget {
    Q_OBJECT

public:
    /// The channels belong to the caller.
    explicit CCurveChannelTable(ICurveChannels *channels, QWidget *parent = nullptr);

    /// After other channels have come. The selected row stays.
    void Fill();
    /// Selects the row of a channel, or that of its folded group.
    void SelectChannel(int channel);
    const QVector<int> &EditedChannels() const { return edited; }

signals:
    void editedChanged();
    /// Their entries are switched already; those of a group took over the curve of its first one.
    void channelsSwitched(const QVector<int> &switched, bool on);

private:
    struct Row {
        QVector<int> channels;
        int group;  // of a row that heads one, else -1
    };

    void FillRows();
    void AddRow(const Row &row);
    void OnCellClicked(int row, int column);
    void OnSelectionChanged();
    void Switch(int row, bool on);

    ICurveChannels *const channels;
    QVector<Row> rows;
    QVector<int> edited;
    bool filling = false;
};
