#pragma once

#include <QHash>
#include <QObject>

#include "sorvane/link/net/session.h"
#include "sorvane/link/store/data_store.h"

namespace sorvane {

/// A scene or a trigger of the peer.
struct SceneTile {
    const ButtonKey &Key() const { return look.key; }
    /// Whether it plays and has some of its time left.
    bool IsRunningOut() const { return on && look.timing.timed && elapsedMs < look.timing.durationMs; }

    QString reportedName;
    ButtonCustom look;
    bool on = false;  ///< as shown: a tap is ahead of the peer
    bool reportedOn = false;
    CCountdown confirmation;  ///< runs while a tap waits for the peer's word
    CCountdown arrival;       ///< runs while a tap may mean the button that stood there before
    int elapsedMs = 0;        ///< since it started, or was found playing
};

/// The peer's scenes and triggers: their looks, what plays, and for how long yet. A tap shows at once and is taken
/// back when the peer doesn't confirm it; while the peer can't be reached, or when another button has stood there until
/// just now, nothing comes of a tap.
class CSceneBoard : public QObject {
    Q_OBJECT

public:
    CSceneBoard(CDataStore &store, CSession &session);

    /// Scenes first, then triggers.
    const QVector<SceneTile> &Tiles() const { return tiles; }
    const SceneTile *Find(const ButtonKey &key) const;
    int ZoneCount() const { return zoneCount; }

    void Tap(const ButtonKey &key);
    /// Takes the looks from the store again.
    void ApplyCustom();
    void Advance(int elapsedMs);

    void Clear();
    /// False when these are other buttons than before.
    bool SetLists(const SpState &state);
    /// One button was switched.
    void Report(const SpScene &entry, bool isTrigger);
    /// The states of all buttons, of which few will have changed. False when these aren't the buttons of the lists.
    bool ReportAll(const SpState &state);

signals:
    /// Other tiles, or other looks.
    void tilesChanged();
    void statesChanged();
    void sceneStarted(int zone);

private:
    /// How many buttons have another name than before. None when there are others, too.
    std::optional<int> CountRenamed(const SpState &state) const;
    void Confirm(SceneTile &tile, bool on);
    void Switch(SceneTile &tile, bool on);

    CDataStore &store;
    CSession &session;
    QVector<SceneTile> tiles;
    QHash<ButtonKey, int> indexes;
    int zoneCount = 1;
};

}  // namespace sorvane
