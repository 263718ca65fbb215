// An article's stock in the customs warehouse, which another program keeps in a dBase file, beside its own stock and turnover.
#include "kontrahent/dictionaries.hpp"
#include "kontrahent/history/history.hpp"
#include "platform/common/printouts/files.hpp"
#include "platform/kadris/library.hpp"
#include "platform/kadris/window.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/artykul.hpp"
#include "platform/values/dbase.hpp"
#include <filesystem>

namespace history {
namespace {

constexpr auto settingsFile = "sklad_celny.ini", section = "PROGRAM";
constexpr std::size_t symbolLength = 15;

// The program is started from a desktop's menu, whose current folder is anybody's guess: so its own folder serves too.
std::filesystem::path settingsPath()
{
    std::error_code ignored;
    for (const auto& folder : {std::filesystem::current_path(ignored), std::filesystem::path(GLO::PATH_INI).parent_path()})
        if (std::filesystem::exists(folder / settingsFile, ignored)) return folder / settingsFile;
    return {};
}

class SkladCelny final : public WINDOWMANAGER {
public:
    SkladCelny() : WINDOWMANAGER("Dranviko_skl_cel", "Stan artykułu na składzie celnym")
    {
        help("kar_art.htm");
        Prices.hidden = ReceivedValue.hidden = IssuedValue.hidden = !may("ArtykCenOZ", ART.ID_MAGAZYNU);
        Own.hidden = !may("ArtykOgladStanow", ART.ID_MAGAZYNU);
        layout(column(row(group("Skład celny", form(Symbol, Name, Held, Blocked, Free)),
                          column(group(Own, form(InStock, Available)), group(Prices, form(Gross, Net)))),
                      row(group("Obroty w okresie", formOf(2, From, To, Received, ReceivedValue, Issued, IssuedValue)),
                          group("Towary zamówione", form(Promised, Expected))),
                      row(Refresh, stretch(), Close)));
    }
private:
    // A key that is missing has its default; one that is there and empty is a fault.
    std::string setting(text key, text preset) const
    {
        const std::string value = CLIP(ini.get(section, key));
        const auto names = [&](text line) { return startsWith(replaced(line, " ", ""), std::string(key) + "="); };
        return value.empty() && std::ranges::none_of(split(readFile(path), '\n'), names) ? std::string(preset) : value;
    }

    byte Init() override
    {
        if (path.empty()) return refuse("Nie znaleziono pliku konfiguracyjnego sklad_celny.ini!");
        ini.INIT(path.string());
        stockFile = setting("LOKALIZACJA", "MAGAZYNY.DBF");
        symbolColumn = setting("INDEKS_HANDLOWY", "POLE");
        if (stockFile.empty() || !findColumn(ART.table(), symbolColumn)) return refuse("Nieprawidłowa zawartość pliku sklad_celny.ini!");
        const std::string today = textOf(toValue(TODAY()));
        from = foreignDate(setting("DATA_OD", today)).value_or(0);
        to = foreignDate(setting("DATA_DO", today)).value_or(0);
        if (GLO::DATA_OD > 0 && GLO::DATA_DO > 0) std::tie(from, to) = std::pair(GLO::DATA_OD, GLO::DATA_DO);
        else if (!from || !to) from = to = TODAY();
        return WINDOWMANAGER::Init();
    }

    void Open() override
    {
        WINDOWMANAGER::Open();
        load();
    }

    byte Kill() override
    {
        if (Opened && !(ini.put(section, "DATA_OD", textOf(toValue(from))) && ini.put(section, "DATA_DO", textOf(toValue(to)))))
            MSG_OSTRZEZENIE("Nie można zapisać okresu w pliku sklad_celny.ini!");
        return WINDOWMANAGER::Kill();
    }

    // The file is only read: its indexes are the other program's.
    void load()
    {
        doneOrWarned([this] {
            const std::vector<text> needed{"KSSYMB", "KSNAZ", "KSILOSC", "KSILBL"};
            const auto table = DbaseTable::parse(readFile(path.parent_path() / stockFile), DbaseTable::Letters::Windows1250, needed);
            for (text column : needed)
                if (table.find(column) < 0) throw BadFile("W pliku składu celnego brak pola " + std::string(column) + "!");
            if (ART.read(id)) throw Refusal(FILEERRORMSG());
            article = ART;
            available = article.STAN - article.ILOSC_EDYTOWANA - article.ZAREZERWOWANO;
            Prices.caption = "Walutowe ceny zakupu " + article.SYM_WAL;
            sumTurnover();
            findIn(table, CLIP(cut(Record(article).field(symbolColumn).asText(), symbolLength)));
        });
    }

