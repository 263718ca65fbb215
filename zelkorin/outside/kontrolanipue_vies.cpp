// Shows what the Union's register says of a VAT number.
#include "platform/common/printouts/files.hpp"
#include "platform/kadris/window.hpp"
#include "zelkorin/contractors.hpp"
#include "zelkorin/outside/vies.hpp"
#include <fmt/format.h>

namespace {

constexpr auto viesPage = "https://ec.europa.eu/taxation_customs/vies/", questionsPage = "https://ec.europa.eu/taxation_customs/vies/#/faq";

class KontrolaVies final : public WINDOWMANAGER {
public:
    explicit KontrolaVies(ViesAnswer answer)
        : WINDOWMANAGER("KontrolaNIPUE_VIES", "Potwierdzenie numeru VAT (VIES)"), VIES(std::move(answer))
    {
        Verdict.style.colour = VIES.active ? rgb(0, 128, 0) : rgb(255, 0, 0);
        FirstField = &Close;
        layout(column(Heading, Explanation,
                      tabs(Pages, tab(Answer, Verdict, form(row(Country, Number), Day, Name, Address), row(Page, stretch()),
                                      row(Hint, Questions, WhichQuestions, stretch()))),
                      row(Copy, stretch(), Close)));
    }
private:
    void copy()
    {
        display().copy(fmt::format("{}\r\nNumer VAT: {} {}\r\nData zapytania: {}\r\nNazwa: {}\r\nAdres: {}", CLIP(VIES.CZYAKTYWNYTEKST),
                                   CLIP(VIES.KODKRAJU), CLIP(VIES.NIP), CLIP(VIES.DATAZAPYTANIA), CLIP(VIES.NAZWA), CLIP(VIES.ADRES)));
    }

    ViesAnswer VIES;
    Label Heading{*this, "System Wymiany Informacji o VAT (VIES)", {.bold = true}};
    Label Explanation{*this,
                      "to elektroniczny środek transmisji informacji związanych z rejestracją na potrzeby VAT (aktywność numerów VAT) "
                      "podmiotów zarejestrowanych na terenie UE. Dostęp do danych systemu odbywa się przez Internet."};
    Sheet Pages{*this};
    Tab Answer{*this, "Odpowiedź z systemu VIES"};
    Label Verdict{*this, VIES.CZYAKTYWNYTEKST, {.bold = true}};
    Entry Country{*this, "Numer VAT", VIES.KODKRAJU, {.readOnly = true}}, Number{*this, "", VIES.NIP, {.readOnly = true, .width = 20}};
    Entry Day{*this, "Data zapytania", VIES.DATAZAPYTANIA, {.readOnly = true, .width = 12}};
    Entry Name{*this, "Nazwa", VIES.NAZWA, {.readOnly = true, .width = 60}},
        Address{*this, "Adres", VIES.ADRES, {.readOnly = true, .width = 60}};
    Button Page{*this,
                viesPage,
                [] { handToHost(viesPage); },
                {.icon = "strona_www", .tip = "Odwiedź stronę Systemu Wymiany Informacji o VAT (VIES)"}};
    Label Hint{*this, "szczegółowe informacje w ", {.hidden = VIES.active}},
        WhichQuestions{*this, "pytania 7,11,12,13 i 20", {.hidden = VIES.active}};
    Button Questions{*this, "FAQ", [] { handToHost(questionsPage); }, {.hidden = VIES.active}};
    Button Copy{*this,
                "Do schowka",
                &KontrolaVies::copy,
                {.icon = "powiel", .key = Key::Ctrl + 'C', .tip = "Skopiuj dane z formularza do schowka."}};
    Button Close{*this, command::close, &KontrolaVies::closes};
};

}

void KONTROLANIPUE_VIES(text country, text number, ref)
{
    ViesAnswer answer;
    const bool answered = doneOrWarned([&] {
        PleaseWait wait("VIES", "Proszę czekać. Trwa sprawdzanie numeru VAT...");
        answer = NQ_SprawdzNipKontrahentaVIES(number, country);
    });
    if (answered) KontrolaVies{std::move(answer)}.Run();
}
