/*
 * Checks the drop templates as a whole: what each source of rewards adds up to, and the shape that
 * their readers need. drops() loads the directory once and both tests share the result, keyed by
 * the number behind the first three characters of the id. A template's rows hold the amount, or
 * the id of a part, at [1] and the chance at [2]. The first test compares totals with a fixed
 * table; the second goes through every template on its own.
 */
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <iterator>
#include <map>
#include <set>

#include "host/Record.h"

namespace {

namespace fs = std::filesystem;

Record read(const fs::path& file) {
    // A file that can't be read gives an empty record, so the mistake shows up in the expectations
    // on its fields.
    std::ifstream in(file, std::ios::binary);
    auto record = readRecord(std::string(std::istreambuf_iterator<char>(in), {}));
    return record ? *record : Record();
}

const std::map<int, Record>& drops() { // by the digits that tell them apart
    // Filled on first use, so a wrong or doubled id is reported in whichever test runs first.
    static const std::map<int, Record> all = [] {
        std::map<int, Record> found;
        for (const auto& file : fs::directory_iterator(RESOURCE_DIR "/data/templateData/dropTable")) {
            std::string id = file.path().stem().string().substr(sizeof "dropTable_" - 1);
            Record record = read(file);
            EXPECT_EQ(record["basicData"]["id"].text(), id);
            // Behind the first three characters, 04001 becomes 4001: kind 04, number 1. Two files
            // with the same key fail here.
            EXPECT_TRUE(found.emplace(std::stoi(id.substr(3)), std::move(record)).second) << id;
        }
        return found;
    }();
    return all;
}

const Record& amounts(int id) {
    return drops().at(id)["dropData"]["num"];
}

} // namespace

// The kinds by digits 4 and 5 of an id, and each source's number of templates, sum of the shown amounts and
// sum of all rows.
TEST(Drops, paysWhatTheRewardsWereCutFor) {
    struct Source {
        const char* name;
        int first, last, count;
        double shown, all;
    };
    // Where both sums are equal each template has a single row, since no row pays less than 1. The
    // ranges may have gaps: the task gems have seven ids from 1043 to 1049 but six templates.
    const Source sources[] = {{"master road", 4001, 4029, 29, 14195, 14195},
                              {"VIP cards", 13001, 13007, 7, 7, 7},
                              {"lives", 6001, 6002, 2, 6, 6},
                              {"box chips", 2001, 2028, 28, 3985, 28894},
                              {"box pieces", 4030, 4057, 28, 3985, 28894},
                              {"box tickets", 3001, 3019, 19, 45, 265},
                              {"city clear", 1001, 1007, 7, 30, 222},
                              {"level pieces", 4093, 4176, 84, 1850, 1850},
                              {"level chips", 2064, 2147, 84, 3700, 3700},
                              {"club chips", 2029, 2063, 35, 25260, 25260},
                              {"club pieces", 4058, 4092, 35, 25260, 25260},
                              {"club tickets", 3020, 3054, 35, 130, 782},
                              {"club gems", 1008, 1042, 35, 761, 1882},
                              {"task experience", 12001, 12022, 22, 99220, 99220},
                              {"task chips", 2148, 2169, 22, 96940, 96940},
                              {"task tickets", 3055, 3055, 1, 2, 2},
                              {"task pieces", 4177, 4188, 12, 5250, 5250},
                              {"task pieces again", 4227, 4238, 12, 5250, 5250},
                              {"task gems", 1043, 1049, 6, 575, 575},
                              {"ladder coins", 5007, 5011, 5, 62, 62},
                              {"ladder chips", 2220, 2224, 5, 77500, 77500},
                              {"ladder pieces", 4239, 4243, 5, 38750, 38750},
                              {"ladder gems", 1050, 1054, 5, 775, 775}};
    // Starts with the parts, which have no amounts and so no source above; the sources add 523 to
    // make 552.
    size_t counted = 29; // parts
    for (const Source& source : sources) {
        int count = 0;
        double shown = 0, all = 0;
        for (auto at = drops().lower_bound(source.first); at != drops().end() && at->first <= source.last;
             ++at) {
            ++count;
            shown += amounts(at->first)[1][1].number();
            for (const Record& row : amounts(at->first).items()) all += row[1].number();
        }
        EXPECT_EQ(count, source.count) << source.name;
        EXPECT_EQ(shown, source.shown) << source.name;
        EXPECT_EQ(all, source.all) << source.name;
        counted += count;
    }
    EXPECT_EQ(drops().size(), counted);
    EXPECT_EQ(counted, 552u);
}

TEST(Drops, keepWhatTheirReadersRelyOn) {
    const std::map<std::string, std::string> kinds = {
        {"01", "gem"},   {"02", "chip"},  {"03", "ticket"}, {"04", "piece"},        {"05", "coin"},
        {"06", "fLife"}, {"07", "equip"}, {"12", "exp"},    {"13", "vipExperience"}};
    const Record families = read(RESOURCE_DIR "/data/templateData/global/idPath/idPath.rec");
    for (const auto& [number, drop] : drops()) {
        const std::string id = drop["basicData"]["id"].text(), kind = drop["basicData"]["indexType"].text();
        const std::string name = drop["basicData"]["name"].text();
        const Record& grant = drop["dropData"];
        SCOPED_TRACE(id + " " + name);
        EXPECT_EQ(kind, kinds.at(id.substr(3, 2)));
        EXPECT_EQ(families[id].text(), "dropTable");

        // A part keeps its rows in item, the rest in num, and the other list has to be empty.
        const bool isPart = kind == "equip";
        EXPECT_EQ(grant["isCurrency"].flag(), !isPart);
        EXPECT_TRUE(grant[isPart ? "num" : "item"].items().empty());
        double chance = 0;
        for (const Record& row : grant[isPart ? "item" : "num"].items()) {
            chance += row[2].number();
            if (isPart)
                EXPECT_EQ(families[row[1].text()].text(), "equip") << row[1].text();
            else
                EXPECT_GE(row[1].number(), 1);
        }
        EXPECT_NEAR(chance, 1, 1e-9);

        // "天梯奖励幸运币_32" grants 32.
        const std::string last = name.substr(name.rfind('_') + 1);
        if (!isPart && kind != "vipExperience" && last.find_first_not_of("0123456789") == last.npos) {
            EXPECT_EQ(last, grant["num"][1][1].text());
        }
    }
    // Level chips pay twice the level pieces at the same position, as their totals 3700 and 1850
    // also say.
    for (int i = 0; i < 84; ++i)
        EXPECT_EQ(amounts(2064 + i)[1][1].number(), 2 * amounts(4093 + i)[1][1].number());
    for (int i = 0; i < 35; ++i) EXPECT_EQ(amounts(2029 + i), amounts(4058 + i));
}
