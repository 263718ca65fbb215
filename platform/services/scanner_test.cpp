#include "platform/desk/desk.hpp"
#include "platform/kadris/window.hpp"
#include "platform/services/scanner.hpp"
#include <gtest/gtest.h>

namespace {

class Listener final : public WINDOWMANAGER {
public:
    explicit Listener(std::string& heard) : WINDOWMANAGER("Listener", "Skaner")
    {
        takesScans([&heard](text code) { heard.append(code).append(" "); });
    }
private:
    Button Close{*this, "Zamknij", &Listener::closes};
};

}

TEST(Scanner, FastCodesArriveInOrderAtTheLastWindow)
{
    Desk desk;
    std::string first, second;
    desk.open([&] { Listener{first}.Run(); });
    desk.open([&] { Listener{second}.Run(); });
    desk.run([] {
        scanned("111");
        scanned("222");
    });
    desk.press("Zamknij");
    desk.run([] { scanned("333"); });
    EXPECT_EQ(first + "| " + second, "333 | 111 222 ");
}

TEST(Scanner, InStoreCodesAreTakenApart)
{
    Desk desk;
    BARCODE_INFO info;
    ASSERT_EQ(GETBARCODEINFO("2700123012505", info), 1);
    EXPECT_EQ(std::tuple(info.NTYPE, info.NPLU, info.NQUANTITY), std::tuple(BarcodeType::inStore, 123u, 1.25));
    EXPECT_EQ(GETBARCODEINFO("2700123012504", info), 0);
    EXPECT_EQ(GETBARCODEINFO(sample::cementBarcode, info), 1);
    EXPECT_EQ(info.NTYPE, BarcodeType::ordinary);
    EXPECT_EQ(DCOLL_ISART(sample::screwsBoxBarcode), sample::screws);
    EXPECT_EQ(GETBARCODEINFO("", info), 0);
    EXPECT_EQ(info.NTYPE, BarcodeType::nothing);
}
