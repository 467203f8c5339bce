// Photographs a hole for those who make courses: photograph_hole [<width>x<height>] <folder for the pictures> <hole> [<x> <z> <heading>]...
//
// As its player sees it from the tee, on the way and before the cup, and from above; or from behind a ball at the places that are named.
// On a usual phone, or on a screen of the size given.
//
// Or as a postcard, from <x> <y> <z> towards another place, with nothing of the game over it:
//     photograph_hole <width>x<height> <picture.jpg> <hole> from <x> <y> <z> to <x> <y> <z>
#include <cmath>
#include <cstdio>

#include "Range.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Picture.h"
#include "engine/storage/Files.h"
#include "gameplay/course/Hole.h"
#include "matchview/camera/CameraManager.h"
#include "matchview/camera/CameraPath.h"
#include "ui/screens/UIManager.h"

namespace {

class Photographer {
public:
    struct Size {
        int width = 0, height = 0;
    };

    Photographer(Size size, const std::string& folder, const std::string& hole)
        : path(folder + "/" + hole),
          range(hole, 1.0f / 15,
                {.show = Game::Show::Offscreen, .width = size.width, .height = size.height}) {  // few pictures are made for nothing
        Picture::SetDetail(PictureDetail::Smooth);                                              // as in a window
        constexpr float flightOfCamera = 3;
        range.Pass(flightOfCamera);
    }

    /// The same, wherever that is.
    void Play(const std::string& name, float x, float z, float heading) {
        const float turn = heading * Scalar::degreesToRadians;
        Play(name, {x, Way().Waypoints[0]->Object().Position().y, z}, {std::sin(turn), 0, std::cos(turn)});
    }

    /// From behind a ball that lies there.
    void Play(const std::string& name, const Vector3& place, const Vector3& ahead) {
        Range::PlaceBall(place);
        CameraManager& camera = *CameraManager::Instance();
        camera.Rotator->Object().SetForward({ahead.x, 0, ahead.z});
        camera.SnapInstantly();
        range.Pass(0.5f);
        Keep(name);
    }

    void PlayAll() {
        Keep("1_tee");
        const size_t cup = Way().Waypoints.size() - 1, middle = cup / 2;
        const auto at = [&](size_t node) { return Way().Waypoints[node]->Object().Position(); };
        Play("2_way", at(middle), at(middle + 1) - at(middle));
        Play("3_green", at(cup - 1), at(cup) - at(cup - 1));
        LookDown(at(0), at(cup));
    }

    /// The screen is larger than the postcard by `postcardDetail`: that makes the edges smooth.
    static constexpr int postcardDetail = 2;
    void MakePostcard(const std::string& file, const Vector3& from, const Vector3& to) {
        CameraManager& manager = *CameraManager::Instance();
        manager.SetEnabled(false);
        UIManager::Instance->Object().SetActive(false);
        Camera& camera = *manager.MainCamera;
        camera.fieldOfView = 42;  // less than in play: far things are large
        camera.Object().SetPosition(from);
        camera.Object().SetForward(to - from);
        range.Pass(0.5f);
        if (!Files::Write(file, Reduced(Picture::Capture()).ToJpeg(88))) throw std::runtime_error("can't write " + file);
    }

private:
    static Image Reduced(const Image& large) {
        constexpr int part = postcardDetail * postcardDetail;
        Image result(large.width / postcardDetail, large.height / postcardDetail);
        for (int y = 0; y < result.height; y++)
            for (int x = 0; x < result.width; x++) {
                int r = 0, g = 0, b = 0;
                for (int i = 0; i < part; i++) {
                    const Color32& from = large.At(x * postcardDetail + i % postcardDetail, y * postcardDetail + i / postcardDetail);
                    r += from.r;
                    g += from.g;
                    b += from.b;
                }
                result.At(x, y) = {uint8_t(r / part), uint8_t(g / part), uint8_t(b / part), 255};
            }
        return result;
    }

    const CameraPath& Way() { return *range.TheWorld().FindFirst<CameraPath>(); }
    void Keep(const std::string& name) { Picture::Capture(path + "_" + name + ".png"); }

    /// From as high as it takes to see all of the way.
    void LookDown(const Vector3& tee, const Vector3& cup) {
        CameraManager& manager = *CameraManager::Instance();
        SceneObject& camera = manager.MainCamera->Object();
        manager.SetEnabled(false);
        const Vector3 way = cup - tee, seen{(tee.x + cup.x) / 2, 0, (tee.z + cup.z) / 2};
        const float height = 12 + way.Length() * 0.85f;
        camera.SetPosition(seen + Vector3::up * height - way.Normalized() * (height * 0.35f));
        camera.SetForward(seen - camera.Position());
        range.Pass(0.1f);
        Keep("4_above");
    }

    std::string path;
    Range range;
};

}  // namespace

/// The words from the size on.
void MakePostcard(Photographer::Size size, char** words) {
    const auto place = [&](int first) { return Vector3{ToNumber(words[first]), ToNumber(words[first + 1]), ToNumber(words[first + 2])}; };
    size.width *= Photographer::postcardDetail;
    size.height *= Photographer::postcardDetail;
    Photographer(size, ".", words[2]).MakePostcard(words[1], place(4), place(8));
}

int main(int count, char** words) {
    Photographer::Size size;
    if (count > 1 && std::sscanf(words[1], "%dx%d", &size.width, &size.height) == 2) {
        ++words;
        --count;
    }
    const bool isPostcard = count == 11 && size.width > 0 && words[3] == std::string("from") && words[7] == std::string("to");
    if (!isPostcard && (count < 3 || count % 3)) {
        std::fputs(
            "photograph_hole [<width>x<height>] <folder for the pictures> <hole> [<x> <z> <heading>]...\n"
            "photograph_hole <width>x<height> <picture.jpg> <hole> from <x> <y> <z> to <x> <y> <z>\n",
            stderr);
        return 2;
    }
    try {
        if (isPostcard) {
            MakePostcard(size, words);
            return 0;
        }
        Photographer photographer(size, words[1], words[2]);
        if (count == 3) photographer.PlayAll();
        for (int i = 3; i < count; i += 3)
            photographer.Play("at_" + std::to_string(i / 3), ToNumber(words[i]), ToNumber(words[i + 1]), ToNumber(words[i + 2]));
    } catch (const std::exception& fault) {
        std::fprintf(stderr, "photograph_hole: %s\n", fault.what());
        return 1;
    }
    return 0;
}
