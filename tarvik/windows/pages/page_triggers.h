#pragma once

#include <bitset>

#include "common/triggers/trigger_event.h"
#include "tarvik/model/forward.h"

class CPagesWindow;

/// What triggers do on the pages: choose a tab, start and stop scenes, effects and trigger buttons, and turn the live
/// settings. Nothing of it happens while the pages window shows an editor.
class CPageTriggers {
public:
    explicit CPageTriggers(CPagesWindow &pages) : pages(pages) {}

    void Fire(const TriggerEvent &event);

private:
    bool IsWatched(const TriggerEvent &input);
    void FindWatchedUniverses();

    /// What is hidden starts nothing, but what was held when its page went still ends.
    struct Heard {
        const TriggerEvent &ofShown, &ofHidden;
        const TriggerEvent &By(bool isShown) const { return isShown ? ofShown : ofHidden; }
    };

    void FireTabs(const TriggerEvent &event);
    void FireScenes(CPage &page, const Heard &heard);
    void FireButtons(CPage &page, const Heard &heard);
    void FireEffects(const Heard &heard);
    bool IsShown(const CPage &page) const;

    CPagesWindow &pages;
    std::bitset<kMaxUniverses> watched;  // DMX input that some trigger reacts to
    int watchedBatch = -1;               // for which `watched` was looked up
};
