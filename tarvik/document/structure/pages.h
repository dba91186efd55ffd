#pragma once

#include <QtCore/QString>
#include <functional>
#include <memory>

#include "tarvik/model/forward.h"

class CTimeMarker;

/// The pages of the show and their scenes. Scenes are named in many places: these functions keep all of them right.
class CPages {
public:
    explicit CPages(CShow &show) : show(show) {}
    Q_DISABLE_COPY(CPages)

    CPage &AddPage(const QString &name, bool withSaArea);  // becomes the current one
    bool RemovePage(int index);                            // refused for the first page and while it plays
    void SetCurrentPage(int index);
    void SwapPages(int first, int second);  // with all that names them by their places

    // An empty name becomes "Scene" and a number.
    CScene &AddScene(const QString &name, bool withFirstStep);  // on the current page
    CScene &AddSceneToPage(CPage &page, const QString &name, bool withFirstStep);
    /// A plain scene from a running effect; with `withLive` the live levels lie over all its steps.
    CScene &AddSceneFromTemplate(CPage &page, const CScene &like, const QString &name, bool withLive);

    /// Of the current page: stops and deletes it, with all that refers to it.
    bool RemoveScene(int index);
    /// `page`: its own, null for the current one. With `onlyButtons` the scene stays there, since the page goes too.
    void ForgetScene(CScene &scene, CPage *page, bool onlyButtons);
    void MoveSceneToPage(CScene &scene, CPage &page);  // and what refers to it
    /// Jumps and release lists don't reach beyond a page: those scenes that are linked to this one by them.
    QVector<CScene *> ScenesLinkedTo(const CScene &scene) const;
    CPage *PageOf(const CScene &scene) const;  // null for none

    void ReleaseScenes();
    void StopScenesNotStartedBy(const CTriggerButtonData &button);

    CTriggerButtonData &NewTrigger();                  // on the current page
    void RemoveTriggerButton(int index, CPage *page);  // null for the current one

    // --- Buttons that go to a marker. Only those of the shown time line know its address.

    /// Buttons that went to one marker go to another, or to none. To be called before a marker is deleted.
    void ReplaceTimeLineRefs(const CTimeMarker &marker, CTimeMarker *successor);
    /// A marker is there again: buttons that lost it and have no other target go to it.
    void BringBackTimeLineRefs(CTimeMarker &marker, int timeLine);
    /// With `link` the buttons that name these numbers get the marker; else those that have the marker get its number.
    void SetTimeLineLinks(CTimeMarker &marker, int timeLine, int markerIndex, bool link);
    /// Another time line will be shown: buttons keep only the numbers.
    void UnlinkMarkers();
    /// Time lines have changed places; -1 for one that is gone.
    void RenumberTimeLines(const std::function<int(int)> &newIndex);

    /// Spreads the stand-alone areas whose bounds aren't set; the size of one, 0 when all were set.
    int InitSaAreaBounds();

private:
    void ForEachButton(const std::function<void(CTriggerButtonData &)> &change);

    CShow &show;
};
