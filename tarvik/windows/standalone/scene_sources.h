#pragma once

#include <memory>

class CScene;
class SaLevelSource;

// The levels of a scene for a stand-alone show. The scene may play meanwhile, and doesn't notice; it must
// outlive the source.

/// Each step by itself, as it was recorded.
std::unique_ptr<SaLevelSource> NewStepSource(const CScene &scene);
/// The scene as it plays, with its fades, one frame after the other.
std::unique_ptr<SaLevelSource> NewFrameSource(const CScene &scene);
