#pragma once

#include <memory>

class CScene;
class SaLevelSource;

// The levels of a scene for a stand-alone show. The scene may play meanwhile, and doesn't notice; it must
// outlive the source. Dimmer, speed and phasing are those of the scene.

/// Each step by itself.
std::unique_ptr<SaLevelSource> NewStepSource(const CScene &scene);
/// The scene as it plays, with its fades, one frame after the other.
std::unique_ptr<SaLevelSource> NewFrameSource(const CScene &scene);
/// How long the scene takes at its speed for what was recorded with this length.
int PlayedMs(const CScene &scene, int recordedMs);
