#include "engine/edited_pictures.h"

#include <cmath>
#include <thread>

#include "base/files.h"
#include "base/programs.h"
#include "base/strings.h"
#include "engine/texture.h"

namespace Engine {

namespace fs = std::filesystem;

// ---- SVG files ----

// Finds an attribute of the <svg> element. Returns an empty text if there is none.
static std::string_view AttributeOf(std::string_view svg, std::string_view name) {
    const size_t start = std::min(svg.find("<svg"), svg.size());
    const std::string_view element = svg.substr(start, svg.find('>', start) - start);
    for (size_t at = element.find(name); at != element.npos; at = element.find(name, at + 1)) {
        const std::string_view rest = element.substr(at + name.size());
        const bool isWholeName = at > 0 && std::isspace(element[at - 1]) && rest.starts_with('=');
        if (!isWholeName || rest.size() < 2) continue;
        const size_t end = rest.find(rest[1], 2);
        if (end != rest.npos) return rest.substr(2, end - 2);
    }
    return {};
}

static std::vector<double> NumbersIn(std::string_view text) {
    std::istringstream in{std::string(text)};
    std::vector<double> numbers;
    for (double number; in >> number;) {
        numbers.push_back(number);
        if (in.peek() == ',') in.get();
    }
    return numbers;
}

// Pixels for each unit of the screen, as tools/archive reads it.
static double DensityOf(std::string_view svg) {
    const auto density = NumbersIn(AttributeOf(svg, "data-density"));
    return density.empty() ? 2 : density[0];
}

// Draws the file with the program that the build uses. `size` is its argument for the size.
static Bitmap DrawSvg(std::string_view svg, const std::string& size) {
    const auto png = OutputOf({"rsvg-convert", "--unlimited", "--keep-aspect-ratio", size}, AsBytes(svg));
    if (!png) throw FormatError("it can't be drawn");
    return Bitmap::Decode(*png);
}

// Returns the share of the drawing that lies beside the page, from 0 to 1.
static double ShareBesidePage(std::string_view svg) {
    const std::string_view view = AttributeOf(svg, "viewBox");
    auto page = NumbersIn(view);
    if (page.size() != 4) {
        page = {0, 0};
        for (const char* side : {"width", "height"}) {
            const auto length = NumbersIn(AttributeOf(svg, side));
            if (length.empty()) return 0;
            page.push_back(length[0]);
        }
    }
    const double width = page[2], height = page[3];
    const auto larger = Concat(page[0] - width, ' ', page[1] - height, ' ', 3 * width, ' ', 3 * height);
    // Draws the page with an empty one on each side.
    std::string surroundings(svg);
    if (view.empty()) {
        surroundings.insert(svg.find("<svg") + 4, Concat(" viewBox=\"", larger, '"'));
    } else {
        surroundings.replace(size_t(view.data() - svg.data()), view.size(), larger);
    }
    const Bitmap drawn = DrawSvg(surroundings, "--width=384");
    double onPage = 0, everywhere = 0;
    for (int y = 0; y < drawn.height; ++y) {
        for (int x = 0; x < drawn.width; ++x) {
            const int alpha = drawn.Row(y)[x].a;
            const bool isOnPage = x * 3 / drawn.width == 1 && y * 3 / drawn.height == 1;
            everywhere += alpha;
            if (isOnPage) onPage += alpha;
        }
    }
    return everywhere == 0 ? 0 : 1 - onPage / everywhere;
}

// Whether the file names a picture in another file.
static bool LinksToPicture(std::string_view svg) {
    constexpr std::string_view address = "href=";
    for (size_t image = svg.find("<image"); image != svg.npos; image = svg.find("<image", image + 1)) {
        const std::string_view element = svg.substr(image, svg.find('>', image) - image);
        const size_t at = element.find(address);
        if (at == element.npos) continue;
        const std::string_view target = element.substr(std::min(at + address.size() + 1, element.size()));
        if (!target.starts_with("data:") && !target.starts_with('#')) return true;
    }
    return false;
}

// ---- How a picture looks ----

namespace {

struct DrawnPicture {
    explicit DrawnPicture(const PictureFile& file);

    const PictureFile& file;
    double width = 0, height = 0;  // in units of the screen
    int pixelWidth = 0, pixelHeight = 0;
    // These are shares of the page, from 0 to 1.
    double extent = 0;  // of the drawing, in the direction in which it takes up more of the page
    double covered = 0;  // what isn't transparent
    double coveredMiddle = 0;  // the same, of a square in the middle that is half as wide
    double touchedEdge = 0;  // the longest part of an edge that the drawing touches
    // The means of each pixel's darkest and brightest colour. Both are 1 if everything is white, and 0 if
    // everything is black.
    double darkest = 0, brightest = 0;

