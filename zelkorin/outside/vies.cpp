#include "zelkorin/outside/vies.hpp"
#include "platform/engine/server.hpp"
#include "platform/runtime/outside.hpp"
#include "platform/services/settings.hpp"
#include <curl/curl.h>
#include <pugixml.hpp>
#include <sstream>

namespace {

constexpr std::size_t longestAnswer = 1 << 20;

[[noreturn]] void notChecked(const std::string& why) { throw Refusal(why + "|Numer VAT nie został sprawdzony."); }

std::string envelope(const std::string& country, const std::string& number)
{
    pugi::xml_document document;
    pugi::xml_node root = document.append_child("s:Envelope");
    root.append_attribute("xmlns:s") = "http://schemas.xmlsoap.org/soap/envelope/";
    pugi::xml_node question = root.append_child("s:Body").append_child("checkVat");
    question.append_attribute("xmlns") = "urn:ec.europa.eu:taxud:vies:services:checkVat:types";
    question.append_child("countryCode").text() = country.c_str();
    question.append_child("vatNumber").text() = number.c_str();
    std::ostringstream written;
    document.save(written, "", pugi::format_raw);
    return written.str();
}

std::size_t collect(char* bytes, std::size_t, std::size_t count, void* into)
{
    std::string& body = *static_cast<std::string*>(into);
    return body.append(bytes, count).size() > longestAnswer ? 0 : count;
}

// The body, whatever the status: a fault comes under any.
std::string postXml(const std::string& address, const std::string& request, std::chrono::milliseconds patience)
{
    const std::unique_ptr<CURL, void (*)(CURL*)> curl(curl_easy_init(), curl_easy_cleanup);
    const std::unique_ptr<curl_slist, void (*)(curl_slist*)> headers(
        curl_slist_append(curl_slist_append(nullptr, "Content-Type: text/xml; charset=utf-8"), "SOAPAction: \"\""), curl_slist_free_all);
    if (!curl || !headers) notChecked("Nie można połączyć się z usługą VIES.");
    std::string body;
    curl_easy_setopt(curl.get(), CURLOPT_URL, address.c_str());
    curl_easy_setopt(curl.get(), CURLOPT_PROTOCOLS_STR, "http,https");
    curl_easy_setopt(curl.get(), CURLOPT_HTTPHEADER, headers.get());
    curl_easy_setopt(curl.get(), CURLOPT_POSTFIELDS, request.c_str());
    curl_easy_setopt(curl.get(), CURLOPT_TIMEOUT_MS, long(patience.count()));
    curl_easy_setopt(curl.get(), CURLOPT_NOSIGNAL, 1L);
    curl_easy_setopt(curl.get(), CURLOPT_WRITEFUNCTION, collect);
    curl_easy_setopt(curl.get(), CURLOPT_WRITEDATA, &body);
    CURLcode outcome = CURLE_OK;
    withoutTurn([&] { outcome = curl_easy_perform(curl.get()); });
    if (outcome == CURLE_OPERATION_TIMEDOUT) notChecked("Usługa VIES nie odpowiedziała na czas.");
    if (outcome != CURLE_OK) notChecked(std::string("Nie można połączyć się z usługą VIES (") + curl_easy_strerror(outcome) + ").");
    return body;
}

// Under any prefix.
pugi::xml_node element(pugi::xml_node within, text name)
{
    return within.find_node([name](pugi::xml_node node) {
        const text whole = node.name();
        return whole.substr(whole.find(':') + 1) == name;
    });
}

// Its lines as one; three dashes stand for what a state withholds.
std::string lineOf(pugi::xml_node within, text name)
{
    std::string line;
    for (std::string part : split(replaced(element(within, name).text().get(), "\r", ""), '\n')) {
        part = CLIP(part.erase(0, part.find_first_not_of(" \t")));
        if (!part.empty() && part != "---") line += (line.empty() ? "" : ", ") + part;
    }
    return line;
}

std::string meaningOf(const std::string& fault)
{
    if (fault == "INVALID_INPUT") return "Usługa VIES nie przyjęła kodu kraju lub postaci numeru.";
    if (fault == "MS_UNAVAILABLE") return "Rejestr VAT tego państwa jest teraz niedostępny.";
    if (fault == "SERVICE_UNAVAILABLE") return "Usługa VIES jest teraz niedostępna.";
    if (fault == "TIMEOUT") return "Rejestr VAT tego państwa nie odpowiedział na czas.";
    if (contains(fault, "MAX_CONCURRENT_REQ")) return "Usługa VIES jest przeciążona. Proszę spróbować później.";
    return "Usługa VIES zgłosiła błąd: " + cut(fault, 100);
}

ViesAnswer answerIn(const std::string& body)
{
    constexpr std::size_t lengthOfDay = 10;  // a time zone follows
    pugi::xml_document document;
    const bool isXml = document.load_buffer(body.data(), body.size());
    if (const pugi::xml_node fault = element(document, "Fault"); isXml && fault) notChecked(meaningOf(lineOf(fault, "faultstring")));
    const pugi::xml_node response = element(document, "checkVatResponse");
    const std::string valid = lineOf(response, "valid");
    const bool active = valid == "true" || valid == "1";
    if (!isXml || (!active && valid != "false" && valid != "0")) notChecked("Odpowiedź usługi VIES jest niezrozumiała.");
    return {.KODKRAJU = lineOf(response, "countryCode"),
            .NIP = lineOf(response, "vatNumber"),
            .DATAZAPYTANIA = cut(lineOf(response, "requestDate"), lengthOfDay),
            .active = active,
            .CZYAKTYWNYTEKST = active ? "Numer VAT aktywny" : "Numer VAT nieaktywny",
            .NAZWA = lineOf(response, "name"),
            .ADRES = lineOf(response, "address")};
}

}

ViesAnswer NQ_SprawdzNipKontrahentaVIES(text number, text country, std::chrono::milliseconds patience)
{
    const std::string given = UPPER(CLIP(country)), state = given == "GR" ? "EL" : given;
    std::string bare = UPPER(replaced(replaced(replaced(number, " ", ""), "-", ""), ".", ""));
    if (bare.starts_with(state) || bare.starts_with(given)) bare.erase(0, state.size());
    if (state.empty() || bare.empty()) notChecked("Proszę wprowadzić kraj i NIP kontrahenta.");
    return answerIn(postXml(CLIP(POBIERZPARAMKONF("s", "URLVies")), envelope(state, bare), patience));
}
