#pragma once

#include "common/widgets/pictures/file_thumb.h"

/// The picture files of a folder by name, of which one can be chosen. Files that come later aren't seen.
class CFileGrid : public QWidget {
    Q_OBJECT

public:
    /// The filter is one like "*.gif".
    CFileGrid(const QString &folder, const QString &nameFilter, const ThumbLook &look, QWidget *parent = nullptr);

    void ClearSelection();

signals:
    void selChanged(const QString &file);
    void dblClicked();

private:
    void Pick(CFileThumb *thumb);

    CFileThumb *current = nullptr;
};
