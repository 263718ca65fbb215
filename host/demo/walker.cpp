#include "host/demo/walker.hpp"
#include "host/core/host.hpp"
#include <filesystem>
#include <fmt/format.h>
#include <fmt/ranges.h>
#include <utility>

Walker::Walker(Company::Start start, std::string folder, std::string prefix)
    : desk(start, runHost), folder(std::move(folder)), prefix(std::move(prefix))
{}

void Walker::walk(std::initializer_list<Step> steps, const Teller& tell)
{
    for (const Step& step : steps) {
        try {
            step.take();
            checkDatabase();
        } catch (const std::exception&) {
            desk.picture(prefix + "-niepowodzenie");
            throw;
        }
        tell(step.told);
    }
}

void Walker::checkDatabase()
{
    expect(desk.question(), "", "pytanie bez odpowiedzi");
    expect(fmt::format("{}", fmt::join(inconsistencies(database()), "\n")), "", "spójność bazy");
    for (std::string table : {"DOKUMENT_MAGAZYNOWY", "DOKUMENT_HANDLOWY", "ZAMOWIENIE"})
        expect(query("select count(*) from " + table + " where SEMAFOR is not null or FLAGA_STANU<>EditState::atRest"), "0",
               "otwarte w tabeli " + table);
}

void Walker::expect(text found, text wanted, text what)
{
    if (found != wanted) throw std::runtime_error(fmt::format("{}: jest „{}”, a powinno być „{}”", what, found, wanted));
}

void Walker::look(text name)
{
    desk.picture(fmt::format("{}-{:02}-{}", prefix, ++pictures, name));
    expect(desk.flaws(), "", name);
}

void Walker::keepPrintout(text name)
{
    const auto made = std::exchange(desk.opened, {});
    expect(std::to_string(made.size()), "1", fmt::format("liczba wydruków ({})", name));
    if (!folder.empty())
        std::filesystem::copy_file(made[0], fmt::format("{}/wydruk-{}.pdf", folder, name),
                                   std::filesystem::copy_options::overwrite_existing);
}

void Walker::chooseContractor(text name)
{
    desk.fill("Kontrahent", name);
    desk.key(Key::Enter);
    if (desk.title().starts_with("Kontrahenci")) desk.key(Key::Enter);
}
