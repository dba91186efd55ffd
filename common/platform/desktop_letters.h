#pragma once

/// How many dots the letters of this desktop have in an inch: 96, or more where the user has asked for larger ones.
/// What the screen itself says doesn't count: it is a guess, and often lies slightly beside 96.
double DesktopLetterDots();
