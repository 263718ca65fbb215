#include "platform/desk/desk.hpp"
#include "platform/services/settings.hpp"
#include "zelkorin/contractors.hpp"
#include "zelkorin/outside/vies.hpp"
#include <arpa/inet.h>
#include <fmt/format.h>
#include <gmock/gmock.h>
#include <thread>
#include <unistd.h>

namespace {
using testing::HasSubstr;

// Answers one request on the loopback; without a body it says nothing until the caller hangs up.
class Service {
public:
    Service(int status, std::optional<std::string> body)
    {
        sockaddr_in address{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
        socklen_t size = sizeof address;
        EXPECT_EQ(bind(listener, reinterpret_cast<sockaddr*>(&address), size), 0);
        listen(listener, 1);
        getsockname(listener, reinterpret_cast<sockaddr*>(&address), &size);
        setenv("no_proxy", "127.0.0.1", 1);
        USTAWPARAMKONF("s", "URLVies", fmt::format("http://127.0.0.1:{}/", ntohs(address.sin_port)));
        worker = std::jthread([=, this] { serve(status, body); });
    }
    ~Service()
    {
        shutdown(listener, SHUT_RDWR);
        worker.join();
        close(listener);
    }
    std::string request;
    bool othersCouldWork = false;
private:
    void serve(int status, const std::optional<std::string>& body)
    {
        const int caller = accept(listener, nullptr, nullptr);
        char bytes[4096];
        for (ssize_t count; !(body && contains(request, "</s:Envelope>")) && (count = read(caller, bytes, sizeof bytes)) > 0;)
            request.append(bytes, std::size_t(count));
        if (body) {
            const TurnHere turn;
            othersCouldWork = !database().inTransaction();
            const std::string reply = fmt::format("HTTP/1.1 {} X\r\nContent-Length: {}\r\n\r\n{}", status, body->size(), *body);
            send(caller, reply.data(), reply.size(), MSG_NOSIGNAL);
        }
        close(caller);
    }

    const int listener = socket(AF_INET, SOCK_STREAM, 0);
    std::jthread worker;
};

std::string soap(text content) { return fmt::format("<env:Envelope xmlns:env='e'><env:Body>{}</env:Body></env:Envelope>", content); }
std::string fault(text code)
{
    return soap(fmt::format("<env:Fault><faultcode>env:Server</faultcode><faultstring>{}</faultstring></env:Fault>", code));
}
std::string response(text valid, text name, text address)
{
    return soap(
        fmt::format("<ns2:checkVatResponse xmlns:ns2='n'><ns2:countryCode>EL</ns2:countryCode><ns2:vatNumber>123456789</ns2:vatNumber>"
                    "<ns2:requestDate>2024-06-14+02:00</ns2:requestDate><ns2:valid>{}</ns2:valid><ns2:name>{}</ns2:name>"
                    "<ns2:address>{}</ns2:address></ns2:checkVatResponse>",
                    valid, name, address));
}

void ask(Desk& desk)
{
    desk.open([] { KONTROLANIPUE_VIES("GR", "EL 123-456-789", sample::customer); });
}

TEST(Vies, ShowsAnActiveNumberAndLetsOthersWorkMeanwhile)
{
    Desk desk;
    Service service(200, response("true", "Żeglarz &amp; Syn", "PORTOWA 1\n18531 PIREUS\n"));
    ask(desk);
    EXPECT_TRUE(service.othersCouldWork);
    EXPECT_THAT(service.request, HasSubstr("Content-Type: text/xml"));
    EXPECT_THAT(service.request, HasSubstr("checkVat:types\"><countryCode>EL</countryCode><vatNumber>123456789</vatNumber></checkVat>"));
    EXPECT_FALSE(desk.has("FAQ"));
    EXPECT_EQ(desk.flaws(), "");
    desk.key(Key::Ctrl + 'C');
    EXPECT_EQ(desk.clipboard, "Numer VAT aktywny\r\nNumer VAT: EL 123456789\r\nData zapytania: 2024-06-14\r\nNazwa: Żeglarz & Syn\r\n"
                              "Adres: PORTOWA 1, 18531 PIREUS");
}

TEST(Vies, ShowsAnInactiveNumberWithItsHint)
{
    Desk desk;
    Service service(200, response("false", "---", "---"));
    ask(desk);
    EXPECT_EQ(desk.control("Numer VAT nieaktywny").style.colour, 255);
    EXPECT_EQ(desk.field("Nazwa"), "");
    desk.picture("vies");
    desk.press("FAQ");
    EXPECT_THAT(desk.hostEvents, testing::Contains(Event::OpenAddress));
}

TEST(Vies, NoFailureReadsAsInactive)
{
    const std::tuple<int, std::string, text> cases[] = {
        {500, fault("INVALID_INPUT"), "nie przyjęła kodu kraju"},
        {200, fault("MS_UNAVAILABLE"), "Rejestr VAT tego państwa jest teraz niedostępny."},
        {503, fault("SERVICE_UNAVAILABLE"), "Usługa VIES jest teraz niedostępna."},
        {500, fault("TIMEOUT"), "nie odpowiedział na czas"},
        {500, fault("GLOBAL_MAX_CONCURRENT_REQ"), "przeciążona"},
        {500, fault("IP_BLOCKED"), "IP_BLOCKED"},
        {502, "<html>Bad gateway</html>", "niezrozumiała"},
        {200, "\x01 garbage", "niezrozumiała"},
        {200, response("", "", ""), "niezrozumiała"},
        {200, response("false", "", "").substr(0, 280), "niezrozumiała"},
    };
    Desk desk;
    for (const auto& [status, body, message] : cases) {
        Service service(status, body);
        ask(desk);
        EXPECT_THAT(desk.question(), HasSubstr("Numer VAT nie został sprawdzony."));
        desk.answer(message);
        EXPECT_EQ(desk.windows(), 0);
    }
    ask(desk);
    desk.answer("Nie można połączyć się z usługą VIES");

    Service silent(200, std::nullopt);
    desk.open([] { NQ_SprawdzNipKontrahentaVIES("1", "PL", std::chrono::milliseconds(50)); });
    desk.answer("Usługa VIES nie odpowiedziała na czas.");
}

}
