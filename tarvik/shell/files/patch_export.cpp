/*
 * Turns the patch of the open show into a table and brings it to a printer or a file. Rows
 * supplies the sorted cells as strings, and the CSV, plain text and HTML forms differ only in how
 * they lay these out. Text and CSV go through Export, which asks for a path; printing goes through
 * Print, which catches the output in memory when the printer is set to a file. Both ways end in
 * Write, which replaces the file on a pool thread and reports a failure back on the main thread.
 */
#include "tarvik/shell/files/patch_export.h"

#include <sys/mman.h>

#include <QApplication>
#include <QFile>
#include <QFileInfo>
#include <QPrintDialog>
#include <QPrinter>
#include <QTextDocument>
#include <QThreadPool>
#include <algorithm>

#include "common/base/safe_file.h"
#include "common/base/texts.h"
#include "common/widgets/modal_boxes.h"
#include "common/windows/shell/projects_folder.h"
#include "tarvik/document/show.h"
#include "tarvik/model/access.h"
#include "tarvik/model/desk.h"
#include "tarvik/model/fixtures/fixture.h"
#include "tarvik/model/fixtures/fixture_profile_data.h"
#include "tarvik/model/fixtures/group.h"
#include "tarvik/model/settings/branding.h"

namespace {

// Rows fills its cells in this order, and ToHtml repeats it with translated titles, so a new
// column has to be added in all three places.
const QStringList kHeader{QStringLiteral("ID"),      QStringLiteral("Name"),     QStringLiteral("Universe"),
                          QStringLiteral("Address"), QStringLiteral("Channels"), QStringLiteral("Profile"),
                          QStringLiteral("Mode")};
// Index into a row of Rows, counted from 0. It has to follow when columns are moved, or ToText
// breaks its blocks at the wrong cell.
constexpr int kUniverseColumn = 2;

/// One row for each fixture, in the order of the addresses.
QVector<QStringList> Rows(const ShowContent &show) {
    // A copy of the list: sorting it leaves the order of the fixtures in the group as it is.
    QVector<CFixture *> fixtures = show.allFixturesGroup->fixtures;
    std::sort(fixtures.begin(), fixtures.end(), [](const CFixture *a, const CFixture *b) {
        // Pairs compare by universe first and by address within it. Fixtures that share both come
        // in no particular order.
        return std::make_pair(a->Universe(), a->Address()) < std::make_pair(b->Universe(), b->Address());
    });
    QVector<QStringList> rows;
    for (const CFixture *fixture : qAsConst(fixtures)) {
        const CFixtureProfileData *profile = fixture->profile;
        // Universe, address and mode count from 0 in the model and from 1 for the reader: universe
        // 0, address 0 is printed as 1 and 1. A fixture without a profile gets empty cells, so
        // each row keeps the full number of columns, which ToText relies on.
        rows.append({QString::number(fixture->id), fixture->name, QString::number(fixture->Universe() + 1),
                     QString::number(fixture->Address() + 1), QString::number(fixture->ChannelCount()),
                     profile ? CProfile::GetProfileName(profile->fixtPath) : QString(),
                     profile ? QString::number(profile->currentMode + 1) : QString()});
    }
    return rows;
}

// A field with a semicolon, a quote or a line break is put in quotes, and quotes inside it are
// doubled: Spot "A" becomes "Spot ""A""". Others pass unchanged.
QString CsvField(QString field) {
    static const QString special = QStringLiteral(";\"\n\r");
    const bool isPlain =
        std::none_of(field.begin(), field.end(), [](QChar letter) { return special.contains(letter); });
    return isPlain ? field : '"' + field.replace('"', QLatin1String("\"\"")) + '"';
}

QString HtmlRow(const QStringList &fields, const char *cell) {
    QString row;
    for (const QString &field : fields) {
        // Both values go into one arg call, so a percent sign with a digit in a fixture name isn't
        // taken for a place to fill. Escaping keeps names with < or & from becoming markup.
        row += QStringLiteral("<%1 align=\"left\">%2</%1>").arg(QLatin1String(cell), field.toHtmlEscaped());
    }
    return "<tr>" + row + "</tr>";
}

}  // namespace

QString CPatchExport::ToCsv(const ShowContent &show) {
    QString text;
    for (const QStringList &row : QVector<QStringList>{kHeader} + Rows(show)) {
        QStringList fields;
        for (const QString &field : row) {
            fields.append(CsvField(field));
        }
        text += fields.join(';') + "\r\n";
    }
    return text;
}

