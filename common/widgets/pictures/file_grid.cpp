/*
 * Reads a folder once, in the constructor, and puts a thumbnail for each matching file into a
 * grid. A pressed thumbnail selects itself and emits picked(); Pick() then deselects the former
 * one and passes the file on.
 */
#include "common/widgets/pictures/file_grid.h"

#include <QDir>
#include <QGridLayout>

CFileGrid::CFileGrid(const QString &folder, const QString &nameFilter, const ThumbLook &look, QWidget *parent)
    : QWidget(parent) {
    auto *grid = new QGridLayout;
    grid->setSpacing(look.spacing);
    const QFileInfoList files =
        QDir(folder).entryInfoList({nameFilter}, QDir::Files | QDir::NoSymLinks, QDir::Name | QDir::IgnoreCase);
    for (int i = 0; i < files.size(); ++i) {
        auto *thumb = new CFileThumb(files[i].absoluteFilePath(), look, this);
        connect(thumb, &CFileThumb::picked, this, [this, thumb] { Pick(thumb); });
        connect(thumb, &CFileThumb::dblClicked, this, &CFileGrid::dblClicked);
        // With 5 columns, file 7 goes to row 1, column 2.
        grid->addWidget(thumb, i / look.columns, i % look.columns);
    }
    // The empty column after the last one takes the spare width and keeps the thumbnails together
    // at the left.
    grid->setColumnStretch(look.columns, 1);
    auto *column = new QVBoxLayout(this);
    column->setContentsMargins(look.spacing, look.spacing, look.spacing, look.spacing);
    column->addLayout(grid);
    column->addStretch();
}

void CFileGrid::ClearSelection() {
    if (current) {
        current->SetSelected(false);
        current = nullptr;
    }
}

void CFileGrid::Pick(CFileThumb *thumb) {
    ClearSelection();
    current = thumb;
    emit selChanged(thumb->File());
}
