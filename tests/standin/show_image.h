#pragma once

#include <QByteArray>
#include <QDateTime>
#include <QString>
#include <array>
#include <vector>

/// A stand-alone show as an interface reads it from its card. Written apart from the programs' writer and sharing none
/// of its code, so that a fault in either shows. Scenes are named by their slot, from 1 on; 0 is none.
struct ShowImage {
    struct Step {
        int fade = 0, wait = 0;  ///< in 40 ms; frames have none
        /// Of each output, or of each universe of a frame, in the order of the channels.
        std::vector<QByteArray> levels;
    };
    struct Scene {
        QString name;
        int fadeIn = 0, loops = 0, jumpCode = 0, jumpTarget = 0, area = 0;
        int months = 0, weekDays = 0;  ///< bit 0 is January, and Monday
        int contactType = 0, dmxInput = 0;
        bool restart = false, noRelease = false;
        QDate startDate, endDate;
        QTime startTime, endTime;
        int firstDay = 0, lastDay = 0;  ///< as they are stored
        int startLight = 0, stopLight = 0;
        std::vector<Step> steps;
    };
    using Range = std::pair<int, int>;

    /// The newer form is that of the files with "v2" in their name.
    static ShowImage Read(const QByteArray &bytes, bool isNewerForm = true, int baseYear = 2010);
    static ShowImage ReadFile(const QString &path, int baseYear = 2010);

    QString fault;  ///< empty for an image that is whole and ends where it should
    std::array<int, 2> channels{};
    int ioMode = 0;
    bool isSlave = false;
    int slaveNumber = 0, deviceCount = 0;
    int firstUniverse = 0, universeCount = 0;  ///< of an image of frames
    QByteArray modes, contactFunctions, colors;
    std::array<int, 5> defaultScenes{};
    std::array<Range, 5> areaChannels{}, areaSlots{};
    /// For each area the slot that each number starts, from number 1 on at index 1.
    std::array<std::vector<int>, 5> buttons, contacts, remotes;
    std::array<std::vector<int>, 2> coarse, fine;  ///< addresses of 16-bit pairs
    std::array<QByteArray, 2> channelKinds;
    std::vector<Scene> scenes;  ///< slot 1 first
};
