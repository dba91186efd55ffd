#include <QBoxLayout>

#include "common/widgets/editors/gradient_ctrl.h"
#include "common/widgets/editors/pan_tilt_grid.h"
#include "pages.h"

namespace {

class CGridPage : public QWidget {
public:
    CGridPage() {
        auto *row = new QHBoxLayout(this);
        for (int i = 0; i < 3; ++i) {
            shapes[i].type = 2 + i;
            shapes[i].controlCount = 8;
            auto *grid = new CPanTiltGrid(&shapes[i], 0, this);
            row->addWidget(grid);
            if (i == 1) {
                grid->SetMode(CPanTiltGrid::Move);
            } else if (i == 2) {
                grid->StartPreview();
                grid->MoveCursor(20000, 40000);
            }
        }
    }

private:
    PanTiltShape shapes[3];
};

}  // namespace

QWidget *MakeEditorsPage() {
    auto *page = new QWidget;
    page->resize(860, 560);
    auto *column = new QVBoxLayout(page);
    column->addWidget(new CGridPage);
    const QVector<GradientPeg> pegs{
        {{255, 0, 0, 0}, 0}, {{255, 255, 0, 0}, 0.3, false}, {{0, 0, 255, 100}, 0.6}, {{0, 255, 0, 0}, 1}};
    for (const int duration : {3000, 60000}) {
        auto *gradient = new CGradientCtrl(true);
        gradient->SetPegs(pegs, duration);
        gradient->Select(duration == 3000 ? 1 : -1);
        column->addWidget(gradient);
    }
    return page;
}
