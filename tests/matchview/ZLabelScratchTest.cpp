#include "PlayedHole.h"
#include "gameplay/ball/BallLooks.h"
#include "engine/physics/Physics.h"
static int IdOf(const char* n) { ConfigurationFiles f; f.LoadBuiltIn(); ConfigurationParser::Initialize(f.GameConfig()); VersionMatrix::Rebuild(); ConfigurationHandlers h; h.InitializeHandlers(); return h.HolesConfigs->GetHoleConfigBySceneName(n)->ID; }
TEST(ZScratch, Shootout) {
    Files::SetGameFolder(ASSETS);
    PlayedHole hole(IdOf("forest_shootout"));
    Match::Instance()->ShootoutData = ShootoutInfo{.stakes = {1, 2}, .rankInfo = {{.PlayerId = 1}}};
    hole.RunFor(0.5);
    hole.Capture("z_shootout0");
    hole.DrawBack(0.72f, 0);
    hole.LetGo();
    hole.UntilRest();
    hole.RunFor(0.3);
    hole.Capture("z_shootout");
}
TEST(ZScratch, Sand) {
    Files::SetGameFolder(ASSETS);
    PlayedHole hole(IdOf("desert_oasis"));
    Ref<Collider> sand;
    for (Collider* c : World::Current().FindAll<Collider>()) if (c->Object().tag == "Sand") sand = c;
    Expect(bool(sand), "sand");
    Vector3 m = (sand->WorldBounds().min + sand->WorldBounds().max) * 0.5f;
    RayHit g = Physics::Raycast({m + Vector3(0, 5, 0), -Vector3::up}, 20, Layers::Mask("Ground"), Triggers::Ignore);
    hole.Player().MoveInstantly(g.point + Vector3(-2.2f, 1.2f, 0), true, true);
    hole.RunFor(0.3);
    hole.Player().OnShootFromNetwork({2.4f, 0, 0}, hole.Player().BallRigidbody().Position());
    for (int i = 0; i < 60 && !hole.Player().Ground().IsOn(TerrainType::Sand); i++) hole.RunFrame();
    hole.RunFor(0.12);
    hole.Capture("z_sand0");
    hole.UntilRest();
    hole.RunFor(0.8);
    printf("terrain %s kin %d\n", Name(hole.Player().Ground().TerrainType()).c_str(), hole.Player().BallRigidbody().IsKinematic());
    hole.DrawBack(0.6f, 0);
    hole.RunFor(0.3);
    hole.Capture("z_sand1");
    hole.LetGo();
    hole.RunFor(0.22);
    hole.Capture("z_sand2");
}
