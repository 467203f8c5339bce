#include "game/Program.h"

#include <cstdio>
#include <string_view>

#include "engine/data/Log.h"
#include "engine/data/Numbers.h"
#include "engine/picture/Picture.h"
#include "engine/time/Clocks.h"
#include "game/Game.h"

namespace {

constexpr const char* usage = R"(golf [option value]...
  --server HOST:PORT    play on this game server
  --files URL           take configuration and content files from there
  --trust FILE          trust the root certificate in this PEM file too
  --data FOLDER         keep the player's files there
  --size WIDTHxHEIGHT   size of the screen in pixels
  --picture FILE.png    draw without a window, save the last picture and end
  --seconds NUMBER      end after so long
  --course NAME         play this hole alone, without a server: forest_practice
  --copies NUMBER       so many balls repeat each shot there, a little otherwise
)";

struct CommandLine {
    Game::Options game;
    std::string picture;
    double seconds = 0;  // 0: until the player quits
};

bool ReadSize(std::string_view text, Game::Options& game) {
    size_t cross = text.find('x');
    if (cross == std::string_view::npos) return false;
    std::optional<int> width = Numbers::ParseInt(text.substr(0, cross)), height = Numbers::ParseInt(text.substr(cross + 1));
    game.width = width.value_or(0);
    game.height = height.value_or(0);
    return game.width > 0 && game.height > 0;
}

bool Read(int count, char** words, CommandLine& line) {
    for (int i = 1; i < count; i += 2) {
        std::string_view option = words[i];
        if (i + 1 == count) return false;
        std::string value = words[i + 1];
        if (option == "--server")
            line.game.server = value;
        else if (option == "--files")
            line.game.files = value;
        else if (option == "--trust")
            line.game.trustedRoot = value;
        else if (option == "--data")
            line.game.playerFolder = value;
        else if (option == "--course")
            line.game.course = value;
        else if (option == "--copies")
            line.game.copies = Numbers::ParseInt(value).value_or(0);
        else if (option == "--picture")
            line.picture = value;
        else if (option == "--seconds")
            line.seconds = Numbers::ParseFraction(value).value_or(0);
        else if (option != "--size" || !ReadSize(value, line.game))
            return false;
    }
    return true;
}

int Play(const CommandLine& line, const std::function<void()>& begun) {
    Game game(line.game);
    if (begun) begun();
    double end = line.seconds > 0 ? RealTime::Now() + line.seconds : 0;
    while (game.RunFrame() && (end == 0 || RealTime::Now() < end)) {
    }
    return line.picture.empty() || Picture::Capture(line.picture) ? 0 : 1;
}

}  // namespace

int RunProgram(int count, char** words, const std::function<void()>& begun) {
    CommandLine line;
    if (!Read(count, words, line)) {
        std::fputs(usage, stderr);
        return 2;
    }
    if (!line.picture.empty()) {
        line.game.show = Game::Show::Offscreen;
        if (line.seconds <= 0) line.seconds = 5;
    }

    try {
        return Play(line, begun);
    } catch (const std::exception& fault) {
        std::fprintf(stderr, "golf: %s\n", fault.what());
        return 1;
    }
}
