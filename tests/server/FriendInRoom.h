#pragma once

#include "server/PlayedMatch.h"
#include "server/people/Cast.h"

/// Somebody whom the social network knows, and what he does in rooms.
class FriendInRoom final : public PlayedMatch {
public:
    using PlayedMatch::PlayedMatch;
    using Status = golf::room_status_changed;

    const std::string& Name() const { return Stored().Id(); }
    /// What the room was like when he last heard of it.
    const Status* Room() const {
        const golf::req* last = Last(golf::req::room_status_changed);
        return last ? &*last->room_status_changed_data : nullptr;
    }
    bool Is(Status::status_enum status) const { return Room() && Room()->room_status == status; }
    golf::room_response::result_enum LastAnswer() const {
        const golf::req* last = Last(golf::req::room_response);
        return last ? last->room_response_data->result : golf::room_response::result_enum{};
    }

    /// The game starts in full, and asks who the friends are.
    void StartGame() {
        StartAnew();
        Send(Message(golf::req::get_friend_request));
    }
    void Open() {
        golf::req message = Message(golf::req::room_create);
        message.room_create_data.Make();
        Send(message);
        Tick(0);
        room = Last(golf::req::room_response)->room_response_data->room_pid;
    }
    void Invite(const std::string& userId) {
        golf::req message = Message(golf::req::room_invite_request);
        message.room_invite_request_data = golf::room_invite_request{
            .host_id = Name(), .room_pid = room, .friend_id = userId, .sender_id = Name(), .type = golf::room_invite_request::challenge};
        Send(message);
    }
    /// Five of the server's own people, with whom the room is full.
    void InviteCast(PracticeServer& server) {
        std::vector<std::string> all;
        server.Run([&] { all = Friends::IdsOf(server, Stored()); });
        for (int free = 5; const std::string& one : all)
            if (free > 0 && Cast::Find(server.sheets, one) && Friends::CanBeChallenged(server, Stored(), one)) free--, Invite(one);
    }
    void Answer(const std::string& roomId, bool accept = true) {
        golf::req message = Message(golf::req::room_invite_response);
        message.room_invite_response_data = golf::room_invite_response{
            .accept = accept, .room_pid = roomId, .user_id = Name(), .type = golf::room_invite_response::challenge};
        Send(message);
        if (accept) room = roomId;
    }
    /// To the last invitation.
    void Come() { Answer(Last(golf::req::room_invite_request)->room_invite_request_data->room_pid); }
    void Leave() {
        golf::req message = Message(golf::req::room_leave);
        message.room_leave_data = golf::room_leave{.room_pid = room, .user_id = Name(), .reason = golf::room_leave::quit};
        Send(message);
    }
    void AskForMatch() {
        golf::req message = Message(golf::req::room_start_match_request);
        message.room_start_match_request_data = golf::room_start_match_request{.room_pid = room, .user_id = Name()};
        Send(message);
    }
    void AnswerStart(bool accept) {
        golf::req message = Message(golf::req::room_start_match_response);
        message.room_start_match_response_data = golf::room_start_match_response{.accept = accept};
        Send(message);
    }
    void Change(const std::function<void(Status&)>& wish) {
        golf::req message = Message(golf::req::room_status_changed);
        Status& status = message.room_status_changed_data.Make();
        status.room_pid = room;
        wish(status);
        Send(message);
    }

    std::string room;
};
