#include "common/windows/timeline/editing/filter_fields.h"

#include <QButtonGroup>
#include <QGridLayout>
#include <QLabel>
#include <QRadioButton>
#include <QSpinBox>

namespace {

constexpr int kStepHz = 1000, kSpacing = 10;

/// By AudioFilter::Kind.
constexpr const char *kKindNames[] = {"High-Pass", "Band-Pass", "Low-Pass"};

}  // namespace

CFilterFields::CFilterFields(const TimeMedia &media, Qt::Orientation kindsRun, const Pictures &pictures,
                             QWidget *parent)
    : QWidget(parent),
      isRow(kindsRun == Qt::Horizontal),
      kinds(new QButtonGroup(this)),
      frequencyLabel(new QLabel(tr("Cut Off frequency :"), this)),
      bandStartLabel(new QLabel(this)),
      frequency(new QSpinBox(this)),
      bandStart(new QSpinBox(this)) {
    auto *both = new QBoxLayout(isRow ? QBoxLayout::TopToBottom : QBoxLayout::LeftToRight, this);
    both->setContentsMargins(0, 0, 0, 0);
    both->setSpacing(kSpacing);
    both->addLayout(NewKinds(pictures));
    both->addLayout(NewFrequencies());
    ShowFilter(AudioFilter::Of(media));
    connect(kinds, &QButtonGroup::idClicked, this, [this] {
        ResetFrequencies();
        emit changed();
    });
}

QLayout *CFilterFields::NewKinds(const Pictures &pictures) {
    auto *grid = new QGridLayout;
    for (int kind = 0; kind < int(pictures.size()); ++kind) {
        auto *picture = new QLabel(this);
        picture->setPixmap(pictures[size_t(kind)]);
        kinds->addButton(new QRadioButton(kKindNames[kind], this), kind);
        const int row = isRow ? 0 : kind, column = isRow ? 2 * kind : 0;
        grid->addWidget(picture, row, column);
        grid->addWidget(kinds->button(kind), row, column + 1);
    }
    return grid;
}

QLayout *CFilterFields::NewFrequencies() {
    auto *grid = new QGridLayout;
    grid->setAlignment(Qt::AlignVCenter | Qt::AlignRight);
    grid->setColumnMinimumWidth(0, frequencyLabel->sizeHint().width());
    int row = 0;
    for (const auto &[label, box] : {std::pair(frequencyLabel, frequency), std::pair(bandStartLabel, bandStart)}) {
        box->setRange(0, kHighestFilter);
        box->setSingleStep(kStepHz);
        box->setSuffix(" Hz");
        connect(box, qOverload<int>(&QSpinBox::valueChanged), this, &CFilterFields::changed);
        grid->addWidget(label, row, 0, Qt::AlignRight);
        grid->addWidget(box, row++, 1);
    }
    return grid;
}

void CFilterFields::ShowFilter(const AudioFilter &filter) {
    const QSignalBlocker silence(this);
    const bool isBand = filter.kind == AudioFilter::BandPass;
    kinds->button(filter.kind)->setChecked(true);
    frequencyLabel->setText(isBand ? tr("Max frequency :") : tr("Cut Off frequency :"));
    frequency->setRange(filter.Lowest(), filter.Highest());
    frequency->setValue(filter.frequency);
    bandStartLabel->setText(isBand ? tr("Min frequency :") : QStringLiteral("... :"));
    bandStart->setValue(filter.bandStart);
    bandStart->setEnabled(isBand);
    bandStartLabel->setVisible(isBand || isRow);
    bandStart->setVisible(isBand || isRow);
}

void CFilterFields::ResetFrequencies() {
    ShowFilter(AudioFilter::Usual(Filter().kind));
}

AudioFilter CFilterFields::Filter() const {
    return {AudioFilter::Kind(kinds->checkedId()), frequency->value(), bandStart->value()};
}