QString CPatchExport::ToText(const ShowContent &show) {
    const QVector<QStringList> rows = QVector<QStringList>{kHeader} + Rows(show);
    // Starts at zero and grows to the longest cell of each column, header included. If nothing in
    // the universe column is longer than its title of 8 letters, that column takes 10 with the gap
    // of 2.
    QVector<int> widths(kHeader.size());
    for (const QStringList &row : rows) {
        for (int column = 0; column < row.size(); ++column) {
            widths[column] = std::max(widths[column], row[column].size());
        }
    }
    QString text;
    for (int i = 0; i < rows.size(); ++i) {
        // An empty line separates the universes. Row 0 is the header and row 1 the first fixture,
        // so the comparison starts at row 2 and no gap follows the header.
        if (i > 1 && rows[i][kUniverseColumn] != rows[i - 1][kUniverseColumn]) {
            text += '\n';
        }
        QString line;
        for (int column = 0; column < widths.size(); ++column) {
            line += rows[i][column].leftJustified(widths[column] + 2);
        }
        // Removes the padding of the last column, and that of empty cells before it when a fixture
        // has no profile.
        while (line.endsWith(' ')) {
            line.chop(1);
        }
        text += line + '\n';
    }
    return text;
}

QString CPatchExport::ToHtml(const ShowContent &show, const QString &showName) {
    QString text = QStringLiteral("<h2>%1 - %2</h2><table width=\"100%\" cellpadding=\"3\">")
                       .arg(GetBranding().displayName.toHtmlEscaped(), showName.toHtmlEscaped());
    const QStringList header{QStringLiteral("ID"),     Translate(Text::Name),     Translate(Text::Universe),
                             Translate(Text::Address), Translate(Text::Channels), Translate(Text::Profile),
                             Translate(Text::Mode)};
    text += "<thead>" + HtmlRow(header, "th") + "</thead>";
    for (const QStringList &row : Rows(show)) {
        text += HtmlRow(row, "td");
    }
    return text + "</table>";
}

void CPatchExport::PrintPatch() {
    QPrinter printer;
    {
        // The guard covers just the dialog and is gone before the printing starts.
        const CModalGuard guard;
        if (QPrintDialog(&printer, &window).exec() != QDialog::Accepted) {
            return;
        }
    }
    Print(printer);
}

void CPatchExport::Print(QPrinter &printer) {
    QTextDocument document;
    document.setHtml(ToHtml(GetShow()->Content(), QFileInfo(GetDesk().state.showPath).fileName()));
    // Taken before the printer is pointed elsewhere, as the name is needed again for the real file
    // at the end. Without a name the output goes to paper.
    const QString path = printer.outputFileName();
    if (path.isEmpty()) {
        document.print(&printer);
        return;
    }
    // Qt itself would leave half a file on a full disk, and say nothing.
    QFile memory;
    memory.open(memfd_create("patch", MFD_CLOEXEC), QIODevice::ReadOnly, QFileDevice::AutoCloseHandle);
    // The printer opens the memory file by this path and so writes with a position of its own. The
    // one of memory stays at the start, and readAll gets the whole output.
    printer.setOutputFileName(QStringLiteral("/proc/self/fd/%1").arg(memory.handle()));
    document.print(&printer);
    Write(path, memory.readAll());
}

void CPatchExport::ExportPatchText() {
    Export(ToText(GetShow()->Content()), QStringLiteral("txt"));
}

void CPatchExport::ExportPatchCsv() {
    // The byte order mark lets spreadsheet programs recognize the text as UTF-8.
    Export(QChar(QChar::ByteOrderMark) + ToCsv(GetShow()->Content()), QStringLiteral("csv"));
}

void CPatchExport::Export(const QString &text, const QString &suffix) {
    const QString show = GetDesk().state.showPath;
    // For gig.ol3 the CSV is offered as gig.csv, and for a show without a file as patch.csv.
    const QString name = (show.isEmpty() ? QStringLiteral("patch") : QFileInfo(show).completeBaseName()) + '.' + suffix;
    const QString path = AskSaveFile(&window, Translate(Text::Patch), ProjectsFolder(), name, "*." + suffix, suffix);
    if (!path.isEmpty()) {
        Write(path, text.toUtf8());
    }
}

void CPatchExport::Write(const QString &path, const QByteArray &content) {
    // The light doesn't wait for a slow disk.
    QThreadPool::globalInstance()->start([path, content] {
        QString error;
        if (!ReplaceFile(path, content, &error)) {
            QMetaObject::invokeMethod(
                qApp, [error] { PostWarning(Translate(Text::CannotSave) + '\n' + error); }, Qt::QueuedConnection);
        }
    });
}
