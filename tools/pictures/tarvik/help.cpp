// Pictures of the help dialogs: simple windows with what has to be found marked in them.
#include "tools/pictures/drawing/hand.h"
#include "tools/pictures/drawing/paper.h"
#include "tools/pictures/drawing/surface.h"
#include "tools/pictures/tarvik/sheets.h"

namespace {

// Dark, as the desk is: these pictures are opened during a show too.
const QColor kText("#E6E6E6"), kFaint("#787878");
const QColor kWindow("#323232"), kField("#1E1E1E"), kLine("#5F5F5F"), kTitle("#3C4664");
const QColor kMark("#E6501E");

/// Text from the left, in a line of that height.
void Write(QPainter &p, QPointF at, const QString &text, const QColor &color = kText, bool bold = false) {
    QFont font("Liberation Sans");
    // Pixels rather than points, because the windows around the text are laid out in fixed pixels.
    font.setPixelSize(13);
    font.setBold(bold);
    p.setFont(font);
    p.setPen(color);
    // The point is the left end of the baseline, not the upper corner. That is why callers add
    // about 5 to the middle of a row.
    p.drawText(at, text);
}

void DrawWindow(QPainter &p, const QRectF &area, const QString &title) {
    p.setPen(QPen(kLine, 1));
    p.setBrush(kWindow);
    p.drawRoundedRect(area.adjusted(0.5, 0.5, -0.5, -0.5), 6, 6);
    p.setBrush(kTitle);
    p.drawRoundedRect(QRectF(area.left() + 0.5, area.top() + 0.5, area.width() - 1, 26), 6, 6);
    // Squares off the lower corners of the title bar, which was drawn rounded on all sides; the
    // upper ones keep their curve.
    p.fillRect(QRectF(area.left() + 1, area.top() + 14, area.width() - 2, 13), kTitle);
    Write(p, area.topLeft() + QPointF(12, 18), title, Qt::white, true);
    DrawPicture(p, QRectF(area.right() - 22, area.top() + 6, 14, 14), "close #FFFFFF", SkinInks(4));
}

void DrawRow(QPainter &p, const QRectF &row, const QString &icon, const QString &text, bool chosen,
             bool faint = false) {
    // The highlight has to come first, or it would cover the icon and the text.
    if (chosen) {
        p.fillRect(row, kTitle);
    }
    DrawPicture(p, QRectF(row.left() + 8, row.center().y() - 14, 28, 28), icon + (faint ? " #787878" : " #BECDF0"),
                SkinInks(4));
    Write(p, QPointF(row.left() + 48, row.center().y() + 5), text, faint ? kFaint : kText, chosen);
}

/// What the reader has to click.
void Mark(QPainter &p, const QRectF &area) {
    p.setPen(QPen(kMark, 3));
    p.setBrush(Qt::NoBrush);
    p.drawRoundedRect(area, 8, 8);
    // The pointer reaches 16 beyond the frame on the right and 22 below it, so the picture needs
    // room there.
    DrawPicture(p, QRectF(area.right() - 14, area.bottom() - 8, 30, 30), "cursor-pointer #E6501E", SkinInks(4));
}

// The area isn't worked out from the entries: each takes 26 after a margin of 6, so two need 58 of
// the 64 that the callers give. A marked index outside the list marks nothing, and the tick goes
// to the marked entry alone.
void DrawMenu(QPainter &p, const QRectF &area, const QStringList &entries, int marked, bool ticked) {
    p.fillRect(area.translated(4, 4), QColor(0, 0, 0, 60));
    p.setPen(QPen(kLine, 1));
    p.setBrush(kField);
    p.drawRect(area);
    for (int i = 0; i < entries.size(); ++i) {
        const QRectF row(area.left(), area.top() + 6 + i * 26, area.width(), 26);
        if (i == marked && ticked) {
            DrawPicture(p, QRectF(row.left() + 6, row.top() + 4, 18, 18), "check green", SkinInks(4));
        }
        Write(p, QPointF(row.left() + 30, row.center().y() + 5), entries[i]);
        if (i == marked) {
            Mark(p, row.adjusted(2, 0, -2, 0));
        }
    }
}

// One step of the way to the sound input per page: 0 picks the tab, 1 shows the disabled devices,
// 2 enables the device, 3 checks its level, 4 chooses it in the options. Page 4 is a window of its
// own and returns early; the others share the device list.
void DrawSoundPage(int page, const QString &path) {
    CPaper paper(415, 360);
    QPainter &p = paper.painter;
    const QRectF window(0, 0, 415, 360);
    if (page == 4) {
        DrawWindow(p, window, "Options");
        DrawPicture(p, QRectF(24, 52, 64, 64), "music-note #BECDF0", SkinInks(4));
        Write(p, {110, 90}, "Audio input", kText, true);
        p.setPen(QPen(kLine, 1));
        p.setBrush(kField);
        p.drawRect(QRectF(110, 110, 270, 30));
        Write(p, {122, 130}, "Stereo Mix");
        DrawPicture(p, QRectF(354, 114, 22, 22), "tri:d #BECDF0 s", SkinInks(4));
        Mark(p, {104, 104, 282, 42});
        paper.Save(path);
        return;
    }
    DrawWindow(p, window, "Sound");
    const char *const tabs[] = {"Playback", "Recording", "Sounds"};
    for (int i = 0; i < 3; ++i) {
        p.setPen(QPen(kLine, 1));
        p.setBrush(i == 1 ? kField : kWindow);
        p.drawRect(QRectF(14 + i * 92, 40, 90, 26));
        Write(p, QPointF(26 + i * 92, 58), tabs[i], kText, i == 1);
    }
    p.setBrush(kField);
    p.setPen(QPen(kLine, 1));
    p.drawRect(QRectF(14, 66, 386, 240));
    DrawRow(p, {15, 74, 384, 48}, "microphone", "Microphone", false);
    DrawRow(p, {15, 126, 384, 48}, "record-rec", "Line In", false);
    if (page > 0) {
        // The device appears from page 1 on, is highlighted from page 2 and stays faint until page
        // 3, where it is the default device.
        DrawRow(p, {15, 178, 384, 48}, "volume-high", page == 3 ? "Stereo Mix  -  Default Device" : "Stereo Mix",
                page >= 2, page < 3);
    }
    // Menus and marks come after the list because they lie on top of it.
    if (page == 0) {
        Mark(p, {104, 36, 96, 34});
    } else if (page == 1) {
        DrawMenu(p, {130, 200, 230, 64}, {"Show Disabled Devices", "Show Disconnected Devices"}, 0, true);
    } else if (page == 2) {
        DrawMenu(p, {170, 206, 180, 64}, {"Enable", "Properties"}, 0, false);
    } else {
        for (int i = 0; i < 10; ++i) {
            // The level grows upwards: bar 0 stands at 218 and bar 9 at 182, with the lowest seven
            // lit.
            p.fillRect(QRectF(372, 218 - i * 4, 16, 3), QColor(i < 7 ? "#1EAA32" : "#464646"));
        }
        Mark(p, {364, 176, 32, 50});
    }
    paper.Save(path);
}

}  // namespace

