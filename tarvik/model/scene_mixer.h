#pragma once

#include "tarvik/model/forward.h"

/// Renders the playing scenes of a page and merges them, with their fades, into what already plays.
class CSceneMixer {
private:
    Layer target;  // the levels that the scene at hand fades to
};
