#pragma once

/// The memory of a stand-alone interface can be split into so many areas, each of which plays a scene of its own.
inline constexpr int kSaAreas = 5;
