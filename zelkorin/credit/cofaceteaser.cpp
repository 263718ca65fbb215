// The credit rating of a contractor.
#include "platform/common/dialogs/outside.hpp"
#include "platform/kadris/lists.hpp"
#include "platform/procedures/outside/provider.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/settings.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/globals.hpp"
#include "zelkorin/contractors.hpp"
#include "zelkorin/credit/reports.hpp"

namespace {

// Places in the answer of HX_Coface_Weryfikuj, from 1.
constexpr std::size_t descriptionAt = 1, riskAt = 20, studyAt = 23;
constexpr std::pair<text, std::size_t> facts[] = {
    {"Nazwa firmy: ", 2},
    {"Miejscowość: ", 3},
    {"Kraj: ", 4},
    {"Ulica: ", 5},
    {"Lokal:", 6},
    {"Kod pocztowy: ", 7},
    {"NIP: ", 8},
    {"REGON: ", 9},
    {"Rok założenia: ", 12},
    {"Numer rejestrowy:", 11},
    {"Miejsce rejestracji: ", 13},
    {"Kraj rejestracji: ", 14},
    {"Województwo: ", 15},
    {"Data rejestracji: ", 16},
    {"Dane za okres: ", 17},
    {"Dane negatywne: ", 18},
    {"Wnioski i postępowania upadłościowe: ", 19},
};

class RiskScale : public Component {
public:
    explicit RiskScale(Window& window) : Component(window) {}
    Node place() override
    {
        auto& [a, b, c, d] = steps;
        return column(grid(int(steps.size()), a.Box, b.Box, c.Box, d.Box, a.Arrow, b.Arrow, c.Arrow, d.Arrow), Note);
    }
    void clear()
    {
        for (Step& step : steps) step.Arrow.hidden = true;
        Note.caption.clear();
    }
    // false = the code has no place on the scale.
    bool show(int32 risk)
    {
        if (risk == outside::Rating::inFullReport) Note.caption = "Opinia kredytowa dostępna po pobraniu pełnej wersji raportu.";
        if (risk == outside::Rating::undetermined)
            Note.caption = "Z uwagi na obecnie dostępne informacje opinia kredytowa nie może być wyznaczona.";
        if (!Note.caption.empty()) return false;
        steps[risk < 1 || risk > 10 ? 0 : risk <= 3 ? 1 : risk <= 5 ? 2 : 3].Arrow.hidden = false;
        return true;
    }
private:
    struct Step {
        Step(Window& w, text caption, int32 background, int32 colour)
            : Box(w, "    " + std::string(caption) + "    ", {.bold = true}),
              Arrow(w, "    ▲ ocena kontrahenta", {.bold = true, .hidden = true})
        {
            Box.style.background = background;
            Box.style.colour = colour;
            Arrow.tip = "Ocena: " + std::string(caption);
        }
        Label Box, Arrow;
    };
    static constexpr int32 black = rgb(0, 0, 0), white = rgb(255, 255, 255);
    std::array<Step, 4> steps{{{owner, "Proces upadłościowy w toku", rgb(192, 192, 192), black},
                               {owner, "Wysoki poziom ryzyka", rgb(255, 0, 0), white},
                               {owner, "Średni poziom ryzyka", rgb(255, 152, 49), black},
                               {owner, "Niski poziom ryzyka", rgb(0, 128, 0), white}}};
    Label Note{owner, ""};
};

class CofaceTeaser final : public WINDOWMANAGER {
public:
    explicit CofaceTeaser(ref contractor) : WINDOWMANAGER("CofaceTeaser", "Ocena wiarygodności"), contractor(contractor)
    {
        help("kontrah_wiarygodnosc.htm");
        Candidates.chosen = &CofaceTeaser::verify;
        layout(column(Heading, Explanation,
                      tabs(Pages, tab(CandidatesPage, Candidates, row(Verify, stretch())),
                           tab(RatingPage, Facts, row(Studied, stretch(), Logo), Scale), tab(ReportsPage, Ordered)),
                      Description, row(Offer, More, stretch(), Close)));
    }
private:
    struct Candidate {
        std::string name, id;
    };

    byte Init() override
    {
        if (!ISINTERNETCONNECTION()) {
            MSG_INFORMACJA("Brak połączenia z internetem. Uruchomienie funkcji weryfikacji kontrahenta jest niemożliwe.");
            return notifyLevel;
        }
        post(&CofaceTeaser::search);
        return WINDOWMANAGER::Init();
    }

