/*
 * Prepares the button and triggers of a new scene and tells whether it has anything to play.
 */
#include "tarvik/model/scene.h"

#include "tarvik/model/access.h"
#include "tarvik/model/desk.h"

CScene::CScene(const QString &name) : name(name) {
    button.color = GetDesk().state.newColors.scene;
    for (int i = 0; i < kTriggers; ++i) {
        if (i == StartTrigger)
            triggers[size_t(i)].Init(false, true, true, true);
        else if (i >= SpeedTrigger)
            triggers[size_t(i)].Init(0, 100);
        else
            triggers[size_t(i)].Init(false, i != PauseTrigger, true, false);
    }
}

// With a first pass of 0, it takes a loop length above 0 and loops other than 1.
bool CScene::HasContent() const {
    return firstPassLength > 0 || (loopLength > 0 && loops != 1);
}
