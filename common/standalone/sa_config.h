#pragma once

#include <QDateTime>
#include <QVector>
#include <array>

/// How a stand-alone interface plays the show that lies in its memory.
struct CSaConfig {
    int memoryModel = 0;       ///< row of kSaChannelTable, set when the interface is identified
    int maxChannelChoice = 0;  ///< highest usable column of that row
    int ioMode = 0;            ///< 0 one output, 1 two outputs, 2 one output and one input
    bool slave = false;
    std::array<int, 4> universes = {-1, -1, -1, -1};  ///< show universe of each DMX port, -1 none
    std::array<int, 4> channelCounts = {};            ///< channels of each universe stored per step
    int artNetFirst = 0;
    int artNetLast = 1;
    bool displayOff = false;
    bool option41 = false;  ///< kept as read from the interface
    bool mergeInOut = false;
    bool msDesynchro = false;
    bool msLtp = false;
    bool msNoRelease = false;
    bool msActive = false;
    bool summerTime = false;
    QTime deviceTime = QTime::currentTime();
    QDate deviceDate = QDate::currentDate();
    std::array<quint8, 17> contactFunctions = {};
};

/// Channel counts that the memory models offer.
inline constexpr int kSaChannelTable[5][16] = {
    {0, 4, 8, 12, 16, 24, 32, 40, 48, 56, 64, 80, 96, 112, 128, 128},
    {0, 4, 8, 12, 16, 24, 32, 40, 48, 56, 64, 80, 96, 112, 124, 132},
    {0, 8, 16, 24, 32, 48, 64, 80, 96, 112, 128, 144, 160, 192, 224, 256},
    {0, 16, 32, 64, 96, 128, 150, 192, 224, 256, 320, 384, 448, 512, 512, 512},
    {0, 16, 32, 64, 128, 192, 256, 320, 384, 448, 512, 512, 512, 512, 512, 512},
};

/// What a window offers for this memory model, in rising order.
QVector<int> OfferedChannelCounts(const CSaConfig &config);
/// The smallest offered count that holds so many channels, or the largest one.
int FitChannelCount(const CSaConfig &config, int channels);