    std::string_view Text() const { return AsChars(file.content); }
    std::string_view Border() const { return AttributeOf(Text(), "data-border"); }
    bool IsPortrait() const { return file.use == PictureUse::Portrait; }
    bool IsSvg() const { return file.ending == ".svg"; }
    bool IsEmpty() const { return extent == 0; }
    bool IsWhite() const { return darkest > 0.97; }
    bool IsBlack() const { return brightest < 0.03; }
    double PixelCount() const { return double(pixelWidth) * pixelHeight; }
    std::string Size() const { return Concat(std::round(width), " × ", std::round(height)); }

private:
    void Measure(const Bitmap& picture);
};

DrawnPicture::DrawnPicture(const PictureFile& file) : file(file) {
    constexpr int enoughPixels = 512;  // for each side
    const double density = IsSvg() ? DensityOf(Text()) : 2;
    Bitmap picture = IsSvg() ? DrawSvg(Text(), Concat("--zoom=", density)) : Bitmap::Decode(file.content);
    pixelWidth = picture.width;
    pixelHeight = picture.height;
    width = pixelWidth / density;
    height = pixelHeight / density;
    while (std::max(picture.width, picture.height) > enoughPixels) picture = picture.Half();
    Measure(picture);
}

void DrawnPicture::Measure(const Bitmap& picture) {
    constexpr int leastVisible = 8, mostlyOpaque = 128;  // of 255
    int left = picture.width, right = -1, top = picture.height, bottom = -1;
    double alpha = 0, opaqueCount = 0, opaqueInMiddle = 0;
    std::array<double, 4> touched{};  // how many pixels of the left, right, upper and lower edge
    for (int y = 0; y < picture.height; ++y) {
        for (int x = 0; x < picture.width; ++x) {
            const Color32 pixel = picture.Row(y)[x];
            alpha += pixel.a;
            darkest += std::min({pixel.r, pixel.g, pixel.b});
            brightest += std::max({pixel.r, pixel.g, pixel.b});
            if (pixel.a >= leastVisible) {
                left = std::min(left, x);
                right = std::max(right, x);
                top = std::min(top, y);
                bottom = y;
            }
            if (pixel.a < mostlyOpaque) continue;
            ++opaqueCount;
            const bool isInMiddle = std::abs(2 * x - picture.width) < picture.width / 2 &&
                std::abs(2 * y - picture.height) < picture.height / 2;
            opaqueInMiddle += isInMiddle;
            touched[0] += x == 0;
            touched[1] += x == picture.width - 1;
            touched[2] += y == 0;
            touched[3] += y == picture.height - 1;
        }
    }
    if (right < 0) return;
    darkest /= alpha;
    brightest /= alpha;
    extent = std::max(double(right - left + 1) / picture.width, double(bottom - top + 1) / picture.height);
    const double area = double(picture.width) * picture.height;
    covered = opaqueCount / area;
    coveredMiddle = opaqueInMiddle / (area / 4);
    touchedEdge = std::max(
        std::max(touched[0], touched[1]) / picture.height, std::max(touched[2], touched[3]) / picture.width);
}

}

// ---- Unlikely edits ----

static std::string Percent(double share) {
    return Concat(std::max(1., std::round(share * 100)), " %");
}

// Returns whether one number is at least `factor` times the other.
static bool DifferBy(double factor, double a, double b) {
    return std::max(a, b) >= factor * std::min(a, b);
}

// Finds what is unlikely about a picture, whatever it was before.
static std::string FindFaultAlone(const DrawnPicture& now) {
    if (now.IsEmpty()) return "nothing can be seen in this picture";
    if (now.IsSvg() && LinksToPicture(now.Text())) {
        return "a picture in it is only linked, so players don't see it. The drawing program can embed it";
    }
    // Drawing programs write these elements for texts in frames and for some gradients.
    for (const char* element : {"<foreignObject", "<flowRoot", "<meshgradient"}) {
        if (!now.IsSvg() || now.Text().find(element) == std::string_view::npos) continue;
        return "the game can't draw some texts or colours in it. The drawing program can convert them to paths";
    }
    if (now.file.use == PictureUse::Frame && now.coveredMiddle > 0.5) {
        return "this frame covers the player's face. Make its middle transparent";
    }
    if (now.IsPortrait() && DifferBy(1.1, now.width, now.height)) {
        return Concat("players see this picture as a square, but its page is ", now.Size(),
            ", so it is stretched. Make the page a square");
    }
    return "";
}

static std::string FindLostColors(const DrawnPicture& before, const DrawnPicture& now) {
    constexpr double nearlyWhite = 0.8;
    if (before.IsWhite() && now.darkest < nearlyWhite) {
        return "this picture was white, because the game gives it its colours. Draw it in white, too";
    }
    const bool hadColors = before.brightest > 0.2;
    if (hadColors && now.IsBlack()) return "everything in this picture has become black";
    return "";
}

static std::string FindWrongPage(const DrawnPicture& before, const DrawnPicture& now) {
    if (before.covered > 0.1 && now.covered == 0) return "this picture has become nearly transparent";
    const bool isSpeck = now.extent < 0.4 * before.extent && now.covered < 0.25 * before.covered;
    if (isSpeck) {
        return Concat("the drawing takes up only ", Percent(now.extent), " of the page, and before ",
            Percent(before.extent), ", so players see it small. Fit the page to the drawing");
    }
    constexpr double mostOfDrawing = 0.7;  // a circle that fills its page covers 0.79
    if (before.covered < mostOfDrawing && now.covered > 0.99) {
        return "this picture was partly transparent, and now it has a ground. Remove the ground";
    }
    if (before.covered > 0.99 && now.covered < 0.8 && !now.IsPortrait()) {
        return "this picture covered the whole page, and now a part of it is transparent";
    }
    if (DifferBy(1.25, before.width / before.height, now.width / now.height)) {
        return Concat("the page was ", before.Size(), " and is now ", now.Size(),
            ", so the picture may be stretched. Keep the proportions");
    }
    // Sceneries cover the whole page, and often go on beside it.
    const bool isScenery = now.covered > 0.95;
    const bool mayBeCut = now.IsSvg() && !isScenery && before.touchedEdge < 0.05 && now.touchedEdge > 0.15;
    if (mayBeCut && ShareBesidePage(now.Text()) > 0.1) {
        return "a part of the drawing lies beside the page, so players don't see it";
    }
    return "";
}

static std::string FindWrongSize(const DrawnPicture& before, const DrawnPicture& now) {
    const auto sizes = Concat("the page was ", before.Size(), " and is now ", now.Size());
    const bool isSmaller = now.width * 3 <= before.width && now.height * 3 <= before.height;
    const bool hasFewPixels = now.PixelCount() * 9 <= before.PixelCount();
    if (isSmaller && hasFewPixels && !now.IsPortrait()) {
        return Concat(sizes, ", so the picture is blurred. Give its <svg> element the old width and height");
    }
    if (before.Border().empty()) return "";
    // Without a border, the corners are stretched with the rest.
    if (now.Border().empty()) {
        return Concat(
            "its <svg> element has lost data-border=\"", before.Border(), "\", so the corners are stretched");
    }
    if (DifferBy(1.5, before.width, now.width) && now.Border() == before.Border()) {
        return Concat(sizes, ", but its data-border is still ", now.Border());
    }
    return "";
}

std::string FindUnlikelyEdit(const PictureFile* before, const PictureFile& now) {
    constexpr double manyPixels = 5'000'000;  // twice as many as in the game's largest pictures
    const DrawnPicture drawn(now);
    std::string fault = FindFaultAlone(drawn);
    double pixelsBefore = 0;
    if (before) {
        const DrawnPicture drawnBefore(*before);
        pixelsBefore = drawnBefore.PixelCount();
        for (auto* find : {FindLostColors, FindWrongPage, FindWrongSize}) {
            if (fault.empty() && !drawnBefore.IsEmpty()) fault = find(drawnBefore, drawn);
        }
    }
    const bool isLarge = drawn.PixelCount() > std::max(manyPixels, 4 * pixelsBefore);
    if (fault.empty() && isLarge && !drawn.IsPortrait()) {
        return Concat("this picture has ", drawn.pixelWidth, " × ", drawn.pixelHeight,
            " pixels, which makes the game slow. Make its page smaller");
    }
    return fault;
}

// ---- All pictures ----

namespace {

struct EditedPicture {
    std::string name;  // its path in the folder `content`
    PictureFile file;
    std::string message;
};

// The folder `content`, as it is and as it was.
class PictureFolder {
public:
    PictureFolder(const fs::path& content, const fs::path& accepted)
        : _content(content), _accepted(accepted) {}

