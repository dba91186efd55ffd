#pragma once

/// How many dots the letters of a program have in an inch: 96, or more where the user's desktop asks for larger ones
/// and the screen then still has room for the program's windows. What the screen itself says doesn't count: it is a
/// guess, and often lies slightly beside 96.
int LetterDots();
