#pragma once

/// Makes the player somebody with friends of all kinds, "picture0" to "picture8", some of whom have sent something.
void MeetFriends();
