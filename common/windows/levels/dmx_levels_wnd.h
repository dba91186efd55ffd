#pragma once

#include <QStaticText>
#include <QWidget>
#include <array>

/// The levels of one universe as a grid of bars, 32 to a row. Cells that are large enough show their level, and their
/// channel on a strip below it. Only cells that changed are painted again.
class CDMXLevelsWnd : public QWidget {
    Q_OBJECT

public:
    static constexpr int kColumns = 32, kMostRows = 16;
    static constexpr int kChannels = kColumns * kMostRows;

    /// What a program has to say about a channel.
    struct Mark {
        bool operator==(const Mark &other) const { return strip == other.strip && isCrossed == other.isCrossed; }

        QRgb strip = 0;  ///< none
        bool isCrossed = false;
    };
    using Marks = std::array<Mark, kChannels>;

    explicit CDMXLevelsWnd(QWidget *parent = nullptr) : QWidget(parent) {}

    void SetRows(int count);                  ///< other than 1 to kMostRows is ignored
    void SetLevels(const quint8 *newLevels);  ///< kChannels of them
    void SetMarks(const Marks &newMarks);

    quint8 Level(int channel) const { return levels[size_t(channel)]; }
    const Mark &MarkOf(int channel) const { return marks[size_t(channel)]; }
    /// Where the channel's bar grows.
    QRect LevelRect(int channel) const;

signals:
    void channelPressed(int channel);

protected:
    void resizeEvent(QResizeEvent *event) override;
    void paintEvent(QPaintEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;

private:
    int CellCount() const { return rows * kColumns; }
    bool HasLargeCells() const;
    QRect CellRect(int channel) const;
    void UpdateLayout();
    void PaintCell(QPainter &painter, int channel);
    void PaintNumber(QPainter &painter, const QRect &area, int number, const QColor &ground);

    int rows = kMostRows;
    QSize cell;
    QPoint origin;
    std::array<quint8, kChannels> levels{};
    Marks marks;
    std::array<QStaticText, kChannels + 1> numbers;  // laid out when they are first shown
};
