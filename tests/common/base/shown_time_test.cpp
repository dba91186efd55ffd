/*
 * Writes one date and one time under six default locales: order and separators of the date follow
 * the locale, the digits don't, and the minutes text reads back unchanged.
 */
#include "common/base/shown_time.h"

#include <gtest/gtest.h>

TEST(ShownTime, DatesAreWrittenAsTheLanguageWritesThemWithTheSameDigitsEverywhere) {
    const QLocale before;
    const std::pair<QLocale, const char *> cases[] = {
        {QLocale("en_US"), "04/05/2026"}, {QLocale("de"), "05.04.2026"}, {QLocale("nl"), "05-04-2026"},
        {QLocale("ja"), "2026/04/05"},    {QLocale::c(), "05/04/2026"},  {QLocale("ar_EG"), "05\u200f/04\u200f/2026"}};
    for (const auto &[locale, text] : cases) {
        QLocale::setDefault(locale);
        EXPECT_EQ(ShownDate({2026, 4, 5}), QString(text)) << locale.name().toStdString();
        EXPECT_EQ(MinutesText(QTime(0, 2, 5, 120)), "02m 05s 120");
        EXPECT_EQ(ToMinutes("02m 05s 120"), QTime(0, 2, 5, 120));
    }
    // The default locale belongs to the whole process and would reach later tests.
    QLocale::setDefault(before);
}
