/*
 * Builds a page of two columns with the colour widgets: pickers on the left; wheels, chooser,
 * viewer, label and painted swatches on the right. Some get a colour or a lock first, so that more
 * than their initial state is seen. The page has no parent and belongs to the caller.
 */
#include <QBoxLayout>

#include "common/widgets/colors/color_label.h"
#include "common/widgets/colors/color_wheel.h"
#include "pages.h"
#include "tarvik/widgets/colors/color_chooser.h"
#include "tarvik/widgets/colors/color_picker.h"
#include "tarvik/widgets/colors/color_viewer.h"
#include "tarvik/widgets/colors/preset_swatch.h"
#include "tarvik/widgets/skin_manager.h"

namespace {

class CSwatches : public QWidget {
public:
    CSwatches() { setFixedSize(220, 80); }

protected:
    void paintEvent(QPaintEvent *) override {
        QPainter painter(this);
        const std::array<QColor, 4> colors{Qt::red, Qt::yellow, Qt::blue, Qt::green};
        for (int type = 1; type <= 4; ++type) {
            for (const bool round : {false, true}) {
                // Types 1 to 4 start at x = 0, 50, 100 and 150, the square ones at y = 0 and the
                // round ones at 40. The last ends at 183 by 73, within the fixed size of 220 by
                // 80.
                const QRect area((type - 1) * 50, round ? 40 : 0, 33, 33);
                DrawColorPreset(painter, area, CSkinManager::Color(SkinColor::Frame), type, colors, round);
            }
        }
    }
};

}  // namespace

QWidget *MakeColorsPage() {
    auto *page = new QWidget;
    page->resize(1000, 640);
    auto *columns = new QHBoxLayout(page);
    auto *column = new QVBoxLayout;
    columns->addLayout(column, 1);
    auto *picker = new CColorPicker(true, true);
    picker->SetColor({255, 128, 0, 40}, true);
    column->addWidget(picker);
    column->addWidget(new CColorPicker(false, false));

    column = new QVBoxLayout;
    // From here on column means the right one. It has no stretch, so spare width goes to the
    // pickers.
    columns->addLayout(column);
    auto *wheel = new CColorWheelCtrl;
    wheel->SetColor({40, 90, 200, 0}, true);
    column->addWidget(wheel);
    auto *small = new CColorWheelCtrl(kSmallColorWheel);
    small->SetLocked(CColorWheelCtrl::Red, true);
    column->addWidget(small);
    auto *chooser = new CColorChooser(true, 12, 9);
    chooser->SetColor(1, {255, 0, 0, 0});
    chooser->SetColor(2, {0, 0, 255, 128});
    column->addWidget(chooser);
    column->addWidget(new CColorViewer);
    column->addWidget(new CColorLabel(QColor(200, 100, 0), true));
    column->addWidget(new CSwatches);
    column->addStretch();
    return page;
}
