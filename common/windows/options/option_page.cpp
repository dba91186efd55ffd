/*
 * Compares what the waiting fields show now with the values kept at the last MarkApplied; any
 * difference counts as unapplied.
 */
#include "common/windows/options/option_page.h"

#include "common/widgets/dialog_copy.h"

QVariantList COptionPage::WaitingValues() const {
    QVariantList values;
    for (const QWidget *part : waiting) {
        values += FieldValues(*part);
    }
    return values;
}

bool COptionPage::HasUnapplied() const {
    return WaitingValues() != applied;
}

void COptionPage::MarkApplied() {
    applied = WaitingValues();
}
