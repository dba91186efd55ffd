#pragma once

#include <QtCore/QStringList>
#include <functional>
#include <optional>

#include "grelmo/project/layout/matrix_layout.h"
#include "grelmo/project/scenes/matrix_scene.h"
#include "grelmo/project/scenes/transition.h"
#include "grelmo/project/scenes/trigger_button_data.h"
#include "grelmo/project/timeline/time_line_set.h"
#include "grelmo/project/view_options.h"

/// A stand-alone device for which shows are prepared while it isn't there. The stand-alone window makes its record,
/// and leaves out a model that it doesn't know.
struct OfflineDevice {
    QString model;
    QVector<int> universes;  // one for each port
};

/// All that a project file holds, but for what plays. A file is read into a new one, which takes the open one's place
/// when it is whole. Windows append to the lists themselves; CProjectEditing takes things out.
struct ProjectContent {
    ProjectContent() = default;
    // Its parts point to each other: a copy would point into the original.
    ProjectContent(ProjectContent &&) = default;
    ProjectContent &operator=(ProjectContent &&) = default;

    /// Also gives the cells the look of that mode.
    void SetProjectMode(bool on);
    /// Those of the list, of trigger entries and of time blocks, and those that windows keep.
    void ForEachSelection(const std::function<void(CMatrixSelection &)> &act);

    QString version;        // of the program that wrote the file
    bool dmxOutput = true;  // else the matrices have no patch and only serve video outputs
    CMatrixLayout layout;
    ViewOptions view;
    OwnedList<CMatrixScene> scenes;
    OwnedList<CMatrixSelection> selections;
    OwnedList<CTransition> transitions;
    OwnedList<CTriggerButtonData> triggerButtons;
    CTimeLineSet timeLines;
    /// The texts of the Art-Net nodes. Where a file has no such list, the nodes that the program knows stay.
    std::optional<QStringList> artNetNodes;
    std::vector<OfflineDevice> devices;
};
