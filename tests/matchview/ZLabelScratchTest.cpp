#include "PlayedHole.h"
#include "protocol/Match.h"
#include "gameplay/ball/BallLooks.h"
TEST(ZScratch, Labels) {
    PlayedHole hole(1000);
    const char* names[] = {"Yara", "Vera", "Jonas Freiherr von Grün", "Max", "Катерина"};
    for (int i = 0; i < 5; ++i) {
        golf::golf_player p; p.id = 10 + i; p.display_name = names[i]; p.start_position = i + 2;
        GolfPlayer& b = Match::Instance()->AddPlayer(p);
        b.MoveToSpawnPoint();
    }
    hole.RunFor(0.4);
    hole.Capture("z_labels0");
    hole.RunFor(0.4);
    hole.Capture("z_labels");
    for (const auto& b : Match::Instance()->GetPlayers()) printf("%s %f %f %f active %d\n", b->Nickname.c_str(), b->BallRigidbody().Position().x, b->BallRigidbody().Position().y, b->BallRigidbody().Position().z, b->Looks().BallGfxTransform->IsActive());
    hole.DrawBack(0.5f, 20);
    hole.LetGo();
    hole.RunFor(0.6);
    hole.Capture("z_flight");
}