    std::vector<std::string> FindUnlikely() {
        auto edited = FindEdited();
        if (edited.empty()) return {};
        Judge(FindOwnEdits(edited));
        std::vector<std::string> messages;
        for (auto& picture : edited) {
            if (!picture.message.empty()) {
                messages.push_back(Concat("content/", picture.name, ": ", picture.message));
            }
            Accept(picture);
        }
        return messages;
    }

private:
    static bool IsPicture(const fs::path& file) {
        static constexpr std::array<std::string_view, 6> endings{
            ".svg", ".png", ".jpg", ".jpeg", ".gif", ".webp"};
        return std::ranges::count(endings, file.extension().string()) > 0;
    }
    static PictureUse UseOf(const fs::path& name) {
        if (name.string().starts_with("archives/dlc/frames/")) return PictureUse::Frame;
        const bool isPortrait =
            name.parent_path() == "server/pictures" && !name.filename().string().starts_with("glossary-");
        return isPortrait ? PictureUse::Portrait : PictureUse::Any;
    }

    std::vector<EditedPicture> FindEdited() const {
        std::vector<EditedPicture> edited;
        for (const char* folder : {"archives", "server/pictures"}) {
            for (auto& entry : fs::recursive_directory_iterator(_content / folder)) {
                if (!IsPicture(entry) || IsHiddenOrBackup(entry)) continue;
                const fs::path name = fs::relative(entry, _content);
                auto now = ReadFile(entry);
                if (!now || now == ReadFile(_accepted / name)) continue;
                edited.push_back({name, {name.extension(), std::move(*now), UseOf(name)}, ""});
            }
        }
        return edited;
    }

