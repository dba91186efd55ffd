#pragma once

#include "tarvik/model/forward.h"

class ShowContent;

// Element "VNScene" without its steps. The cursor is on the element and stays there.

/// A password that is still in the clear becomes a protected one.
void WriteScene(CTarvikFile &file, CScene &scene, const CPage &page, const ShowContent &content);
void ReadScene(CTarvikFile &file, CScene &scene, ShowContent &content);
