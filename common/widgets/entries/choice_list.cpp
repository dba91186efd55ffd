/*
 * Builds a combo box that renews its words in place.
 */
#include "common/widgets/entries/choice_list.h"

#include "common/widgets/form.h"

namespace {

constexpr int kLeastLetters = 12;

}  // namespace

QComboBox *NewChoiceList(const std::function<QStringList()> &entries, int current) {
    QComboBox *box = Form::List(entries(), current);
    // The width comes from a number of letters, not from the longest entry.
    box->setSizeAdjustPolicy(QComboBox::AdjustToMinimumContentsLengthWithIcon);
    box->setMinimumContentsLength(kLeastLetters);
    box->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Fixed);
    Form::Follow(box, [box, entries] {
        // Only texts are replaced, so the choice stays; entries must give the same number in the
        // same order each time.
        const QStringList words = entries();
        for (int i = 0; i < words.size(); ++i) {
            box->setItemText(i, words[i]);
        }
    });
    return box;
}
