#include "server/people/Rooms.h"

#include "server/Exchange.h"

EXCHANGE(room_create) {
    server.rooms.Create(client, request.room_create_data.OrDefault());
}
EXCHANGE(room_invite_request) {
    server.rooms.Invite(client, request.room_invite_request_data.OrDefault());
}
EXCHANGE(room_invite_response) {
    server.rooms.Answer(client, request.room_invite_response_data.OrDefault());
}
EXCHANGE(room_leave) {
    server.rooms.Leave(client, request.room_leave_data.OrDefault().room_pid);
}
EXCHANGE(room_status_changed) {
    server.rooms.Change(client, request.room_status_changed_data.OrDefault());
}
EXCHANGE(room_start_match_request) {
    server.rooms.AskForMatch(client, request.room_start_match_request_data.OrDefault());
}
EXCHANGE(room_start_match_response) {
    server.rooms.AnswerStart(client, request.room_start_match_response_data.OrDefault());
}
EXCHANGE(room_chat_message) {
    server.rooms.Chat(client, request.room_chat_message_data.OrDefault());
}
