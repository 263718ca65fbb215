#include "dokument/order_list/dialogs.hpp"
#include "platform/common/dictionaries/pickers.hpp"
#include "platform/kadris/picking.hpp"
#include "platform/services/filters.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/settings.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/magazyn.hpp"

namespace {

ref settingsId() { return POBIERZIDFILTRAXML("KopiowanieZamowien", "zamowienia", "ustawienia", "zamowienia"); }

class Copying final : public WINDOWMANAGER {
public:
    Copying() : WINDOWMANAGER("KopiowanieZamowien", "Kopiowanie zaznaczonych zamówień")
    {
        help("mag_zam.htm");
        Target.typing = false;
        Target.Pick.tip = "Lista magazynów zsynchronizowanych";
        layout(column(form(Target), Warning, Numbering, Source, Barcode, BarcodeNote, Buttons));
    }
private:
    byte Init() override
    {
        if (settingIs("s", "SynchroArt", "Rozłączne"))
            return refuse("Kopiowanie zamówień jest możliwe tylko jeśli włączona jest synchronizacja magazynów tzn. dane artykułów o tym "
                          "samym indeksie katalogowym są identyczne!");
        GRS = keptOrderCopying();
        // The target of last time may be where the user works now, or no longer share its articles.
        name = one<std::string>(
            "select m.NAZWA from MAGAZYN m join MAGAZYN own on own.WYROZNIK_SYNCHRONIZACJI=m.WYROZNIK_SYNCHRONIZACJI"
            " where m.ID_MAGAZYNU={} and own.ID_MAGAZYNU={} and m.ID_MAGAZYNU<>own.ID_MAGAZYNU and m.STAN_MAGAZYNU='Praca'",
            GRS.ID_MAGAZYNU_DOCELOWEGO, GLO::ID_MAGAZYNU);
        if (name.empty()) GRS.ID_MAGAZYNU_DOCELOWEGO = 0;
        return WINDOWMANAGER::Init();
    }

    void pickTarget()
    {
        GLO::KONTEKST = "KOPIAZAM";
        if (!pickWorkingWarehouse()) return;
        if (MAG.ID_MAGAZYNU == GLO::ID_MAGAZYNU) return MSG_OSTRZEZENIE("Wybrany magazyn musi być inny niż bieżący!");
        GRS.ID_MAGAZYNU_DOCELOWEGO = MAG.ID_MAGAZYNU;
        name = MAG.NAZWA;
    }

    byte keep()
    {
        if (!GRS.ID_MAGAZYNU_DOCELOWEGO) return refuse("Proszę wybrać magazyn docelowy!", Target.Value);
        return ZAPISZXMLFILTRUZYTKOWNIKA(settingsId(), GRS) ? goOn : notifyLevel;
    }

    OrderCopying GRS;
    std::string name;
    PickEntry Target{*this, "Nazwa magazynu docelowego", name, &Copying::pickTarget, {.width = 40}};
    Label Warning{*this, "UWAGA! Zamówienia można kopiować tylko do magazynów zsynchronizowanych\n"
                         "tj. o takim samym wyróżniku synchronizacji oraz mających wspólne dane artykułów."};
    Check Numbering{*this, "zastosuj numerację jak w magazynie docelowym", GRS.NUMERACJA_ZRODL_DOCELOWY, GRS.targetsNumber, GRS.sameNumber};
    Check Source{*this, "dodaj informację o numerze źródłowego zamówienia w polu uwag", GRS.DODAJ_DO_OPISU};
    Check Barcode{*this, "kopiuj kod kreskowy do zamówienia docelowego", GRS.KOPIUJ_KOD_KRESKOWY};
    Label BarcodeNote{*this, "Kod kreskowy będzie skopiowany z zamówienia lub wygenerowany automatycznie\n"
                             "jak dla nowego zamówienia.\n"
                             "Generowanie kodów kreskowych musi być włączone w konfiguracji firmy."};
    FormButtons Buttons{*this, &Copying::keep, "&Zatwierdź"};
};

}

OrderCopying keptOrderCopying()
{
    OrderCopying settings;
    settings.NUMERACJA_ZRODL_DOCELOWY = settings.targetsNumber;
    settings.DODAJ_DO_OPISU = 1;
    POBIERZXMLFILTRUZYTKOWNIKA(settingsId(), settings);
    return settings;
}

byte KOPIOWANIEZAMOWIEN()
{
    GLOBALREQUEST = 0;
    return Copying{}.Run() == completed;
}
