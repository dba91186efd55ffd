#pragma once

#include "grelmo/project/layout/matrix_layout.h"
#include "grelmo/project/view_options.h"

/// All that a project file holds. A file is read into a new one, which takes the open one's place when it is whole.
struct ProjectContent {
    CMatrixLayout layout;
    ViewOptions view;
};
