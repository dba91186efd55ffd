/*
 * Letters are measured and drawn here with small built-in pixel fonts, chosen by size. The width
 * that GetPixelTextWidth gives for a letter is also how far DrawPixelText moves on before the next
 * one. The tests pin these widths, the exact pixels of a short text and the difference between
 * letters.
 */
#include "common/effects/pixel_font.h"

#include <gtest/gtest.h>

#include <QtCore/QStringList>

TEST(PixelFont, EachLetterMovesTheTextOnByItsOwnWidth) {
    const QString letters = QStringLiteral(
        "abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789 &\u00e9#([-|\u00e8_\u00e7\u00e0)]=+}<>,?;.:/!");
    // Each digit is the width of the letter at the same place in the list above: small letters,
    // capitals, digits, the space, then the signs. This works while widths stay below ten.
    const struct {
        int size;
        const char *widths;
    } cases[] = {
        {4,
         "44444444234244445443445444"
         "45444444444444455544445444"
         "4344444444"
         "4"
         "5553342444433443335322524"},
        {5,
         "55455455235265545454556455"
         "55454455455565555554556555"
         "5455455545"
         "5"
         "5463352454533564436322625"},
        {6,
         "66565555244264544454556555"
         "66565555466566656566666777"
         "6566666666"
         "6"
         "7573452565523564436322726"},
    };
    for (const auto &row : cases) {
        QString widths;
        for (const QChar letter : letters) {
            widths += QString::number(GetPixelTextWidth(letter, row.size));
        }
        EXPECT_EQ(widths, QString::fromLatin1(row.widths)) << row.size;
    }
    // At size 3 the nine characters, blank and sign included, take 4 pixels each. Size 1 gives the
    // same 4, so too small a size still yields a usable font.
    EXPECT_EQ(GetPixelTextWidth(QStringLiteral("Hi there!"), 3), 9 * 4);
    EXPECT_EQ(GetPixelTextWidth(QStringLiteral("Hi"), 1), 2 * 4);
    EXPECT_EQ(GetPixelTextWidth({}, 5), 0);
    // What no font has is blank: an umlaut, a sign beyond the first 256, one of a surrogate pair.
    EXPECT_EQ(GetPixelTextWidth(QString::fromUtf8("\xc3\xb6\xe2\x82\xac"), 6), 12);
}

TEST(PixelFont, LettersAreDrawnFromTheUpperLeftCorner) {
    QImage image(6, 6, QImage::Format_RGB32);
    image.fill(Qt::blue);
    // At size 5 the i is 2 wide and an H 5, so the first H covers columns 2 to 5 and the second
    // would begin at 7, past the 6 columns.
    DrawPixelText(image, QStringLiteral("iHH"), 5, Qt::red);  // the second H lies outside
    QStringList rows;
    for (int y = 0; y < 6; ++y) {
        rows.append(QString());
        for (int x = 0; x < 6; ++x) {
            // A question mark stands for a mixed colour, as smoothed edges would give.
            rows.back() += image.pixelColor(x, y) == Qt::red ? '#' : image.pixelColor(x, y) == Qt::blue ? '.' : '?';
        }
    }
    EXPECT_EQ(rows.join('\n'), QStringLiteral("#.#..#\n..#..#\n#.####\n#.#..#\n#.#..#\n......"));
}

TEST(PixelFont, NoTwoLettersOfACaseLookAlike) {
    // The smallest font has too few pixels for that.
    for (int size = 4; size <= kLargestPixelFont; ++size) {
        for (const QString &letters : {QStringLiteral("abcdefghijklmnopqrstuvwxyz"),
                                       QStringLiteral("ABCDEFGHIJKLMNOPQRSTUVWXYZ"), QStringLiteral("0123456789")}) {
            std::vector<QImage> pictures;
            for (const QChar letter : letters) {
                QImage image(8, 8, QImage::Format_RGB32);
                image.fill(Qt::black);
                // Copied before drawing, so a letter that sets no pixel is found equal to it.
                const QImage blank = image;
                DrawPixelText(image, letter, size, Qt::white);
                EXPECT_NE(image, blank) << QString(letter).toStdString() << size;
                // Comparing with the earlier pictures is enough to meet each pair once.
                for (size_t i = 0; i < pictures.size(); ++i) {
                    EXPECT_NE(image, pictures[i])
                        << QString(letter).toStdString() << letters[int(i)].toLatin1() << size;
                }
                pictures.push_back(image);
            }
        }
    }
}