    void findIn(const DbaseTable& table, const std::string& sought)
    {
        customs = {};
        for (const auto& line : table.lines) {
            if (sought.empty() || textOf(table.value(line, "KSSYMB")) != sought) continue;
            customs = {sought, textOf(table.value(line, "KSNAZ")), numberOf(table.value(line, "KSILOSC")),
                       numberOf(table.value(line, "KSILBL"))};
            customs.free = customs.held - customs.blocked;
            return;
        }
        MSG_OSTRZEZENIE("Nie znaleziono odpowiedniego artykułu w programie składu celnego!");
    }

    void sumTurnover()
    {
        for (auto [kind, sum] : {std::pair("R", &issued), std::pair("P", &received)})
            std::tie(sum->quantity, sum->value) =
                database()
                    .select<decimal, decimal>("select sum(h.ILOSC2), sum(h.WARTOSC) from HISTORIA_MAGAZYNU h"
                                              " cross join TYP_DOKUMENTU_MAGAZYNOWEGO t on t.ID_TYPU=h.ID_TYPU where h.ID_ARTYKULU={}"
                                              " and h.RODZAJ={} and t.SYGNATURA in ('WZ','PZ','WZk','PZk') and h.DATA between {} and {}",
                                              id, kind, from, to)
                    .at(0);
    }

    void takePeriod()
    {
        if (!from || !to) return;
        if (to < from) MSG_OSTRZEZENIE("Nieprawidłowy zakres dat!");
        else sumTurnover();
    }

    const ref id = ART.ID_ARTYKULU;
    const std::filesystem::path path = settingsPath();
    INICLASS ini;
    std::string stockFile, symbolColumn;
    date from, to;
    Artykul article;
    Decimal<4> available;
    struct Customs {
        std::string symbol, name;
        Decimal<4> held, blocked, free;
    } customs;
    struct Turnover {
        Decimal<4> quantity;
        Decimal<2> value;
    } received, issued;

    Entry Symbol{*this, "Symbol", customs.symbol, {.readOnly = true, .skipped = true, .width = 15}};
    Entry Name{*this, "Nazwa", customs.name, {.readOnly = true, .skipped = true, .width = 36}};
    Entry Held{*this, "Ilość", customs.held, quantityFigure("Ilość w składzie celnym")};
    Entry Blocked{*this, "Ilość zablok.", customs.blocked, quantityFigure()};
    Entry Free{*this, "Ilość dostępna", customs.free, quantityFigure("Ilość dostępna w składzie celnym")};
    Panel Own{*this, "Magazyn"}, Prices{*this, "Walutowe ceny zakupu"};
    Entry InStock{*this, "Ilość", article.STAN, quantityFigure("Ilość w magazynie")};
    Entry Available{*this, "Ilość dostępna", available, quantityFigure("Ilość dostępna w magazynie")};
    Entry Gross{*this, "Brutto", article.C_ZAKUPU_BRUTTO_WAL, quantityFigure()},
        Net{*this, "Netto", article.C_ZAKUPU_NETTO_WAL, quantityFigure()};
    Entry Promised{*this, "Do odbiorców", article.DO_ODBIORCOW, quantityFigure()};
    Entry Expected{*this, "Od dostawców", article.OD_DOSTAWCOW, quantityFigure()};
    DateEntry From{*this, "Data &od", from, {.accepted = &SkladCelny::takePeriod}};
    DateEntry To{*this, "Data &do", to, {.accepted = &SkladCelny::takePeriod}};
    Entry Received{*this, "Ilość przych.", received.quantity, quantityFigure()};
    Entry ReceivedValue{*this, "Wartość przych.", received.value, moneyFigure()};
    Entry Issued{*this, "Ilość rozch.", issued.quantity, quantityFigure()},
        IssuedValue{*this, "Wartość rozch.", issued.value, moneyFigure()};
    Button Refresh{*this, "Odśwież", &SkladCelny::load, {.icon = "refresh2", .key = Key::Ctrl + 'O'}};
    Button Close{*this, command::close, &SkladCelny::closes};
};

}
}

void DRANVIKO_SKL_CEL() { history::SkladCelny{}.Run(); }