void DrawHelp(const QString &folder) {
    CPaper midi(400, 180);
    DrawWindow(midi.painter, {0, 0, 400, 180}, "MIDI");
    const char *const ports[] = {"MIDI keyboard", "Fader box", "Virtual port"};
    for (int i = 0; i < 3; ++i) {
        const QRectF row(16, 40 + i * 44, 368, 38);
        DrawPicture(midi.painter, QRectF(row.left() + 4, row.top() + 6, 26, 26),
                    i < 2 ? "checkbox-marked #8CAAFF" : "checkbox-blank-outline #787878", SkinInks(4));
        DrawPicture(midi.painter, QRectF(row.left() + 42, row.top() + 5, 28, 28), "plug:midi #BECDF0", SkinInks(4));
        Write(midi.painter, QPointF(row.left() + 84, row.center().y() + 5), ports[i]);
    }
    // Encloses the boxes of the first two rows, which are ticked. The third box starts at 134,
    // below the frame's end at 122.
    Mark(midi.painter, {14, 40, 38, 82});
    midi.Save(folder + "Midi/WinHelp1.png");

    for (int page = 0; page < 5; ++page) {
        // Pages count from 0 but files from 1, so page 0 becomes WinHelp1.png.
        DrawSoundPage(page, folder + QString("Sound/WinHelp%1.png").arg(page + 1));
    }

    CPaper scroll(700, 460);
    QPainter &p = scroll.painter;
    DrawWindow(p, {0, 0, 700, 460}, "General");
    Write(p, {60, 90}, "Show scroll bars:", kText, true);
    const char *const choices[] = {"Automatically", "When scrolling", "Always"};
    for (int i = 0; i < 3; ++i) {
        DrawPicture(p, QRectF(220, 74 + i * 40, 24, 24), i == 2 ? "radiobox-marked #8CAAFF" : "radiobox-blank #787878",
                    SkinInks(4));
        Write(p, QPointF(256, 91 + i * 40), choices[i]);
    }
    // Frames the third choice, whose button stands at 154; this has to move along if the spacing
    // of 40 changes.
    Mark(p, {212, 148, 140, 36});
    // A second window inside the first shows the effect of the choice. Its scroll bar is drawn
    // after it, or the window would cover the bar.
    DrawWindow(p, {60, 220, 580, 210}, "Tarvik");
    p.fillRect(QRectF(616, 248, 18, 176), kField);
    p.setPen(Qt::NoPen);
    p.setBrush(kFaint);
    p.drawRoundedRect(QRectF(618, 256, 14, 80), 7, 7);
    DrawPicture(p, QRectF(90, 270, 480, 110), "lamps:m #BECDF0 | fader:3 #BECDF0 | color-cells | blocks", SkinInks(4));
    scroll.Save(folder + "Scroll/MacHelp.png");
}
