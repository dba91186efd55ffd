/*
 * Builds the product, language and start wizard groups of a general options page. The language and
 * wizard boxes read the current values when they are made and write them back only in Apply, and
 * only if they changed. The wizard box keeps references to its two flags, which must outlive it.
 */
#include "common/windows/options/general_controls.h"

namespace {

constexpr int kLogoHeight = 96;  // at most
constexpr int kLogoGap = 20;

/// The first click gives the full tick; the half one comes after it.
class CHideBox : public QCheckBox {
public:
    CHideBox() {
        setTristate();
        Form::Follow(this, [this] { setText(Translate(Text::DontShowNextTime)); });
    }

protected:
    void nextCheckState() override {
        // Indexed by the current state, in Qt's order of unchecked 0, partial 1, checked 2. The
        // clicks thus run from unchecked to checked to partial and back.
        constexpr Qt::CheckState kNext[] = {Qt::Checked, Qt::Unchecked, Qt::PartiallyChecked};
        setCheckState(kNext[checkState()]);
    }
};

}  // namespace

QGroupBox *NewProductGroup(const QPixmap &logo, const QString &name, const QString &version) {
    auto *picture = new QLabel;
    // Only shrinks: a logo 192 high and 200 wide becomes 96 by 100, and a smaller one stays as it
    // is.
    picture->setPixmap(logo.height() > kLogoHeight ? logo.scaledToHeight(kLogoHeight, Qt::SmoothTransformation) : logo);
    // The label holds HTML, so the name is escaped. Passing both arguments in one call keeps a
    // "%2" within the name from being replaced.
    auto *words = new QLabel(QStringLiteral("<b>%1</b><br>Version %2").arg(name.toHtmlEscaped(), version));
    words->setAlignment(Qt::AlignCenter);
    QHBoxLayout *row = Form::Row({nullptr, picture, words, nullptr});
    row->setSpacing(kLogoGap);
    return Form::Group(Text::Version, row);
}

CLanguageBox::CLanguageBox() : languages(new QComboBox) {
    for (int language = 0; language < kLanguages; ++language) {
        languages->addItem(GetLanguageName(language));
    }
    languages->setCurrentIndex(GetLanguage());
    languages->setMaxVisibleItems(kLanguages);
    languages->setMinimumWidth(kOptionListWidth);
    Form::MakeGroup(this, Text::Language, Form::Row({languages, nullptr}));
}

void CLanguageBox::Apply() {
    const int language = languages->currentIndex();
    if (language >= 0 && language != GetLanguage()) {
        // The language must change before the announcement, so that those who react to it fetch
        // the new texts.
        SetLanguage(language);
        Theme().AnnounceChange();
    }
}

CWizardBox::CWizardBox(bool &startPage, bool &devicesPage)
    : showStartPage(startPage), showDevicesPage(devicesPage), hidden(new CHideBox) {
    hidden->setCheckState(StoredState());
    Form::MakeGroup(this, Text::StartWizard, Form::Row({hidden}));
}

Qt::CheckState CWizardBox::StoredState() const {
    // Either flag alone counts as partial, even the start page without the devices page.
    if (showStartPage != showDevicesPage) {
        return Qt::PartiallyChecked;
    }
    return showStartPage ? Qt::Unchecked : Qt::Checked;
}

void CWizardBox::Apply() {
    const Qt::CheckState state = hidden->checkState();
    // An untouched box must not write: a start page flag set alone shows as partial and would be
    // turned into the devices flag alone. A partial tick that the user sets stores false and true.
    if (state != StoredState()) {
        showStartPage = state == Qt::Unchecked;
        showDevicesPage = state != Qt::Checked;
    }
}
