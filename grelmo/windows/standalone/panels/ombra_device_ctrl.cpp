/*
 * Draws the wheel with its keys, page selectors and function switches, and puts two tabs beside
 * it. The wheel and the list of scenes are two key panels on the same session, each with its own
 * page, so a press on a selector sets both. The switches write straight into the options, from
 * which painting reads them back.
 */
#include "grelmo/windows/standalone/panels/ombra_device_ctrl.h"

#include <QMouseEvent>
#include <QPainter>
#include <QTabWidget>

#include "common/base/nth.h"
#include "common/widgets/form.h"
#include "grelmo/project/settings/options_store.h"
#include "grelmo/windows/standalone/panels/ombra_params_tab.h"

namespace {

// The keys go round the wheel, and their index is the position on the page. Place uses it
// unchecked, so it has to stay below eight.
constexpr QPoint kKeys[] = {{172, 80}, {210, 119}, {209, 172}, {170, 210}, {117, 209}, {79, 170}, {80, 117}, {119, 79}};
constexpr QPoint kSelectors[] = {{20, 20}, {82, 20}, {144, 20}, {206, 20}, {268, 20}};  // by page
constexpr QPoint kSwitches[] = {{85, 269}, {200, 269}, {20, 244}, {265, 244}};          // by function
constexpr QRect kTabs(348, 7, 246, 325);

/// On a dark disc, as the wheel of colours reaches below one of them.
void PaintSign(QPainter &painter, const QPoint &corner, DeviceKey sign) {
    // Relative to the corner of the picture, so the disc moves along with its sign.
    constexpr QRect kDisc(7, 7, 36, 36);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(Qt::NoPen);
    painter.setBrush(CSkinManager::Color(SkinColor::FieldOutline));
    painter.drawEllipse(kDisc.translated(corner));
    painter.drawPixmap(corner, CSkinManager::Picture(sign));
}

// Lists the scenes of the page as rows. It has no pager of its own and gets its page from the
// panel around it.
class COMBRAScenesTab : public CSaKeyPanel {
public:
    using CSaKeyPanel::CSaKeyPanel;

private:
    // Position 7, the last of eight, has its top at 1 + 7 * 35 = 246.
    QRect Place(int position) const override {
        constexpr int kRowPitch = 35, kRowWidth = 226;
        return {0, 1 + position * kRowPitch, kRowWidth, kKeySize.height()};
    }

    void paintEvent(QPaintEvent *) override {
        QPainter painter(this);
        for (int row = 0; row < kButtonsOfPage; ++row) {
            const SaEntry *scene = SceneOn(NumberOf(row));
            PaintRow(painter, row, KeyFor(row, DeviceKey::SquareBlue), scene ? scene->name : QString());
        }
    }
};

}  // namespace

// The tab widget becomes the parent of both pages and deletes them with itself. The tabs start
// without a text, which the followed callback sets.
COMBRADeviceCtrl::COMBRADeviceCtrl(CSaSession &edited) : CSaKeyPanel(edited), scenesTab(new COMBRAScenesTab(edited)) {
    setFixedSize(kPanelSize);
    auto *tabs = new QTabWidget(this);
    tabs->setGeometry(kTabs);
    tabs->addTab(scenesTab, {});
    tabs->addTab(new COMBRAParamsTab(session), {});
    Form::Follow(tabs, [tabs] {
        tabs->setTabText(0, Translate(Text::Buttons));
        tabs->setTabText(1, Translate(Text::Parameters));
    });
}

QRect COMBRADeviceCtrl::Place(int position) const {
    return {kKeys[position], kKeySize};
}

void COMBRADeviceCtrl::mousePressEvent(QMouseEvent *event) {
    // A key is hit anywhere in its rectangle, also in the corners around the round sign.
    const auto hits = [event](const QPoint &key) { return QRect(key, kKeySize).contains(event->pos()); };
    if (const QPoint *key = std::find_if(std::begin(kSelectors), std::end(kSelectors), hits);
        key != std::end(kSelectors)) {
        SetPage(int(key - kSelectors));
        // Without this the list would go on showing the scenes of the page before.
        scenesTab->SetPage(page);
    }
    if (const QPoint *key = std::find_if(std::begin(kSwitches), std::end(kSwitches), hits);
        key != std::end(kSwitches)) {
        // The index in kSwitches is the index of the function, so reordering the corners would
        // switch other functions. The entries are ints used as flags, and only 0 counts as off.
        int &isOn = GetOptions()->standAlone.functions[size_t(key - kSwitches)];
        isOn = !isOn;
        update();
    }
}

void COMBRADeviceCtrl::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    painter.drawPixmap(0, 0, CSkinManager::Picture(CommonPicture::WheelPanel));
    for (int i = 0; i < int(std::size(kSelectors)); ++i) {
        // The sign is picked by index from the first one of its row, so the corners have to be in
        // the order of the signs.
        PaintSign(painter, kSelectors[i], Nth(i == page ? DeviceKey::BlueA : DeviceKey::WhiteA, i));
    }
    for (int i = 0; i < int(std::size(kSwitches)); ++i) {
        const bool isOn = GetOptions()->standAlone.functions[size_t(i)];
        PaintSign(painter, kSwitches[i], Nth(isOn ? DeviceKey::BluePlay : DeviceKey::WhitePlay, i));
    }
    for (int position = 0; position < kButtonsOfPage; ++position) {
        PaintKey(painter, position, KeyFor(position, DeviceKey::SquareBlue));
    }
}