    void search()
    {
        const auto found = tryRows<std::string, std::string>("call HX_Coface_WeryfikujPre({}, {})", GLO::ID_UZYTKOWNIKA, contractor);
        const std::string failure = FILEERRORMSG();
        for (const auto& [name, id] : found) candidates.push_back({name, id});
        Verify.disabled = RatingPage.disabled = candidates.empty();
        if (!candidates.empty()) ratedFirm = candidates.back().name;
        else if (!found.failed)
            Description.caption = "Kontrahent nie został znaleziony w systemie Coface.\nBezpłatna weryfikacja nie jest możliwa.\n"
                                  "Możesz zamówić płatny raport (zakładka nr 3).";
        else {
            Description.caption = replaced(failure, "|", "\n");
            MSG_OSTRZEZENIE(failure);
        }
    }

    bool rate()
    {
        Scale.clear();
        rated = false;
        Description.caption.clear();
        if (candidates.empty()) return !refuse("Proszę zaznaczyć kontrahenta do weryfikacji!");
        Description.caption = "Proszę czekać, trwa proces weryfikacji ...";
        show();
        const auto answer = runSql(sqlText("call HX_Coface_Weryfikuj({}, {}, {})", GLO::ID_UZYTKOWNIKA, contractor, candidate.id));
        Description.caption.clear();
        ratingFailed = !answer;
        if (!answer) return !refuse(FILEERRORMSG());
        const auto at = [&](std::size_t place) { return textOf(answer->rows.at(0).at(place - 1)); };
        rating.clear();
        for (const auto& [label, place] : facts) rating.append(label).append(at(place)).append("\n");
        Studied.caption = "Data badania: " + at(studyAt);
        Description.caption = at(descriptionAt);
        ratedFirm = candidate.name;
        rated = Scale.show(fromValue<int32>(at(riskAt)));
        return true;
    }

    void verify()
    {
        if (rate()) Pages.bringForward(RatingPage);
    }

    // An order needs to know whether there is a rating.
    void pageTurned()
    {
        if (RatingPage.on && !rate()) Pages.bringForward(CandidatesPage);
        else if (ReportsPage.on && !candidates.empty() && !rated && !ratingFailed) rate();
    }

    static void openOffer()
    {
        if (onlineOrTold()) handToHost("coface");
    }

    const ref contractor;
    std::vector<Candidate> candidates;
    Candidate candidate;
    std::string rating, ratedFirm;
    bool rated = false, ratingFailed = false;
    Label Heading{
        *this, "System weryfikacji kontrahenta, ocena wiarygodności handlowej, wypłacalności, ryzyka kredytowego", {.bold = true}};
    Label Explanation{*this,
                      "Usługa weryfikacji wiarygodności kontrahenta dostarczana jest przez firmę Coface Poland. Pozwala zweryfikować dane "
                      "finansowe kontrahentów za pomocą bezpłatnych teaserów lub odpłatnych badań wiarygodności."};
    Sheet Pages{*this, {.changed = &CofaceTeaser::pageTurned}};
    Tab CandidatesPage{*this, "&1) Dane kontrahenta"}, RatingPage{*this, "&2) Ocena z systemu COFACE"},
        ReportsPage{*this, "&3) Zamówione raporty"};
    MemoryList Candidates{*this, candidates, candidate, {{"Nazwa kontrahenta w systemie COFACE", candidate.name, "", 70}}};
    Button Verify{*this, "&Weryfikuj", &CofaceTeaser::verify, {.icon = "coface_duza", .key = Key::F10}};
    Memo Facts{*this, "", rating, {.lines = 10, .readOnly = true, .tip = "Dane z oceny"}};
    Label Studied{*this, ""};
    Image Logo{*this, {.hidden = settingIs("u", "TerminalGrafika"), .icon = "coface_duza", .lines = 1, .width = 3}};
    RiskScale Scale{*this};
    CreditReports Ordered{*this, contractor, rated, ratedFirm};
    Label Description{*this, "", {.bold = true}};
    Button Offer{*this, "Więcej informacji o COFACE i ofercie", openOffer, {.icon = "strona_www", .key = Key::Ctrl + 'W'}};
    Button More{*this, "więcej ...", [this] { press(Key::F1); }, {.icon = "pomoc"}};
    Button Close{*this, command::close, &CofaceTeaser::closes};
};

}

void COFACETEASER(ref contractor) { CofaceTeaser{contractor}.Run(); }
