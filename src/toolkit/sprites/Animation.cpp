/*
 * Turns the property list of a sprite sheet into named actions with frames and timing, and makes
 * sprites from them. readSheet() parses the document into frames by key, makeActions() groups them
 * by name or by given lists, and finish() attaches the result, after which the sheet is handed out
 * as const. newWithPlist() and newWithArray() keep finished sheets in the SheetCache, so
 * animations from the same entry share one Sheet, while directions belong to the single Animation.
 * Errors in a sheet are thrown as exceptions.
 */
#include "toolkit/sprites/Animation.h"

#include <algorithm>
#include <cctype>
#include <limits>
#include <stdexcept>

#include "host/App.h"
#include "host/Files.h"
#include "toolkit/core/text.h"
#include "toolkit/core/uri.h"
#include "toolkit/sprites/DSprite.h"
#include "toolkit/sprites/SheetCache.h"
#include "toolkit/sprites/plist.h"

namespace {

// The numbers of "{{2,4},{10,12}}" or "{-1,3}".
std::vector<double> numbers(const Record& value, size_t count, double scale) {
    // With a scale of 2 the text "{{2,4},{10,12}}" becomes 1, 2, 5 and 6. A wrong count throws, so
    // callers can index up to count without checking.
    std::string text = value.text();
    for (char& c : text)
        if (c == '{' || c == '}' || c == ',') c = ' ';
    std::vector<double> found;
    for (const std::string& piece : split(text, " ", true)) found.push_back(Record(piece).number() / scale);
    if (found.size() != count) throw std::runtime_error("sprite sheet: bad frame " + value.text());
    return found;
}

// The picture and the document may each be a variant for finer screens.
SpriteSet::Frame readFrame(const Record& record, const TexturePtr& texture, double pictureScale,
                           double scale) {
    bool newer = record.has("frame");
    // The area in the texture is measured in pixels of the picture and goes by its scale; the
    // trimmed and whole sizes go by the document's scale. The two differ when just one of the
    // files is a finer variant.
    auto area = numbers(record[newer ? "frame" : "textureRect"], 4, pictureScale);
    auto trimmed = numbers(record[newer ? "sourceColorRect" : "spriteColorRect"], 4, scale);
    auto whole = numbers(record[newer ? "sourceSize" : "spriteSourceSize"], 2, scale);
    // A rotated frame lies in the texture turned by a quarter clockwise.
    bool rotated = newer && record["rotated"].flag();
    // The document gives width and height as they are upright. At scale 1 a rotated
    // "{{2,4},{10,12}}" takes up 12 by 10 in the texture, so its texels run from 2,4 to 14,14.
    if (rotated) std::swap(area[2], area[3]);

    SpriteSet::Frame frame;
    frame.texture = texture;
    frame.texels = {area[0], area[1], area[0] + area[2], area[1] + area[3]};
    frame.orientation = rotated ? transpose | flipU : upright;
    // The offset leads from the middle of the untrimmed picture to the middle of the trimmed part.
    // For {{3,5},{10,12}} in {20,30} it is 3 + 5 - 10 = -2 and 5 + 6 - 15 = -4.
    frame.offset = {trimmed[0] + trimmed[2] / 2 - whole[0] / 2, trimmed[1] + trimmed[3] / 2 - whole[1] / 2};
    frame.size = {whole[0], whole[1]};
    return frame;
}

bool isWord(char c) {
    // The cast is needed because std::isalnum is undefined for negative values, which a plain char
    // beyond ASCII can have.
    return std::isalnum(static_cast<unsigned char>(c)) || c == '_';
}

// "sheet_walk_01.png" of the sheet "sheet" belongs to "walk": the longest run of word characters that an
// underscore and a digit follow.
std::string actionName(const std::string& key, const std::string& sheet) {
    std::string name = uri::splitext(key).first;
    if (name.starts_with(sheet + "_")) name.erase(0, sheet.size() + 1);
    for (size_t start = 0; start < name.size(); ++start) {
        size_t end = start;
        while (end < name.size() && isWord(name[end])) ++end;
        // Searching from the end of the run finds the last fitting underscore, so "walk_2_01"
        // gives "walk_2". The cut stays above start, which rules out an empty name. When a run has
        // no such place the next start is tried, so "a-walk_01" still gives "walk".
        for (size_t cut = end; cut-- > start + 1;)
            if (name[cut] == '_' && cut + 1 < name.size() &&
                std::isdigit(static_cast<unsigned char>(name[cut + 1])))
                return name.substr(start, cut - start);
    }
    return name;
}

// Rates by action win over the single rate. A rate of 10 becomes 0.1 seconds; a rate of 0 becomes
// an endless time, so the frame stands still instead of dividing by zero.
double frameTime(const Rates& fps, const std::string& action) {
    double rate = fps.all.value_or(10);
    if (fps.each) {
        auto entry = fps.each->find(action);
        rate = entry == fps.each->end() ? 24 : entry->second;
    }
    return rate == 0 ? std::numeric_limits<double>::infinity() : 1 / rate;
}

std::shared_ptr<Sheet> readSheet(const std::string& uri) {
    auto document = plist::parseUri(uri);
    if (!document) throw std::runtime_error(document.error());
    const Record& root = **document;
    if (!root["metadata"].isTable()) throw std::runtime_error(uri + ": no sprite sheet");

    auto sheet = std::make_shared<Sheet>();
    std::string picture = root["metadata"]["realTextureFileName"].text();
    // Without a picture name the picture is expected beside the document: "ui/ball.plist" leads to
    // "ui/ball.png". A given name counts from the document's folder.
    sheet->imguri =
        picture.empty() ? uri::splitext(uri).first + ".png" : uri::normjoin({uri::dirname(uri), picture});
    TexturePtr texture = the<Textures>().get(sheet->imguri);
    const double pictureScale = the<Files>().scale(sheet->imguri), scale = the<Files>().scale(uri);
    for (const Record::Field& field : root["frames"].fields())
        sheet->frames[field.name()] = readFrame(field.value, texture, pictureScale, scale);
    return sheet;
}

std::vector<SpriteSet::Action> makeActions(const Sheet& sheet, const std::string& uri, const Rates& fps,
                                           Grouping grouping) {
    std::vector<SpriteSet::Action> actions;
    std::string base = uri::splitext(uri::basename(uri)).first;
    // The map runs in byte order of the keys, which thereby becomes the order of frames within an
    // action. Grouping::none makes no actions, but the frames can still be reached by key.
    for (auto& [key, frame] : sheet.frames) {
        if (grouping == Grouping::perFrame) {
            actions.push_back({key, {frame}, frameTime(fps, key)});
        } else if (grouping == Grouping::byName) {
            std::string name = actionName(key, base);
            auto known = std::ranges::find(actions, name, &SpriteSet::Action::name);
            if (known == actions.end())
                actions.push_back({name, {frame}, frameTime(fps, name)});
            else
                known->frames.push_back(frame);
        }
    }
    return actions;
}

std::vector<SpriteSet::Action> makeActions(const Sheet& sheet, const Animation::Lists& lists) {
    std::vector<SpriteSet::Action> actions;
    for (auto& [name, keys] : lists) {
        // A list without keys makes no action, whereas a key that the sheet lacks ends the whole
        // request with an exception.
        if (keys.empty()) continue;
        SpriteSet::Action action{name, {}, 1.0 / 24};
        for (const std::string& key : keys) {
            auto frame = sheet.frames.find(key);
            if (frame == sheet.frames.end()) throw std::runtime_error("Can not find action: " + key);
            action.frames.push_back(frame->second);
        }
        actions.push_back(std::move(action));
    }
    return actions;
}

std::shared_ptr<const Sheet> finish(std::shared_ptr<Sheet> sheet, std::vector<SpriteSet::Action> actions) {
    auto set = std::make_shared<SpriteSet>();
    set->actions = std::move(actions);
    sheet->set = std::move(set);
    return sheet;
}

} // namespace

