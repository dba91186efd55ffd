#include "tarvik/windows/timeline/filter_dlg.h"

#include <QButtonGroup>
#include <QCheckBox>
#include <QGridLayout>
#include <QLabel>
#include <QRadioButton>
#include <QSpinBox>

#include "common/base/texts.h"
#include "tarvik/widgets/skin_manager.h"

namespace {

constexpr int kStepHz = 1000;

/// By AudioFilter::Kind.
constexpr std::pair<const char *, Icon48> kKinds[] = {
    {"High-Pass", Icon48::HighPass}, {"Band-Pass", Icon48::BandPass}, {"Low-Pass", Icon48::LowPass}};

}  // namespace

CFilterDlg::CFilterDlg(const TimeMedia &media, QWidget *parent)
    : CEntryDlg(Translate(Text::Filter), parent),
      apply(new QCheckBox(Translate(Text::Apply), this)),
      kinds(new QButtonGroup(this)),
      frequencyLabel(new QLabel(tr("Cut Off frequency :"), this)),
      bandStartLabel(new QLabel(tr("Min frequency :"), this)),
      frequency(new QSpinBox(this)),
      bandStart(new QSpinBox(this)) {
    auto *row = new QHBoxLayout;
    Content().addWidget(apply);
    Content().addLayout(row);
    Content().addStretch();
    row->addLayout(NewKinds());
    row->addLayout(NewFrequencies());

    connect(apply, &QCheckBox::toggled, this, &CFilterDlg::EnableControls);
    connect(kinds, &QButtonGroup::idClicked, this,
            [this](int kind) { ShowFilter(AudioFilter::Usual(AudioFilter::Kind(kind))); });
    apply->setChecked(media.filter);
    EnableControls(media.filter);
    ShowFilter(AudioFilter::Of(media));
}

QGridLayout *CFilterDlg::NewKinds() {
    auto *grid = new QGridLayout;
    int kind = 0;
    for (const auto &[name, icon] : kKinds) {
        auto *picture = new QLabel(this);
        picture->setPixmap(CSkinManager::Picture(icon));
        kinds->addButton(new QRadioButton(name, this), kind);
        grid->addWidget(picture, kind, 0);
        grid->addWidget(kinds->button(kind), kind, 1);
        ++kind;
    }
    return grid;
}

QGridLayout *CFilterDlg::NewFrequencies() {
    auto *grid = new QGridLayout;
    grid->setAlignment(Qt::AlignVCenter);
    grid->setColumnMinimumWidth(0, frequencyLabel->sizeHint().width());
    int row = 0;
    for (const auto &[label, box] : {std::pair(frequencyLabel, frequency), std::pair(bandStartLabel, bandStart)}) {
        box->setRange(0, kHighestFilter);
        box->setSingleStep(kStepHz);
        box->setSuffix(" Hz");
        grid->addWidget(label, row, 0, Qt::AlignRight);
        grid->addWidget(box, row++, 1);
    }
    return grid;
}

void CFilterDlg::ShowFilter(const AudioFilter &filter) {
    const bool isBand = filter.kind == AudioFilter::BandPass;
    kinds->button(filter.kind)->setChecked(true);
    frequencyLabel->setText(isBand ? tr("Max frequency :") : tr("Cut Off frequency :"));
    frequency->setRange(filter.Lowest(), filter.Highest());
    frequency->setValue(filter.frequency);
    bandStart->setValue(filter.bandStart);
    bandStartLabel->setVisible(isBand);
    bandStart->setVisible(isBand);
}

void CFilterDlg::EnableControls(bool on) {
    for (QAbstractButton *button : kinds->buttons()) {
        button->setEnabled(on);
    }
    frequency->setEnabled(on);
    bandStart->setEnabled(on);
}

void CFilterDlg::StoreIn(TimeMedia &media) const {
    media.filter = apply->isChecked();
    AudioFilter{AudioFilter::Kind(kinds->checkedId()), frequency->value(), bandStart->value()}.StoreIn(media);
}
