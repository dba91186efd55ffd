#pragma once

#include <functional>

#include "common/files/file_saver.h"
#include "tarvik/document/reports.h"

class ShowContent;

/// Reads a whole show of any format into a content that holds nothing yet. On failure the content is to be thrown away.
/// Call it within CShow::ReadContent alone, which makes that content the show's while it is read.
FileReport ReadShowFile(const QString &path, ShowContent &content);

/// How many universes the show's patch takes, read without the scenes behind it. 0 when it has none.
int CountUniverses(const QString &path);

/// Builds the document of the open show. `breathe` is called between scenes, so that a tick that is due can run.
CFileSaver::Document BuildShowDocument(CShow &show, const std::function<void()> &breathe);
