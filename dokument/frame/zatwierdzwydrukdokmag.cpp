#include "dokument/frame.hpp"
#include "platform/common/printouts/printouts.hpp"
#include "platform/kadris/window.hpp"
#include "platform/services/session.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/dokument_magazynowy.hpp"

namespace {

byte withoutQuestions = 0;  // kept while the program runs
const OfUser printsWithoutQuestions{withoutQuestions};

// One line of the window: whether to print, on what, how many.
struct Printout {
    Printout(Window& window, text caption, byte id, Handler configure)
        : id(id), Wanted{window, caption, wanted}, Printer{window, "", printer, {.width = 30}}, Copies{window, "", copies, {.width = 5}},
          Settings{window, "", std::move(configure), {.icon = "folder"}}
    {
        Settings.tip = "Ustawienia wydruku: " + std::string(caption);
    }
    void withdraw()
    {
        id = wanted = 0;
        Wanted.disabled = Settings.disabled = true;
    }
    void read()
    {
        auto own = rows<std::string, int32>("select drukarka,il_kopii from inter_raport_uzytkownik "
                                            "where id_raportu={} and id_uzytkownika={}",
                                            id, GLO::ID_UZYTKOWNIKA);
        std::tie(printer, copies) = own.empty() ? std::tuple<std::string, int32>("Drukarka domyślna", 1) : own[0];
        if (Wanted.disabled) copies = 0;
    }
    void configure()
    {
        EXECRAP(id, 0, 1);
        read();
    }
    byte answer() const { return wanted ? id : 0; }

    byte id, wanted = 1;
    std::string printer;
    int32 copies = 0;
    Check Wanted;
    Label Printer, Copies;
    Button Settings;
};

class ZatwierdzWydruk final : public WINDOWMANAGER {
public:
    ZatwierdzWydruk(byte commercial, byte warehouse, byte financial)
        : WINDOWMANAGER("ZatwierdzWydrukDokMag",
                        DOKMAG.ROZCHOD == 1 ? "Wydruk dokumentu rozchodu i płatności" : "Wydruk dokumentu przyjęcia i płatności"),
          Warehouse{*this, "dokument magazynowy", warehouse, &ZatwierdzWydruk::configureWarehouse},
          Commercial{*this, "dokument handlowy", commercial, &ZatwierdzWydruk::configureCommercial},
          Financial{*this, "dokument finansowy", financial, &ZatwierdzWydruk::configureFinancial}
    {
        help("mag_dok_lis.htm");
        Node table = grid(4, DocumentHeading, PrinterHeading, CopiesHeading, stretch());
        for (Printout* line : {&Warehouse, &Commercial, &Financial})
            table.parts.insert(table.parts.end(), {line->Wanted, line->Printer, line->Copies, line->Settings});
        layout(column(form(DefaultPrinter), table, NoQuestions, Buttons));
    }
    Printout Warehouse, Commercial, Financial;
private:
    void Open() override
    {
        WINDOWMANAGER::Open();
        if (DOKMAG.ID_DOKUMENTU_HANDLOWEGO == 0) Commercial.withdraw();
        if (Financial.id == 0) Financial.withdraw();
        for (Printout* line : {&Warehouse, &Commercial, &Financial}) line->read();
        if (Commercial.id == 0) Commercial.copies = 0;
    }
    void configureWarehouse() { Warehouse.configure(); }
    void configureCommercial() { Commercial.configure(); }
    void configureFinancial() { Financial.configure(); }

    std::string defaultPrinter = DRUKARKADOMYSLNA();
    Label DefaultPrinter{*this, "Drukarka domyślna", defaultPrinter};
    Label DocumentHeading{*this, "Dokument", {.bold = true}};
    Label PrinterHeading{*this, "Drukarka", {.bold = true}};
    Label CopiesHeading{*this, "Kopie", {.bold = true}};
    Check NoQuestions{*this, "Nie pytaj o parametry przed drukowaniem", withoutQuestions};
    FormButtons Buttons{*this, {}, "&Zatwierdź"};
};

}

byte ZATWIERDZWYDRUKDOKMAG(byte& commercial, byte& warehouse, byte& financial)
{
    ZatwierdzWydruk window{commercial, warehouse, financial};
    bool agreed = window.Run() == completed;
    commercial = agreed ? window.Commercial.answer() : 0;
    warehouse = agreed ? window.Warehouse.answer() : 0;
    financial = agreed ? window.Financial.answer() : 0;
    return agreed;
}
