/*
 * Switches Qt's translator and default locale to the language with the given index in `kLocales`.
 * At most one translator of this code exists at a time; the last language is remembered, so
 * repeated calls cost nothing.
 */
#include "common/base/qt_texts.h"

#include <QCoreApplication>
#include <QHash>
#include <QLibraryInfo>
#include <QLocale>
#include <QPointer>
#include <QTranslator>
#include <iterator>

namespace {

/// By column. English dates are those of most countries.
constexpr const char *kLocales[] = {"en_GB", "fr", "de", "nl",    "es",    "it", "pt_BR", "cs",
                                    "pl",    "ru", "el", "zh_CN", "zh_TW", "ko", "ja"};
// The index of "el" in `kLocales`; both have to change together.
constexpr int kGreek = 10;

/// Qt comes without Greek.
class CGreekWords : public QTranslator {
public:
    using QTranslator::QTranslator;

    // The words are in the code, not in a loaded file, and the base class would call itself empty.
    bool isEmpty() const override { return false; }
    QString translate(const char *, const char *english, const char *, int) const override {
        static const QHash<QByteArray, QString> kWords = {
            {"&Yes", "&Ναι"},
            {"&No", "Ό&χι"},
            {"OK", "Εντάξει"},
            {"Cancel", "Άκυρο"},
            {"Close", "Κλείσιμο"},
            {"Open", "Άνοιγμα"},
            {"&Open", "Ά&νοιγμα"},
            {"Save", "Αποθήκευση"},
            {"&Save", "&Αποθήκευση"},
            {"Look in:", "Διερεύνηση σε:"},
            {"File &name:", "Ό&νομα αρχείου:"},
            {"Files of type:", "Αρχεία τύπου:"},
            {"Name", "Όνομα"},
            {"Size", "Μέγεθος"},
            {"Type", "Τύπος"},
            {"Date Modified", "Τροποποίηση"},
            {"Computer", "Υπολογιστής"},
            {"%1 already exists.\nDo you want to replace it?", "Το %1 υπάρχει ήδη.\nΘέλετε να το αντικαταστήσετε;"},
        };
        // An unknown text gives a null string, which makes Qt look further and finally show the
        // English text.
        return kWords.value(english);
    }
};

// Becomes null when the application deletes the translator, so a later delete does no harm.
QPointer<QTranslator> translator;  // belongs to the application
int translatedLanguage = -1;

}  // namespace

void SetLanguageOfQt(int language) {
    // Without an application nothing is remembered, so the same call works once there is one.
    if (!qApp || language == translatedLanguage) {
        return;
    }
    translatedLanguage = language;
    // A translator uninstalls itself from the application when it is destroyed.
    delete translator;
    if (language < 0 || language >= int(std::size(kLocales))) {
        return;
    }
    // For calendars: the names of months and days. A system of the same language keeps its habits.
    const QLocale own(kLocales[language]), system = QLocale::system();
    // With British English chosen on an American system, for example, the American formats stay.
    QLocale::setDefault(own.language() == system.language() ? system : own);
    // Qt's texts are in English by themselves, so removing the old translator was enough.
    if (language == 0) {
        return;
    }
    if (language == kGreek) {
        translator = new CGreekWords(qApp);
    } else {
        translator = new QTranslator(qApp);
        translator->load(QStringLiteral("qtbase_") + kLocales[language],
                         QLibraryInfo::location(QLibraryInfo::TranslationsPath));
    }
    QCoreApplication::installTranslator(translator);
}
