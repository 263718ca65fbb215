// A collector's file through the buffer's window: reading, transferring and verifying 5,000 lines should take 1 s each at most, and a
// tenth of that for 500; so should one article from as many deliveries of one piece. Importing 10,000 rows of cartons 2 s, a page of
// 10,000 cartons 20 ms. A second is 65 `keys`, which hold on every machine.
#include "bench/largedesk.hpp"
#include "kontrahent/buffer.hpp"
#include "platform/procedures/orders/orders.hpp"
#include "platform/sample/invoices.hpp"
#include "platform/tables/globals.hpp"
#include <fstream>
#include <sys/resource.h>

namespace {
enum Onto : byte { invoice = 0, issue = 2, order = 3 };

std::string barcodeOf(int n) { return fmt::format("20{:011}", std::int64_t(large::stockedArticle(n)) - large::firstArticle); }

std::string fileOf(const std::string& bytes)
{
    const std::string path = CLIP(GLO::CUDOCUMENTS) + "/plik";
    std::ofstream(path, std::ios::binary) << bytes;
    return path;
}

enum Goods : byte { ofMany, ofOnePieceDeliveries };

// A new target with the buffer's window open over it. Both go again with the object.
class Collecting {
public:
    Collecting(const benchmark::State& state, Onto kind, Goods goods = ofMany) : kind(kind), lines(int(state.range(0)))
    {
        const std::string single = goods == ofOnePieceDeliveries ? articleOfOnePieceDeliveries() : "";
        std::string counted;
        for (int n = 0; n < lines; ++n) counted += (single.empty() ? barcodeOf(n) + ";2" : single + ";1") + ";15,00;;D1\r\n";
        file = fileOf(counted);
        target = kind == invoice ? biller.open({}) : kind == issue ? desk.company.open(sample::type::WZ) : newOrder();
        open(false);
    }
    ~Collecting()
    {
        if (desk.windows() > 0) desk.key(Key::Esc);
        db.execute("delete from BUFOR");
        if (kind == invoice) biller.cancel(target);
        else if (kind == issue) desk.company.cancel(target);
        else db.atomic([&] { removeOrder(); });
    }
    void read()
    {
        desk.press("Nowa transm.");
        desk.answerWith(file);
        expectOpen(lines);
    }
    void transfer()
    {
        desk.key(Key::F10);
        expectOpen(0);
    }
    // One position in ten was counted short.
    void prepareVerification()
    {
        read();
        transfer();
        if (kind == order) {
            desk.key(Key::Esc);
            db.atomic([&] { orders::approve(db, target); });
            db.call("WU_AutoRezerwacja", target, "FIFO", forRealization, sample::administrator);
        }
        db.execute("update BUFOR_POZYCJA set DO_ROZLICZENIA = ILOSC - (ID_POZYCJI % 10 = 0)");
        open(true);
    }
    void verify()
    {
        desk.key(Key::F10);
        desk.answer("Weryfikacja spowoduje", "Tak");
        expectOpen(0);
    }
private:
    static constexpr int forRealization = 3;
    std::string articleOfOnePieceDeliveries()
    {
        static int made = 0;
        const std::string code = fmt::format("29{:011}", ++made);
        const ref article = desk.company.article("Pręt " + code);
        db.execute("insert into KOD_KRESKOWY (KOD_KRESKOWY, ID_MAGAZYNU, ID_ARTYKULU) values ({}, {}, {})", code, sample::mainWarehouse,
                   article);
        desk.company.receipt(std::vector<sample::Line>(std::size_t(lines), {article, 1}));
        return code;
    }
    ref newOrder()
    {
        const ref id = desk.company.order({{sample::paint, 1}});
        db.atomic([&] { orders::beginChange(db, orders::freeOrder(db, id), sample::administrator); });
        return id;
    }
    void removeOrder()
    {
        if (!orders::isInForm(orders::readOrder(db, target)))
            db.call("WU_WycofajrezerwacjePrzyRealizacji", target, 1, sample::administrator);
        orders::deleteOrder(db, orders::readOrder(db, target));
    }
    void open(bool verifying)
    {
        desk.open([=, this] { OKNOBUFORA(GoodsFor(kind), target, sample::administratorEmployee, verifying); });
    }
    void expectOpen(int count)
    {
        if (desk.box() || db.value<int>("select count(*) from BUFOR_POZYCJA where DO_ROZLICZENIA > 0") != count)
            throw std::logic_error("The step did not take all lines: " + desk.question());
    }
    Desk& desk = deskAt(Size::large);
    Server& db = desk.company.db;
    sample::InvoiceClerk biller{db};
    const Onto kind;
    const int lines;
    std::string file;
    ref target;
};

// In milliseconds, without what the system spends on reading and writing the file: the articles lie on as many pages as there are lines.
double ownTime()
{
    rusage used{};
    getrusage(RUSAGE_SELF, &used);
    return double(used.ru_utime.tv_sec) * 1e3 + double(used.ru_utime.tv_usec) / 1e3;
}

void timeStep(benchmark::State& state, Onto kind, void (Collecting::*before)(), void (Collecting::*step)(), Goods goods = ofMany)
{
    Collecting work(state, kind, goods);
    if (before) (work.*before)();
    const double from = ownTime();
    measure(
        state, [&] { (work.*step)(); }, [] {});
    state.counters["without_disk_ms"] = ownTime() - from;
}
void readFile(benchmark::State& state) { timeStep(state, issue, nullptr, &Collecting::read); }
void transfer(benchmark::State& state, Onto kind) { timeStep(state, kind, &Collecting::read, &Collecting::transfer); }
void transferSmall(benchmark::State& state, Onto kind)
{
    timeStep(state, kind, &Collecting::read, &Collecting::transfer, ofOnePieceDeliveries);
}
void verify(benchmark::State& state, Onto kind) { timeStep(state, kind, &Collecting::prepareVerification, &Collecting::verify); }

#define ONCE ->UseManualTime()->Iterations(1)->Unit(benchmark::kMillisecond)
#define BY_LINES ->Arg(500)->Arg(unlessTrial(5000, 500)) ONCE
BENCHMARK(readFile) BY_LINES;
BENCHMARK_CAPTURE(transfer, issue, issue) BY_LINES;
BENCHMARK_CAPTURE(transfer, invoice, invoice) BY_LINES;
BENCHMARK_CAPTURE(transfer, order, order) BY_LINES;
BENCHMARK_CAPTURE(transferSmall, issue, issue) BY_LINES;
BENCHMARK_CAPTURE(transferSmall, invoice, invoice) BY_LINES;
BENCHMARK_CAPTURE(verify, issue, issue) BY_LINES;
BENCHMARK_CAPTURE(verify, order, order) BY_LINES;

// 10,000 cartons of one row each; half name their article by its catalogue index.
struct Cartons {
    Cartons()
    {
        std::string products;
        for (int n = 0; n < std::min(10'000, large::articles); ++n)
            products += fmt::format("<PRODUCT><BOXEAN>B{:05}</BOXEAN><INDEX>{}</INDEX><COUNT>3</COUNT></PRODUCT>\n", n,
                                    n % 2 ? barcodeOf(n / 2) : fmt::format("K{:06}", n));
        file = fileOf("<BOX>" + products + "</BOX>");
        desk.open([] { CROSS_KARTONY_BRW(GoodsFor(issue), sample::mainWarehouse, 0); });
    }
    ~Cartons()
    {
        desk.key(Key::Esc);
        desk.company.db.execute("delete from TORVAN_KARTON");
    }
    void import()
    {
        desk.press("Import kartonu");
        desk.answerWith(file);
        desk.answer("Import wykonany poprawnie");
    }
    Desk& desk = deskAt(Size::large);
    std::string file;
};

void importCartons(benchmark::State& state)
{
    Cartons cartons;
    measure(
        state, [&] { cartons.import(); }, [] {});
}
BENCHMARK(importCartons) ONCE;

void pageOfCartons(benchmark::State& state)
{
    Cartons cartons;
    cartons.import();
    measure(
        state, [&] { cartons.desk.key(Key::PageDown); }, [] {});
}
BENCHMARK(pageOfCartons) TIMED;
}
