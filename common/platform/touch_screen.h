#pragma once

/// Whether the computer has a screen that can be touched.
bool HasTouchScreen();
