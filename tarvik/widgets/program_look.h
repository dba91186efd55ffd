#pragma once

/// Gives text fields, lists, buttons and all else that the skin doesn't draw itself the skin's colours, and a font that
/// fits into the desk's low rows.
void ApplyProgramLook(int skin);
