/*
 * Breaks a text into at most as many lines as there are widths, using Qt's text layout, and stops
 * early when the text runs out.
 */
#include "common/widgets/text_lines.h"

#include <QFontMetrics>
#include <QTextLayout>

QStringList BreakText(const QString &name, const QFont &font, const QVector<int> &widths) {
    const QString text = name.contains('\n') ? name.simplified() : name;  // pasted ones may have line breaks
    QTextLayout layout(text, font);
    QTextOption option;
    option.setWrapMode(QTextOption::WrapAtWordBoundaryOrAnywhere);
    layout.setTextOption(option);
    layout.beginLayout();
    QStringList lines;
    for (const int width : widths) {
        QTextLine line = layout.createLine();
        if (!line.isValid()) {
            break;
        }
        line.setLineWidth(width);
        // The last line takes all the remaining text, not just what fits, since elidedText adds
        // dots only if it sees too much.
        const bool isLast = lines.size() == widths.size() - 1;
        lines += isLast ? QFontMetrics(font).elidedText(text.mid(line.textStart()), Qt::ElideRight, width)
                        : text.mid(line.textStart(), line.textLength()).trimmed();
    }
    layout.endLayout();
    return lines;
}
