/*
 * Shows an audio filter as radio buttons and two spin boxes and reads it back from them. The
 * constructor builds the widgets, fills them from the media and only then listens to the kind
 * buttons. A click on a kind puts in the usual frequencies silently and then sends one signal,
 * while a change of a number is passed on directly.
 */
#include "common/windows/timeline/editing/filter_fields.h"

#include <QButtonGroup>
#include <QGridLayout>
#include <QLabel>
#include <QRadioButton>
#include <QSpinBox>

#include "common/base/texts.h"

namespace {

constexpr int kStepHz = 1000, kSpacing = 10;

/// By AudioFilter::Kind.
constexpr Text kKindNames[] = {Text::HighPass, Text::BandPass, Text::LowPass};

}  // namespace

CFilterFields::CFilterFields(const TimeMedia &media, const Look &look, QWidget *parent)
    : QWidget(parent),
      isRow(look.isRow),
      kinds(new QButtonGroup(this)),
      frequencyLabel(new QLabel(Translate(Text::CutOffFrequency) + " :", this)),
      bandStartLabel(new QLabel(Translate(Text::MinFrequency) + " :", this)),
      frequency(look.newField(this)),
      bandStart(look.newField(this)) {
    auto *both = new QBoxLayout(isRow ? QBoxLayout::TopToBottom : QBoxLayout::LeftToRight, this);
    both->setContentsMargins(0, 0, 0, 0);
    both->setSpacing(kSpacing);
    both->addLayout(NewKinds(look));
    both->addLayout(NewFrequencies());
    ShowFilter(AudioFilter::Of(media));
    connect(kinds, &QButtonGroup::idClicked, this, [this] {
        ResetFrequencies();
        emit changed();
    });
}

QLayout *CFilterFields::NewKinds(const Look &look) {
    auto *grid = new QGridLayout;
    for (int kind = 0; kind < int(look.pictures.size()); ++kind) {
        auto *picture = new QLabel(this);
        picture->setPixmap(look.pictures[size_t(kind)]);
        // The id of a button is its kind, which Filter reads back with checkedId.
        kinds->addButton(new QRadioButton(Translate(kKindNames[kind]), this), kind);
        // In a row, kind 2 has its picture in column 4 and its button in column 5; otherwise both
        // stand in row 2, in columns 0 and 1.
        const int row = isRow ? 0 : kind, column = isRow ? 2 * kind : 0;
        grid->addWidget(picture, row, column);
        grid->addWidget(kinds->button(kind), row, column + 1);
    }
    return grid;
}

QLayout *CFilterFields::NewFrequencies() {
    auto *grid = new QGridLayout;
    grid->setAlignment(Qt::AlignVCenter | Qt::AlignRight);
    // Measured with the cut-off text, which ShowFilter may replace later; the column does not get
    // narrower than that.
    grid->setColumnMinimumWidth(0, frequencyLabel->sizeHint().width());
    int row = 0;
    for (const auto &[label, field] : {std::pair(frequencyLabel, frequency), std::pair(bandStartLabel, bandStart)}) {
        field.box->setRange(0, kHighestFilter);
        field.box->setSingleStep(kStepHz);
        field.box->setSuffix(" Hz");
        connect(field.box, qOverload<int>(&QSpinBox::valueChanged), this, &CFilterFields::changed);
        grid->addWidget(label, row, 0, Qt::AlignRight);
        grid->addWidget(field.whole, row++, 1);
    }
    return grid;
}

void CFilterFields::ShowFilter(const AudioFilter &filter) {
    // This blocks the signals of this widget, not those of the boxes. Their valueChanged still
    // arrives, but the signal it is connected to is not sent on, so filling in several values does
    // not look like edits.
    const QSignalBlocker silence(this);
    const bool isBand = filter.kind == AudioFilter::BandPass;
    kinds->button(filter.kind)->setChecked(true);
    frequencyLabel->setText(Translate(isBand ? Text::MaxFrequency : Text::CutOffFrequency) + " :");
    // The range depends on the kind and has to come before the value, because a spin box forces a
    // value into the range it has at that moment.
    frequency.box->setRange(filter.Lowest(), filter.Highest());
    frequency.box->setValue(filter.frequency);
    bandStartLabel->setEnabled(isBand);
    bandStart.box->setValue(filter.bandStart);
    bandStart.whole->setEnabled(isBand);
    bandStartLabel->setVisible(isBand || isRow);
    bandStart.whole->setVisible(isBand || isRow);
}

void CFilterFields::ResetFrequencies() {
    // The clicked button is checked by now, so Filter gives the new kind; its frequencies still
    // belong to the old one and are not used.
    ShowFilter(AudioFilter::Usual(Filter().kind));
}

AudioFilter CFilterFields::Filter() const {
    return {AudioFilter::Kind(kinds->checkedId()), frequency.box->value(), bandStart.box->value()};
}
