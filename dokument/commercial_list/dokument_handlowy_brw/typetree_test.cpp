#include "dokument/commercial_list/dokument_handlowy_brw/typetree.hpp"
#include "platform/desk/desk.hpp"
#include <fmt/format.h>
#include <gmock/gmock.h>

TEST(TypeTree, NodesPresetTheNewDocument)
{
    Desk desk;
    std::vector<std::string> presets;
    desk.run([&] {
        WINDOWMANAGER window("Drzewko", "");
        commercial_list::TypeTree tree(window);
        tree.load();
        for (int place = 1; const TreeNode& node : DOKHANDL_DRZEWKO) {
            tree.selectPlace(place++);
            const NewDocument given = tree.newDocument();
            presets.push_back(
                fmt::format("{}: {} {} {}", CLIP(node.NAZWA), CLIP(given.type), given.domesticInCurrency ? 2 : 0, given.advance));
        }
    });
    EXPECT_THAT(presets, testing::IsSupersetOf({"Wszystko: FV 0 0", "PR-Paragon: PR 0 0", "Zaliczkowa: FVZ 0 1", "Zaliczkowa: FV 2 1",
                                                "Krajowa w walucie: FZ 2 0", "FVk-Korekta sprzedaży:  0 0", "Dokumenty zaliczkowe:  0 0",
                                                "Zakup odłożony w czasie: FZ 0 10", "Dokumenty nieobrotowe: FN 0 0",
                                                "Dokumenty nierejestrowane: FV 0 0", "Szablony dokumentów seryjnych: SDS 0 0"}));
}
