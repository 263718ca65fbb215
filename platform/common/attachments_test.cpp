#include "platform/common/attachments.hpp"
#include "platform/common/printouts/files.hpp"
#include "platform/desk/desk.hpp"
#include "platform/services/marks.hpp"
#include <gmock/gmock.h>

TEST(Attachments, AFileComesBackByteForByteUntilItIsDeleted)
{
    Desk desk;
    const std::string bytes("%PDF\0\xFF'{}\r\n", 11), source = documentPath("umowa", "pdf"), copy = documentPath("kopia", "pdf");
    writeFile(source, bytes);
    desk.open([] { EDOKVIEW(MarkKind::contractors, sample::customer); });
    EXPECT_FALSE(desk.enabled("Pokaż"));
    desk.press("Dodaj");
    desk.answerWith(source);
    EXPECT_EQ(desk.rows("", {"Plik", "Rozmiar (kB)"}), "umowa.pdf | 1\n");
    desk.picture("attachments");
    desk.press("Zapisz jako");
    desk.answerWith(copy);
    EXPECT_EQ(readFile(copy), bytes);
    desk.press("Pokaż");
    EXPECT_EQ(readFile(desk.opened.at(0)), bytes);

    desk.press("Usuń");
    desk.answer("umowa.pdf", "Tak");
    desk.press("Dodaj");
    desk.answerWith(source + ".brak");
    desk.answer("Nie można odczytać");
    EXPECT_EQ(desk.rows(), "");
}

TEST(Attachments, NoFileIsLeftForARecordThatSomebodyHasDeleted)
{
    Desk desk;
    const std::string source = documentPath("umowa", "pdf");
    writeFile(source, "x");
    const ref gone = desk.company.contractor("Nowy");
    desk.open([=] { EDOKVIEW(MarkKind::contractors, gone); });
    desk.company.db.call("HXW_KartotekaZapisSkasuj", "kontrahent", gone, sample::administrator);
    desk.press("Dodaj");
    desk.answerWith(source);
    desk.answer("został w międzyczasie usunięty!");
    EXPECT_EQ(desk.company.db.value<int>("select count(*) from EDOKUMENT"), 0);
}

TEST(Attachments, NeedTheRightToSeeTheirRecord)
{
    Desk desk;
    desk.loginAs(sample::guest);
    desk.open([] { EDOKVIEW(MarkKind::articles, sample::cement); });
    desk.answer("uprawnie");
    EXPECT_EQ(desk.windows(), 0);
}