    // Leaves out pictures that an update has changed. These are the same as the committed ones.
    std::vector<EditedPicture*> FindOwnEdits(std::vector<EditedPicture>& edited) const {
        // At the first build, there are no copies yet. Then it only looks at pictures that git knows.
        const bool hasCopies = fs::exists(_accepted);
        const char* newFiles = hasCopies ? "--untracked-files=all" : "--untracked-files=no";
        const auto status = OutputOf({"git", "-C", _content, "status", "--porcelain", "-z", newFiles, "."});
        std::vector<Text> uncommitted;
        if (status) uncommitted = Split(AsChars(*status), std::string_view("\0", 1));
        std::vector<EditedPicture*> ownEdits;
        for (auto& picture : edited) {
            const std::string path = Concat("content/", picture.name);
            const bool isUncommitted =
                std::ranges::any_of(uncommitted, [&](auto& file) { return file.View().ends_with(path); });
            if (status ? isUncommitted : hasCopies) ownEdits.push_back(&picture);
        }
        return ownEdits;
    }

    void Accept(const EditedPicture& picture) const {
        const fs::path copy = _accepted / picture.name;
        fs::create_directories(copy.parent_path());
        const std::string_view content = AsChars(picture.file.content);
        std::ofstream(copy, std::ios::binary).write(content.data(), std::streamsize(content.size()));
    }

    // Sets the messages of the pictures.
    void Judge(const std::vector<EditedPicture*>& pictures) const {
        std::atomic<size_t> next = 0;
        auto lookAtSome = [&] {
            for (size_t i = next++; i < pictures.size(); i = next++) {
                auto& [name, file, message] = *pictures[i];
                try {
                    message = FindUnseen(name);
                    if (!message.empty()) continue;
                    const auto before = FindVersionBefore(name);
                    message = FindUnlikelyEdit(before ? &*before : nullptr, file);
                } catch (const std::exception&) {
                    // The copy is broken, for example after a power cut. A new one replaces it.
                }
            }
        };
        const size_t threadCount = std::min<size_t>(pictures.size(), std::thread::hardware_concurrency());
        std::vector<std::jthread> threads;
        for (size_t i = 0; i < threadCount; ++i) threads.emplace_back(lookAtSome);
    }

    // Tells why players see another picture instead of this one.
    std::string FindUnseen(const fs::path& name) const {
        const fs::path folder = _content / name.parent_path();
        if (name.extension() != ".svg") {
            if (name.string().starts_with("server/")) {
                return "players only see the SVG files in this folder. Embed the picture in one";
            }
            const auto drawing = name.stem().string() + ".svg";
            if (fs::exists(folder / drawing)) {
                return Concat("players see ", drawing, " instead. Delete one of these two files");
            }
        }
        // Browsers and file managers name copies "gems (1).svg" or "gems - Copy.svg".
        const std::string stem = name.stem();
        const size_t addition = stem.find_first_of(" (");
        const size_t rest = stem.find_first_not_of(' ', addition);
        const bool isCopy = rest != stem.npos && (std::ispunct(stem[rest]) || std::isdigit(stem[rest]));
        const auto original = stem.substr(0, addition) + name.extension().string();
        if (isCopy && fs::exists(folder / original)) {
            return Concat(
                "players see ", original, " instead. Give this file that name if it is the new version");
        }
        return "";
    }

    // Returns nullopt if the picture is new. A photo can have replaced a drawing.
    std::optional<PictureFile> FindVersionBefore(const fs::path& name) const {
        for (const std::string& ending : {name.extension().string(), std::string(".svg")}) {
            const fs::path old = fs::path(name).replace_extension(ending);
            auto version = ReadFile(_accepted / old);
            if (!version) version = CommittedVersion(_content / old);
            if (version) return PictureFile{ending, std::move(*version), UseOf(name)};
        }
        return std::nullopt;
    }

    const fs::path _content, _accepted;
};

}

std::vector<std::string> FindUnlikelyPictures(const fs::path& content, const fs::path& accepted) {
    return PictureFolder(content, accepted).FindUnlikely();
}

}
