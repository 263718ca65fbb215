// What the engine adds to SQLite: opening a file, the dialect, the Polish collation and LIKE.
#include "platform/tables/artykul.hpp"
#include <benchmark/benchmark.h>
#include <filesystem>
#include <unistd.h>

namespace {

struct Articles {
    Articles()
    {
        useDatabase(std::make_unique<Server>(file));
        database().run("with recursive n(i) as (select 1 union all select i+1 from n where i<50000)"
                       " insert into ARTYKUL(ID_MAGAZYNU, NAZWA, PRODUCENT) select 1, name, name from (select"
                       " case i%3 when 0 then 'Śruba żelazna ' when 1 then 'Łożysko kulkowe ' else 'Papier ścierny ' end"
                       " || (i*7919%50000) || ' opakowanie' as name from n)");
    }
    ~Articles()
    {
        useDatabase(nullptr);
        std::filesystem::remove(file);
    }
    std::string file = std::filesystem::temp_directory_path() / ("torvan-bench-" + std::to_string(getpid()) + ".db");
};
const Articles& articles()
{
    static const Articles made;
    return made;
}

void openFile(benchmark::State& state)
{
    articles();
    for (auto _ : state) Server(articles().file).run("select 1 from FIRMA");
}
BENCHMARK(openFile)->Unit(benchmark::kMicrosecond);

void statement(benchmark::State& state, const char* sql)
{
    articles();
    int id = 0;
    for (auto _ : state) database().query(sql, ++id % 50000 + 1);
}
#define STATEMENT(NAME, SQL) BENCHMARK_CAPTURE(statement, NAME, SQL)->Unit(benchmark::kMicrosecond)
STATEMENT(selectById, "select top 1 NAZWA, STAN-ILOSC_EDYTOWANA from ARTYKUL with (nolock) where ID_ARTYKULU={}");
STATEMENT(updateAndCommit, "update ARTYKUL set STAN=STAN+1 where ID_ARTYKULU={}");
STATEMENT(locateFrom, "select NAZWA from ARTYKUL where ID_MAGAZYNU=1 and NAZWA>='śruba' and {}>0 order by NAZWA limit 30");
STATEMENT(locateBeginning, "select NAZWA from ARTYKUL where ID_MAGAZYNU=1 and NAZWA like 'śruba%' and {}>0 order by NAZWA limit 30");
STATEMENT(locateAnywhere, "select NAZWA from ARTYKUL where ID_MAGAZYNU=1 and NAZWA like '%żółw%' and {}>0 order by NAZWA limit 30");
STATEMENT(sortWithoutIndex, "select PRODUCENT from ARTYKUL where {}>0 order by PRODUCENT limit 30");
// Behind 49 000 rows of the same value.
STATEMENT(pageByRowValue, "select NAZWA from ARTYKUL where ID_MAGAZYNU=1 and (PLU, ID_ARTYKULU)>(0, 49000) and {}>0"
                          " order by PLU, ID_ARTYKULU limit 30");
STATEMENT(pageByEqualValue, "select NAZWA from ARTYKUL where ID_MAGAZYNU=1 and PLU=0 and ID_ARTYKULU>49000 and {}>0"
                            " order by PLU, ID_ARTYKULU limit 30");

void readRecord(benchmark::State& state)
{
    articles();
    int id = 0;
    for (auto _ : state) ART.read(++id % 50000 + 1);
}
BENCHMARK(readRecord)->Unit(benchmark::kMicrosecond);

}
