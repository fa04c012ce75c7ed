#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <future>
#include <set>

#include "support/ToolkitTest.h"
#include "toolkit/core/text.h"
#include "toolkit/sprites/Animation.h"

// Draws every layout of the game on the narrow and the wide screen, into build/screens/layouts, and names
// what is wrong with it. One layout alone:
//     LAYOUT=pop_shop build/test/test_toolkit --gtest_filter='Layouts*'
class LayoutsTest : public ToolkitTest {
protected:
    std::vector<std::string> layouts() {
        const char* only = std::getenv("LAYOUT");
        std::filesystem::path top = RESOURCE_DIR;
        std::vector<std::string> uris;
        for (const char* folder : {"ani", "launcher", "prelauncher"}) {
            if (!std::filesystem::exists(top / folder)) continue;
            for (auto& file : std::filesystem::recursive_directory_iterator(top / folder)) {
                std::string path = std::filesystem::relative(file.path(), top);
                if (file.path().extension() != Files::recordExtension || file.path().stem() == "styles")
                    continue;
                if (!only || path.find(only) != path.npos) uris.push_back("res://" + path);
            }
        }
        std::ranges::sort(uris);
        return uris;
    }

    void wrong(const std::string& what) { ADD_FAILURE() << uri_ << ": " << what; }

    // Keys that nothing reads are misspelt.
    void checkKeys(const Record& node) {
        static const std::vector<std::string> known = split(
            "Style ctype Name Size Position AnchorPoint HorizontalEdge VerticalEdge LeftMargin "
            "RightMargin TopMargin BottomMargin PrePosition StretchWidthEnable StretchHeightEnable "
            "Scale Rotation CColor BlendFunc Alpha VisibleForFrame ActionTag UserData TouchEnable "
            "ClipAble FileData Scale9Enable Scale9OriginX Scale9OriginY Scale9Width Scale9Height "
            "LabelText FontSize LabelBMFontFile_CNB HorizontalAlignmentType TextColor ComboBoxIndex "
            "SingleColor BackColorAlpha Children NormalFileData PressedFileData DisabledFileData "
            "ButtonText CheckedState NormalBackFileData PressedBackFileData DisableBackFileData "
            "NodeNormalFileData NodeDisableFileData ProgressInfo ImageFileData PercentInfo "
            "BackGroundData ProgressBarData BallNormalData BallPressedData BallDisabledData "
            "ScrollDirectionType IsBounceEnabled DirectionType VerticalType HorizontalType ItemMargin",
            " ");
        for (const Record::Field& field : node.fields())
            if (std::ranges::find(known, field.name()) == known.end())
                wrong(node["Name"].text() + " has the unknown key " + field.name());
        for (const Record& child : node["Children"].items()) checkKeys(child);
    }

    void checkNode(const gameui::Description& node, std::set<std::string>& names) {
        if (!node.name.empty() && !names.insert(node.name).second)
            wrong("the name " + node.name + " is taken twice");
        if (!node.width) wrong(node.name + " has no Size");
        if (node.name.starts_with("layer") && (node.width < 960 || node.height < 640))
            wrong(node.name + " will be stretched over the screen, as its name says");
        if (node.type == "gameui.Button") {
            if (!node.touchEnable) wrong(node.name + " is a button without TouchEnable");
            if (node.width.value_or(0) < 64) wrong(node.name + " is too narrow for a finger");
            // By this `tools/check` knows which ones must sound.
            if (!node.name.starts_with("btn")) wrong(node.name + " is a button by another name");
        }
        for (auto& [key, pss] : node.pssData) checkPicture(node.name, pss.file);
        for (auto& child : node.childs) checkNode(*child, names);
    }

    void checkPicture(const std::string& node, const gameui::FileData& file) {
        if (file.type == gameui::FileData::Type::image && !files.exists(root->toAbsUri(file.path)))
            wrong(node + " shows the missing picture " + file.path);
        if (file.type != gameui::FileData::Type::sprite) return;
        try {
            Animation::newWithPlist(root->toAbsUri(file.plist), 10, Grouping::perFrame).frame(file.path);
        } catch (const std::exception& error) {
            wrong(node + ": " + error.what() + " in " + file.plist);
        }
    }

    // A frame that two clips share would sound in both.
    void checkSounds(const gameui::ActionData& actions) {
        auto sounds = files.data("data.programData.audio.sound_action_frame");
        for (const Record::Field& sound : (**sounds)[std::filesystem::path(uri_).stem().string()].fields()) {
            int frame = std::stoi(sound.name());
            auto count = std::ranges::count_if(actions.trailers, [frame](auto& clip) {
                return clip.second.startIndex <= frame && frame <= clip.second.endIndex;
            });
            if (count != 1)
                wrong("frame " + sound.name() + ", which sounds, is in " + std::to_string(count) + " clips");
        }
    }

    void checkTexts() {
        symbols.each([this](const std::string& name, UIBase& widget) {
            auto text = widget.getPss<Text>("text");
            if (!text || text->getText().empty()) return;
            Size size = text->getSize(), room = widget.UIBase::getSize();
            if (size.w > room.w + 1 || size.h > room.h + 8)
                wrong("the text of " + name + " needs " + numberText(size.w) + " x " + numberText(size.h));
        });
    }

    void check(const std::string& uri) {
        uri_ = uri;
        auto record = readRecord(*files.read(uri));
        if (!record) return wrong(record.error());
        checkKeys((*record)["Content"]["Content"]["ObjectData"]);
        for (double width : {960, 1136}) {
            display.resize(int(width), 640);
            display.setContent(width, 640);
            try {
                show(uri);
            } catch (const std::exception& error) {
                return wrong(error.what());
            }
            setOut(*gameui::loadFromCache(uri).root);
            save(std::string(std::filesystem::path(uri).stem()) + "_" + numberText(width));
        }
        const gameui::Document& document = gameui::loadFromCache(uri);
        std::set<std::string> names;
        checkNode(*document.root, names);
        checkSounds(*document.actionData);
        checkTexts();
    }

    // What is smaller than the screen stands in its middle, and all before the club.
    void setOut(const gameui::Description& document) {
        const Size screen = display.content();
        if (document.width < 960 || document.height < 640) {
            root->setSize(document.width, document.height);
            root->setAnchor(0, 0);
            root->setPosition(screen.w / 2, -screen.h / 2);
        }
        auto club = root->getNode()->parent()->add<Image>("res://image/club_dim.jpg");
        club->setPosition(screen.w / 2, -screen.h / 2);
        club->insertBefore(*root->getNode());
        frame();
    }

    // Packing a picture takes longer than making it, so that goes on beside the next layout.
    void save(const std::string& name) {
        saving_.push_back(std::async(std::launch::async, [name, picture = display.readPixels()] {
            std::filesystem::path file = SCREENS_DIR "/layouts/" + name + ".png";
            std::filesystem::create_directories(file.parent_path());
            std::ofstream(file, std::ios::binary) << encodePng(picture);
        }));
    }

private:
    std::string uri_;
    std::vector<std::future<void>> saving_;
};

TEST_F(LayoutsTest, areWhole) {
    for (const std::string& uri : layouts()) check(uri);
}
