#pragma once

/// How long things take in a match, in seconds. What a tier's sheet says about its matches comes on top.
struct RoundTimes {
    // Before
    double waitForPeople = 5, waitForFirstMatch = 2;  // then bots take the free places
    double showOpponents = 3;                         // the client fills its list of opponents one after the other
    double waitForReady = 30;
    double countdown = 3, shootoutCountdown = 4;

    // On the holes
    double suddenDeath = 30;
    double lastBall = 8;       // a ball that rolls when the time is up may roll on
    double afterHole = 1.5;    // the players look at the cup
    double waitForRecord = 5;  // a bot that has no shots to play is no longer waited for
    double toShootout = 7;     // the way there and the countdown; then its clock starts

    // People who go
    double silent = 6;    // without a ping
    double handOver = 3;  // then somebody else plays the bots
    double away = 30, minimized = 60;
    double afterReturn = 1;
};
