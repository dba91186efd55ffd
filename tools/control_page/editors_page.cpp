/*
 * Builds a page of editors filled with fixed sample data: three pan and tilt grids, two gradients,
 * a time ruler with its header, and a curve. The grids and the curve are given pointers to their
 * data, so that data is kept in a member or a static and not in a local. The caller owns the
 * returned page.
 */
#include <QBoxLayout>

#include "common/widgets/editors/curve_view.h"
#include "common/widgets/editors/gradient_ctrl.h"
#include "common/widgets/editors/pan_tilt_grid.h"
#include "common/widgets/ruler/time_scale.h"
#include "common/widgets/ruler/time_scale_header.h"
#include "pages.h"

namespace {

class CGridPage : public QWidget {
public:
    CGridPage() {
        auto *row = new QHBoxLayout(this);
        for (int i = 0; i < 3; ++i) {
            // The shapes get types 2, 3 and 4, each before its grid is made with a pointer to it.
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

QWidget *MakeRuler() {
    auto *widget = new QWidget;
    auto *row = new QHBoxLayout(widget);
    row->setContentsMargins(0, 0, 0, 0);
    row->setSpacing(0);
    row->addWidget(new CTimeScaleHeader(5));
    auto *ruler = new CTimeScaleCtrl;
    row->addWidget(ruler, 1);
    ruler->SetLength(900000);
    ruler->SetZoom(40);
    ruler->SetPos(200000, false);
    TimeMarkers markers;
    for (const int time : {60000, 120000, 260000}) {
        markers.push_back(std::make_unique<CTimeMarker>(time));
        // Only the marker at 120000 pauses.
        markers.back()->pause = time == 120000;
    }
    ruler->SetMarkers(std::move(markers));
    ruler->SelectMarkerAt(2);
    return widget;
}

}  // namespace

QWidget *MakeEditorsPage() {
    auto *page = new QWidget;
    page->resize(860, 740);
    auto *column = new QVBoxLayout(page);
    column->addWidget(new CGridPage);
    const QVector<GradientPeg> pegs{
        {{255, 0, 0, 0}, 0}, {{255, 255, 0, 0}, 0.3, false}, {{0, 0, 255, 100}, 0.6}, {{0, 255, 0, 0}, 1}};
    for (const int duration : {3000, 60000}) {
        auto *gradient = new CGradientCtrl(true);
        gradient->SetPegs(pegs, duration);
        // The same pegs are shown twice: the gradient of 3000 selects index 1, the peg at 0.3, and
        // the one of 60000 gets -1.
        gradient->Select(duration == 3000 ? 1 : -1);
        column->addWidget(gradient);
    }
    column->addWidget(MakeRuler());
    // Static, as the curve is handed its address and is still drawn after this function has
    // returned.
    static CurveSamples samples;
    for (int i = 0; i < kCurveSamples; ++i) {
        // A square curve that stays below 65535: halfway it reaches about 16383, a quarter. The LL
        // is needed, as the product would overflow an int from i = 182 on.
        samples[i] = i * i * 65535LL / kCurveSamples / kCurveSamples;
    }
    auto *curve = new CDrawCurveCtrl(QColor(100, 100, 100), QColor(50, 50, 50));
    curve->SetSamples(&samples);
    curve->ShowCursor();
    curve->SetCursorPos(60);
    column->addWidget(curve);
    return page;
}
