#pragma once

#include <QScrollArea>
#include <QTimer>
#include <functional>
#include <vector>

class CMatrix;
class CVSliderCtrl;
class QBoxLayout;

/// For a level, with the picture of a ChannelType.
CVSliderCtrl *NewChannelSlider(const QString &name, int type);

/// A slider for each channel that carries no pixel, in a block for each matrix of the current selection. While a
/// block's button is held, the view shows which matrix it is. Channels count from a fixture's address.
class CChannelSliders : public QScrollArea {
public:
    using LevelOf = std::function<int(int matrix, int channel)>;
    using SetLevel = std::function<void(int matrix, int channel, quint8 level)>;

    CChannelSliders(LevelOf levelOf, SetLevel setLevel, QWidget *parent = nullptr);

    /// Whether there would be one. Matrices of plain pixels have none.
    static bool AreOffered();

    /// For the current selection. Where there are many blocks, most of them come between the next ticks.
    void Rebuild();
    /// Asks for all levels anew.
    void ShowLevels();
    /// Those of the selection, with or without a block.
    const QVector<int> &Matrices() const { return matrices; }

private:
    struct Entry {
        int matrix, channel;
        CVSliderCtrl *slider;
    };

    void AddSomeBlocks();
    void AddBlock(int index, const CMatrix &matrix);

    const LevelOf levelOf;
    const SetLevel setLevel;
    QVector<int> matrices;
    int nextMatrix = 0;  // within that list: the first whose block is still to come
    std::vector<Entry> entries;
    QBoxLayout *blocks = nullptr;
    QTimer builder;
};
