#pragma once

#include "tarvik/document/effects_file.h"

/// A show file: sections below the root, each found by its name and written by the functions of its own header in
/// "sections".
class CTarvikFile : public CEffectsFile {
public:
    /// Adds a section to the root and goes there.
    void AddSection(std::string_view name);
    /// False, and the cursor stays, when the file has no such section.
    bool SelectSection(std::string_view name);
};
