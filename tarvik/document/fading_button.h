#pragma once

#include <QtCore/QString>
#include <vector>

#include "common/triggers/trigger_set.h"
#include "tarvik/model/forward.h"

/// A stored set-up of the fading window: which scenes it fades out and which ones in. Owns no scene.
class CFadingButton {
public:
    struct Entry {
        CPage *page = nullptr;
        CScene *scene = nullptr;
    };

    QString name;
    int position = -1;  // place in the row of fading buttons
    CTriggerSet triggers;
    std::vector<Entry> fadeOut, fadeIn;

    void RemoveScene(const CScene *scene);
};
