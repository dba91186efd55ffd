#pragma once

#include "common/windows/timeline/time_line_pane.h"
#include "grelmo/windows/timeline/mapper_time_line_host.h"
#include "grelmo/windows/timeline/scene_blocks.h"
#include "grelmo/windows/timeline/time_line_skin.h"

/// One time line of the project, from Load to Store. It plays on while another one is shown, and shares nothing with
/// it.
class CTimeLineTab : public QWidget {
public:
    CTimeLineTab(const OpenTimeLines &all, QWidget *mainWindow);

    CTimeLinePane &Pane() { return pane; }
    CTransport &Transport() { return pane.parts.transport; }
    const TimeLines &Lines() const { return pane.parts.editor.Lines(); }

    void LoadTimeLine(const CTimeLineData &data, const VideoWindowData &videoWindow);
    void StoreTimeLine(CTimeLineData &data) { pane.Store(data, MakeTrack); }
    /// As it was stored last; null without a video line.
    const VideoWindowData *VideoWindow();

    /// Once a tick.
    void AdvanceTime(int elapsedMs);
    void RecordSceneEvent(CMatrixScene &scene, bool started);

    // What has changed in the project. Undo points and the clipboard follow too.
    void DetachScene(const CMatrixScene &scene);
    void DetachTransition(const CTransition &transition);
    void ForEachSelection(const std::function<void(CMatrixSelection &)> &act);
    /// Names, colours or previews.
    void UpdateLooks();

    // For whoever renders the time line: it stops and takes no input, and the project plays what SeekBlocks names.
    void SuspendEditing();
    void SeekBlocks(int ms);
    void ResumeEditing();

private:
    void OnStateChanged();
    void AddSaLine();
    void AddSaBlock(int ms);

    CMapperTimeLineHost host;
    CTimeLineSkin skin;
    CSceneBlocks blocks;
    CTimeLinePane pane{host, blocks, skin, this};
    bool wasPlaying = false;
};
