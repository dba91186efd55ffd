#pragma once

#include <QtCore/QString>
#include <QtGui/QColor>
#include <vector>

#include "common/triggers/trigger_set.h"
#include "tarvik/model/forward.h"

/// A fader of the live commands window. It sets DMX channels, scales them, or drives the speed or dimmer of scenes.
class CCustomChannel {
public:
    enum Type { Dmx, Scaling, Speed, Dimmer };  // the numbers are those of the files

    explicit CCustomChannel(int type);

    bool DrivesScenes() const { return type == Speed || type == Dimmer; }

    int type;
    QString name;
    QString picture;  // file
    QColor color;
    int minimum = 0, maximum, value;
    bool noOverride = false;
    CTriggerSet triggers;

    struct Addresses {
        int universe = 0;
        QVector<int> addresses;
    };
    std::vector<Addresses> universes;

    struct SceneTarget {
        int pageIndex = -1, sceneIndex = -1;  // as they are stored
        CPage *page = nullptr;
        CScene *scene = nullptr;
        bool start = false, stop = false;
        int level = 0;
    };
    std::vector<SceneTarget> scenes;
};
