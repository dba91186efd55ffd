/*
 * Builds a page with two direction controls, a picture viewer and a grid of picture files, all fed
 * from the program's resources.
 */
#include <QHBoxLayout>

#include "common/widgets/pictures/file_grid.h"
#include "common/widgets/pictures/picture_viewer.h"
#include "pages.h"
#include "tarvik/widgets/values/direction_ctrl.h"

QWidget *MakePicturesPage() {
    const QString pictures = QStringLiteral(":/Tarvik/Images/");
    auto *page = new QWidget;
    auto *row = new QHBoxLayout(page);
    row->addWidget(new CDirectionCtrl(1));
    row->addWidget(new CFullDirectionCtrl(4));

    auto *viewer = new CPictureViewer;
    viewer->setFixedSize(300, 200);
    viewer->SetPicture(pictures + "Help/Scroll/MacHelp.png");
    viewer->SetArea(QRect(30, 30, 60, 40), QRect(0, 0, 150, 100));
    row->addWidget(viewer);

    auto *grid = new CFileGrid(pictures + "Common", QStringLiteral("Dir*.png"), {});
    row->addWidget(grid);
    // findChild gives null when there is no such child, so the pattern must have matched at least
    // one picture by now.
    grid->findChild<CFileThumb *>()->SetSelected(true);
    return page;
}
