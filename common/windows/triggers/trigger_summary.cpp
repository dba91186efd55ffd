/*
 * Paints a strip of small pictures for the triggers that a set has. paintEvent hands its painter
 * to a row that knows the x of the next item, and PaintTriggers adds the items in a fixed order,
 * leaving out those that are unset.
 */
#include "common/windows/triggers/trigger_summary.h"

#include <QPainter>

#include "common/triggers/trigger_set.h"
#include "common/widgets/frame.h"
#include "common/widgets/theme.h"

namespace {

// The icon and its margins fill the height, 2 + 16 + 2 = 20, and a step leaves 2 pixels between
// neighbours.
constexpr int kHeight = 20, kMargin = 2, kIcon = 16, kStep = 18;

/// Paints one item behind the other.
class CRow {
public:
    CRow(QPainter &painter, const QRect &strip) : painter(painter), strip(strip) {}

    /// A text on the picture itself.
    void AddSign(Pic picture, const QString &text = {}) {
        const QRect place(x, kMargin, kIcon, kIcon);
        painter.drawPixmap(place, Theme().Picture(picture, kIcon));
        painter.setPen(Theme().Color(Col::Text));
        painter.drawText(place, Qt::AlignCenter, text);
        x += kStep;
    }

    /// A text of this width beside the picture.
    void AddText(Pic picture, const QString &text, int width) {
        // AddSign also sets the pen and moves x behind the picture. The width just places the next
        // item: from x = 2 the text starts at 20 and, with a width of 28, the next picture at 48.
        AddSign(picture);
        painter.drawText(QRect(QPoint(x, kMargin), strip.bottomRight() - QPoint(kMargin, kMargin)),
                         Qt::AlignLeft | Qt::AlignVCenter, text);
        x += width;
    }

private:
    QPainter &painter;
    const QRect strip;
    int x = kMargin;
};

void PaintTriggers(CRow row, const CTriggerSet &set) {
    const int keyLength = set.shortCut.size();
    // One or two characters are drawn on the picture itself, longer keys beside it.
    if (keyLength > 2) {
        row.AddText(Pic::KeyTrigger, set.shortCut, keyLength == 3 ? 28 : 40);
    } else if (keyLength > 0) {
        row.AddSign(Pic::KeyTrigger, set.shortCut);
    }
    if (set.midiIn.kind > 0) {
        row.AddText(Pic::MidiTrigger, set.midiIn.GetText(), 28);
    }
    if (set.dmxIn.kind > 0) {
        row.AddText(Pic::DmxTrigger, set.dmxIn.GetText(), 68);
    }
    const auto [button, remote, contact] = set.saTrigger;
    if (button != 0) {
        row.AddSign(Pic::ButtonTrigger, QString::number(button));
    }
    if (remote != 0) {
        row.AddSign(Pic::RemoteTrigger);
    }
    if (contact != 0) {
        row.AddSign(Pic::ContactTrigger);
    }
}

}  // namespace

CTriggerSummary::CTriggerSummary(QWidget *parent) : QWidget(parent) {
    setFixedHeight(kHeight);
}

void CTriggerSummary::SetTriggerSet(const CTriggerSet *set) {
    triggers = set;
    update();
}

void CTriggerSummary::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    painter.fillRect(rect(), Theme().Color(Col::TriggerStrip));
    if (triggers) {
        static const QFont font(QStringLiteral("Arial"), 8);
        painter.setFont(font);
        PaintTriggers({painter, rect()}, *triggers);
    }
    // Comes last, so that no item covers the frame.
    DrawFrame(painter, rect(), Theme().Color(Col::TriggerStripFrame));
}
