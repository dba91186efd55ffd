#pragma once

#include "common/base/owned_list.h"
#include "tarvik/document/reports.h"

class ShowContent;

/// Takes parts of another show file into the open show. The other show is read on its own first; what can't be read
/// changes nothing.
class CShowImport {
public:
    explicit CShowImport(CShow &show);
    ~CShowImport();
    Q_DISABLE_COPY(CShowImport)

    PatchReport ImportPatch(const QString &path);

    /// Reads the scenes of a file; the user then chooses.
    ScenesReport ImportScenes(const QString &path);
    /// Takes over the scenes whose flag is set and drops the others. `newPage`: on a page of their own, which becomes
    /// the current one; else on the playing page.
    void FinishImportScenes(const QVector<bool> &chosen, bool newPage);

    /// Their blocks play the scenes of the same names.
    TimeLineReport ImportTimeLines(const QString &path, bool append);

private:
    void AddPatch(ShowContent &other, PatchReport &report);

    CShow &show;
    std::unique_ptr<ShowContent> source;  // of a scene import, until it is finished
};
