/*
 * Gives the number of channels in one DMX universe.
 */
#pragma once

inline constexpr int kUniverseChannels = 512;