Animation Animation::newWithPlist(std::string_view name, const Rates& fps, Grouping grouping) {
    std::string uri = uri::absolute(name);
    // The grouping is part of the cache key because it decides which actions are made. The entry
    // exists from here on but is filled last: if reading throws, it stays null and the next call
    // tries again.
    auto& known = the<SheetCache>().sheets[uri + std::to_string(static_cast<int>(grouping))];
    if (!known) {
        auto sheet = readSheet(uri);
        // This needs a statement of its own, as it reads the sheet that the next one moves away.
        auto actions = makeActions(*sheet, uri, fps, grouping);
        known = finish(std::move(sheet), std::move(actions));
    }
    return Animation(known);
}

Animation Animation::newWithArray(std::string_view name, const Lists& lists) {
    std::string uri = uri::absolute(name);
    auto& known = the<SheetCache>().sheets[uri];
    if (!known) {
        auto sheet = readSheet(uri);
        auto actions = makeActions(*sheet, lists);
        known = finish(std::move(sheet), std::move(actions));
    }
    return Animation(known);
}

Animation Animation::placeholder(std::string_view uri) {
    auto sheet = std::make_shared<Sheet>();
    sheet->imguri = uri::absolute(uri);
    SpriteSet::Frame frame;
    frame.texture = the<Textures>().get(sheet->imguri);
    frame.size = {frame.texture->width(), frame.texture->height()};
    frame.texels = {0, 0, frame.size.w, frame.size.h};
    auto set = std::make_shared<SpriteSet>();
    set->actions.push_back({"", {std::move(frame)}});
    set->standsIn = true;
    sheet->set = std::move(set);
    return Animation(std::move(sheet));
}

Animation Animation::WithDirections(std::vector<Direction> directions) const {
    // The copy shares the sheet and differs in its directions alone, so the animation it was made
    // from stays as it is.
    Animation looking = *this;
    looking.directions_ = std::move(directions);
    return looking;
}

std::vector<std::string> Animation::getActionsList() const {
    std::vector<std::string> names;
    for (auto& action : sheet_->set->actions) names.push_back(action.name);
    return names;
}

Size Animation::getSize(std::string_view key) const {
    auto frame = sheet_->frames.find(key);
    // The fallback is the first frame in byte order of the keys. The second test is for a sheet
    // without frames, where begin() equals end() and must not be dereferenced.
    if (frame == sheet_->frames.end()) frame = sheet_->frames.begin();
    return frame == sheet_->frames.end() ? Size{} : frame->second.size;
}

const SpriteSet::Frame& Animation::frame(std::string_view key) const {
    auto frame = sheet_->frames.find(key);
    if (frame == sheet_->frames.end()) throw std::runtime_error("Can not find action: " + std::string(key));
    return frame->second;
}

std::shared_ptr<Sprite> newSpriteWith(DisplayNode& node, RtAgent& agent, const Animation& animation,
                                      std::string_view action) {
    // With directions the plain name needn't exist, as "walk" may be there just as "walk_left", so
    // the check below is for plain sprites. These are made even when the action is missing.
    if (!animation.directions().empty()) return node.add<DSprite>(animation, action, agent);
    if (!animation.checkAction(action)) warning("can not find action:" + std::string(action));
    return node.add<Sprite>(animation.set(), action, agent);
}
