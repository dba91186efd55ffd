#pragma once

#include "grelmo/project/file/project_files.h"
#include "grelmo/project/layout/shapes.h"
#include "grelmo/project/output/pixel_patch.h"
#include "grelmo/project/playing/current_choices.h"
#include "grelmo/project/playing/playback.h"
#include "grelmo/project/project_content.h"
#include "grelmo/project/project_editing.h"
#include "grelmo/project/standalone/stand_alone_data.h"

/// The mapper's document: what a project holds, what plays, and the levels that come of it. Each concern is a member
/// with its own functions. It starts empty; Reset or `files.Open` fill it. GUI thread only.
class CProject {
public:
    CProject();
    Q_DISABLE_COPY(CProject)

    /// Stops what plays, empties the lists and turns the master dimmer up. Modes, view options, shapes and the blend
    /// mode stay.
    void Clear();
    /// Completes a new project: one time line, and the black-out scene and a matrix of 50 x 50 where there is none.
    void Reset(bool clearFirst, bool withDefaultTransitions);

    void SetProjectMode(bool dmxOutput) { content.SetProjectMode(dmxOutput); }
    void SetModes(bool is3D, int xyWay, int zWay);
    /// Separate cells with this gap, or a closed picture. The pitch stays.
    void SetViewMatrixType(bool separateCells, float spacing);

    CMatrixLayout &Layout() { return content.layout; }
    const CMatrixLayout &Layout() const { return content.layout; }
    /// After matrices were added, removed or resized: UpdatePatch, then `choices.UpdateSelections`.
    void UpdateMatrices(const CellChange &change = {});
    /// After a matrix's patch or output kind was changed: frame images, patch tables, used universes.
    void UpdatePatch();

    const CPixelPatch &Patch() const { return patch; }

    /// The project's part of a tick: black frames, `playback.UpdatePlayback`, RenderDmxFrame.
    void Tick(int elapsedMs);
    /// The frames through the patch into `universes`, in DMX-output mode.
    void RenderDmxFrame();
    /// What a matrix sends, with the master dimmer. Null for an index outside the list.
    QImage GetMatrixImage(int matrix) const;

    QString name;  // of its file, without folder and suffix
    int masterDimmer = kFullIntensity;
    ProjectContent content;
    CShapes shapes;
    CStandAloneData standAlone;

    Frames frames;
    CUniverseStore universes;
    CPlaySlots playSlots;

    CCurrentChoices choices;
    CPlayback playback;
    CProjectEditing editing;
    CProjectFiles files;

private:
    void AddBlackOut();
    void CreateDefaultMatrix();

    CPixelPatch patch;
};
