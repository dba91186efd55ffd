#pragma once

#include <QtCore/QObject>
#include <QtCore/QVector>
#include <memory>

#include "common/base/owned_list.h"
#include "common/triggers/trigger_set.h"
#include "tarvik/model/pages/page_scene.h"
#include "tarvik/model/pages/trigger_button_data.h"
#include "tarvik/model/scenes/scene.h"

class CSceneMixer;

enum class StopFlag {
    Remove = 1,      // the scene leaves its page too; never fades
    CustomFade = 2,  // with the times of the fading buttons
    EndAction = 4,   // the scene's jump follows
    Fade = 8,        // it may fade out
    Disarm = 16      // no beat starts it any more
};
Q_DECLARE_FLAGS(StopFlags, StopFlag)
Q_DECLARE_OPERATORS_FOR_FLAGS(StopFlags)

/// A tab of the desk: scenes and command buttons on a grid, and those of its scenes that play. The show owns the pages.
/// Every start and stop of a scene goes through its page, and a stop takes effect at the end of a tick.
class CPage : public QObject {
    Q_OBJECT
public:
    explicit CPage(const QString &name);
    ~CPage() override;

    // --- Scenes and buttons of the page

    CScene &AddScene(const QString &name, bool recordFirstStep);  // the step holds the live levels
    CScene *FindScene(const QString &name) const;
    /// The next scene (1) or the one before (-1) in the list, and round at its end. The scene itself when there is no
    /// other. `mustPlay`: one that can be started.
    CScene *SceneBeside(const CScene &scene, int direction, bool mustPlay) const;
    /// The name itself, or with "_copy_1" or " #1" behind it.
    QString MakeUniqueSceneName(const QString &name, bool asCopy) const;
    /// Nothing on the page names the scene any more. Unless only the buttons are meant, a scene of this page is
    /// deleted. Refused while the stand-alone window is open.
    void RemoveSceneLinks(const CScene &scene, bool buttonsOnly);
    void UnlinkScene(const CScene &scene);  // the scenes of the page neither stop it nor jump to it any more

    CTriggerButtonData &AddTriggerButton(const QString &name);
    void RemoveTriggerButton(CTriggerButtonData &button);
    /// One that is on would never go off in another mode, and take no press any more: it goes off.
    void SetButtonMode(CTriggerButtonData &button, int mode);

    void NumberScenes();       // before saving: places of scenes, jump targets and buttons
    void RestoreSceneOrder();  // after loading: the scenes that those places name

    void PlaceSceneButton(int index, int columns, bool reset);
    void PlaceCommandButton(int index, int columns, bool reset);

    // --- Patch changes, for all scenes

    void UpdateStepFixtures(const QVector<CFixture *> &fixtures, bool unlinkEffects);
    void AdoptChannelRecords(const QVector<CFixture *> &fixtures);    // not for playing scenes
    bool UsesNoFixtureOf(const QVector<CFixture *> &fixtures) const;  // no playing scene does

    // --- Playing

    /// Step and position as in CScene::Start. False when the scene can't play, or was only disarmed.
    bool StartScene(CScene *scene, StartFlags flags = StartFlag::Latch, int step = -1, int position = -1);
    /// A second stop ends the fade-out at once. False when the scene doesn't play.
    bool StopScene(CScene &scene, StopFlags flags);
    /// For whoever isn't a hand: what fades out already goes on with it. Only where that was halted it fades out anew.
    void StopUnlessEnding(CScene &scene, StopFlags flags);
    void KeepPlaying(CScene &scene);  // what was about to end goes on as if nobody had stopped it
    /// True when the scene was started.
    bool ToggleScene(CScene &scene, bool allowStart, bool allowStop);
    void SwitchScene(CScene *from, CScene *to);
    /// Whether the start of a scene stops another one that plays on its page.
    static bool Releases(const CScene &starting, const CScene &playing);
    void StartNextScenes(const QVector<CScene *> &ofScenes);  // each in the place of the one before it
    void RunEndAction(CScene &scene, bool withFade);
    /// The scene ends with the next ticks, as soon as its fade-out is over.
    void EndWithTick(CScene &scene, bool remove, bool notify);
    /// The instance of an effect scene starts with the next tick, after those in its way were stopped.
    void QueueEffect(std::unique_ptr<CEffectScene> instance);
    QVector<CEffectScene *> QueuedEffects() const;
    void StartQueuedEffects();  // now, in the order in which they came
    void ReleaseScenes();
    void ReleaseOtherScenes(const CTriggerButtonData &button);

    /// Runs a button on or off; `skipButtons`: not those that it lists.
    void RunCommand(CTriggerButtonData &button, bool on, bool skipButtons);

    void StartVideoEffect(CMatrixVideoEffect &video, int speed);
    /// Moves on what waits for a beat, and starts what is armed.
    void OnBeat();

    CPageScene *FindEntry(const CScene *scene) const;  // null while it doesn't play here
    CPageScene &AddEntry(CScene &scene);               // and lists it in the show
    void RemoveEntry(CPageScene &entry);
    void ReturnEntry(CPageScene &entry, int start);  // to its place among the others, as if it had played since then
    void DropScene(const CScene &scene);             // it is about to be deleted; a queued instance is deleted here
    bool IsEnding(const CScene &scene) const;
    // A scene that flashes on the beat is on, also while it is dark.

    /// For a press, which stops it or starts it. One that only waits for the tick's end is off: on a busy machine two
    /// presses may come within one tick.
    bool IsOn(const CScene &scene) const;
    bool GoesOn(const CScene &scene) const;   // it plays, and neither ends nor fades out
    QVector<CScene *> ScenesOn() const;       // that a release stops: no effects
    void EndNow(CScene &scene, bool remove);  // here and now, as a tick does when its end has come

    // --- The tick

    /// Ends what is over. True when something was.
    bool FinishTick();
    bool EndWhatIsOver();  // the same before the tick, for what is to begin after it
    /// Renders a playing scene into the show's scene levels and moves it on.
    void AdvanceScene(CPageScene &entry, int elapsedMs);
    /// Walks a scene for a stand-alone device, whatever its loops, pauses and beats say.
    void ExportScene(CPageScene &entry, int elapsedMs, Layer &out);

    QString name;
    int pageIndex = -1;  // place in the show, written before it is saved
    QString picture;     // file
    int displayMode = 0;
    bool drawPicture = false;
    CTriggerSet triggers;

    OwnedList<CScene> scenes;
    OwnedList<CTriggerButtonData> buttons;
    QVector<CTriggerButtonData *> buttonsOn;  // kept by the page window

    OwnedList<CPageScene> runningEntries;  // in start order
    bool playing = false;

private:
    /// A scene that was told to stop.
    struct Ending {
        CScene *scene;
        bool remove;
        int since;  // what started later lies over it
    };

    void ApplyRelease(const CScene &starting);
    bool RunJump(CScene &scene);
    void StartInstance(std::unique_ptr<CEffectScene> instance);
    void StopVideoEffect(const CMatrixVideoEffect &video);
    std::vector<Ending>::iterator FindEnding(const CScene &scene);

    std::vector<Ending> endingScenes;
    std::vector<std::unique_ptr<CEffectScene>> queuedEffects;  // that wait for the next tick
    int startDepth = 0;                                        // of scenes that start each other
    std::unique_ptr<CSceneMixer> mixer;
};
