#pragma once

#include <QString>

/// Folders end with "/".
struct ProgramPictures {
    const char *product;  // "Tarvik"
    /// Into "embedded/", which becomes ":/Tarvik/", and "beside/", which is copied to the program.
    void (*draw)(const QString &folder);
    /// For whoever draws; may be null.
    void (*drawOverviews)(const QString &pictures, const QString &folder);
};

/// All that main() does: draws into the folder of the first argument, and overviews into that of the second.
int DrawProgramPictures(int argc, char **argv, const ProgramPictures &pictures);
