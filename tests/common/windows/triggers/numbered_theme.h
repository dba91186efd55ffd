/*
 * Puts a theme in place whose texts are their own numbers: a table with 1000 lines is written to a
 * temporary folder and loaded from there, so tests can find controls and compare texts without
 * depending on a language.
 */
#pragma once

#include <QTemporaryDir>
#include <QTextStream>

#include "common/base/texts.h"
#include "common/widgets/theme.h"

/// Shows the number of each text in its place, as long as it lives.
class CNumberedTheme : public CTheme {
public:
    CNumberedTheme() {
        SetTheme(this);
        QFile table(folder.filePath("translation.csv"));
        table.open(QIODevice::WriteOnly);
        QTextStream lines(&table);
        // Encoding and byte order mark must be set before the first line is written.
        lines.setCodec("UTF-16LE");
        lines.setGenerateByteOrderMark(true);
        for (int number = 0; number < 1000; ++number) {
            lines << number << "\r\n";
        }
        // The table is loaded by its folder, so nothing may wait in the stream's buffer.
        lines.flush();
        LoadTranslations(folder.path() + '/');
    }
    ~CNumberedTheme() override {
        SetTheme(nullptr);
        LoadTranslations(folder.filePath("none/"));
    }

    QColor Color(Col) const override { return Qt::gray; }
    QPixmap Picture(Pic, int) const override { return {}; }
    int Metric(Met) const override { return 24; }
    QString StyleSheet(Sheet) const override { return {}; }

private:
    QTemporaryDir folder;
};
