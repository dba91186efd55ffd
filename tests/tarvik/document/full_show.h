#pragma once

#include <QTemporaryDir>

#include "tests/tarvik/support/show_builder.h"

/// A small show in which every value that a file keeps differs from its default.
class FullShow : public ShowBuilder {
public:
    FullShow();

    QString Path(const QString &name) const { return folder.filePath(name); }
    QTemporaryDir folder;

private:
    void AddPatch();
    void AddGroups();
    void AddPages();
    void AddEffects();
    void AddTimeLines();
    void AddCustomChannels();
    void AddParams();

    QString picture;
};
