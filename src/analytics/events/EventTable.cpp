/*
 * Holds the catalogue of reportable events, and checks and writes events by it. Small makers such
 * as OfText and Number build field descriptions, Optional and Personal adjust them, and MakeAll
 * gathers them into one list that is built once and then only read. A caller gets a table from
 * Find and uses it to check an event with FaultsOf, to turn it into text with Write, or to strip
 * such text with WithoutPersonalFields. Checking and writing are separate steps: Write drops what
 * the table doesn't know and reports nothing, so faults show up only through FaultsOf.
 */
#include "analytics/events/EventTable.h"

#include <algorithm>

#include "engine/data/Utf8.h"

namespace {

using Field = EventTable::Field;
using enum EventTable::Field::Kind;

// Leaves the other members at their defaults, so the field is a required Text. OfText("country",
// 10) takes up to 10 units, and the eleventh is a fault.
Field OfText(std::string_view key, size_t longest) {
    return {.key = key, .longest = longest};
}
// `longest` stays 0 here and in the makers below, which turns the length check in FaultsOf off for
// them.
Field Number(std::string_view key) {
    return {.key = key, .kind = Whole};
}
Field Decimal(std::string_view key) {
    return {.key = key, .kind = Fraction};
}
Field Flag(std::string_view key) {
    return {.key = key, .kind = Switch};
}
Field Many(std::string_view key) {
    return {.key = key, .kind = List};
}
// Works on its own copy and hands it back, so it can be nested with Personal in either order
// around a maker. Besides allowing the field to be absent, it decides what WithoutPersonalFields
// does: an optional personal field is removed, a required one is emptied.
Field Optional(Field field) {
    field.isRequired = false;
    return field;
}
Field Personal(Field field) {
    field.isPersonal = true;
    return field;
}

// Shared by the tables of all promotion clicks, so a change here changes every one of them.
// AdReports::OnPromotionEvent copies values by this list: the three optional action fields are
// left out when empty, while the other five are written even then.
std::vector<Field> PromotionClick() {
    return {Optional(OfText("action_id", 50)),
            Optional(OfText("action_target", 256)),
            Optional(OfText("action_type", 50)),
            OfText("family_id", 256),
            OfText("generation_type", 50),
            OfText("interaction_type", 50),
            OfText("offer_id", 256),
            OfText("sub_family_id", 256)};
}
// The same as a click without the action fields and `interaction_type`, as nothing was pressed.
std::vector<Field> PromotionImpression() {
    return {OfText("family_id", 256), OfText("generation_type", 50), OfText("offer_id", 256), OfText("sub_family_id", 256)};
}

/// The steps of an ad, each with what it knows.
std::vector<Field> AdStep() {
    // Serves both funnels, for rewarded videos and for interstitials and banners. Only the
    // request, mediator, step and `tech_version` must be there; the rest depends on how far the ad
    // got.
    return {OfText("request_id", 256),
            OfText("mediator", 50),
            OfText("step", 50),
            Optional(OfText("placement_name", 256)),
            Optional(OfText("ad_unit_id", 256)),
            Optional(OfText("network", 256)),
            Optional(OfText("failure_reason", 256)),
            Optional(OfText("reward_product", 256)),
            Optional(Number("reward_amount")),
            Optional(OfText("type", 50)),
            OfText("tech_version", 50)};
}

// Each entry is a type followed by its fields. The order of the fields is the order of the written
// text, while the order of the entries has no effect on the result of Find. A type must appear
// once, because Find stops at the first match. Types and keys are kept as string views, so they
// have to be literals or other text that lives as long as the program.
std::vector<EventTable> MakeAll() {
    return {
        // Who plays, on what
        {"client_init",
         {Personal(Optional(Flag("advertising_tracking_enabled"))),
          OfText("bundle_id", 256),
          Optional(OfText("client_game_version", 50)),
          OfText("client_module_version", 50),
          Optional(OfText("country", 10)),
          Optional(OfText("device_architecture", 50)),
          Optional(Decimal("device_display_height")),
          Optional(Decimal("device_display_width")),
          Personal(OfText("device_id", 256)),
          Optional(OfText("device_language", 50)),
          Optional(OfText("device_name", 256)),
          Optional(Number("device_nr_cores")),
          Optional(Number("device_ram")),
          Optional(OfText("device_type", 256)),
          Optional(OfText("display_name", 256)),
          Optional(OfText("dob", 10)),
          Personal(Optional(OfText("email", 256))),
          Personal(Optional(OfText("facebook_id", 256))),
          Personal(Optional(OfText("facebook_id_for_business", 256))),
          Optional(OfText("gender", 10)),
          Personal(Optional(OfText("google_gamer_id", 256))),
          Personal(Optional(OfText("google_plus_id", 256))),
          Optional(Many("installed_apps")),
          Optional(OfText("corvalen_id", 256)),
          Optional(OfText("notification_id", 256)),
          Optional(Flag("notifications_enabled")),
          Optional(OfText("os_version", 50)),
          OfText("platform", 50),
          Optional(OfText("push_token", 256)),
          OfText("timezone", 50),
          Optional(OfText("vendor_id", 256))}},
        {"ua_tracker",
         {OfText("ad_group", 256), Personal(OfText("ad_id", 256)), OfText("campaign", 256), OfText("click_label", 256),
          OfText("creative", 256), Personal(OfText("device_id", 256)), OfText("network", 256), OfText("tracker_name", 256),
          OfText("tracker_token", 256)}},
        {"received_local_notification", {OfText("notification_id", 256), Number("seconds_prior")}},
        {"pre_idfa_popup", {Optional(OfText("click_result", 50)), OfText("context", 50)}},
        {"idfa_native_popup", {Optional(OfText("click_result", 50)), OfText("context", 50)}},
        {"privacy_policy_consent", {Optional(OfText("click_result", 50)), OfText("context", 256), OfText("step", 50)}},

        // Play
        {"match_making_result",
         {Number("duration"), OfText("game_mode", 50), Number("game_tier"), Flag("is_challenge"), Optional(OfText("match_id", 256)),
          OfText("placement", 256), Number("player_level"), OfText("result", 50), Optional(OfText("room_id", 256)),
          Optional(Number("trophy_level_player"))}},
        {"client_match",
         {Many("clubs_levels"), Many("clubs_used"), Number("effect_used"), OfText("match_id", 256), Optional(Many("mirrored_holes")),
          Number("rtt_avg"), Number("trail_used"), Flag("udp")}},
        {"shootout", {Decimal("distance"), OfText("hole_id", 50), OfText("match_id", 256), Number("result")}},
        {"tutorial", {Optional(OfText("extra_data", 50)), OfText("result", 50), OfText("tutorial_step", 50)}},

        // What the player gets and buys
        {"achievement", {OfText("achievement_id", 50), OfText("action", 50), Number("reward_amount"), OfText("reward_type", 50)}},
        {"season_rank_up", {Number("current_rank"), Number("season_id")}},
        {"starter_kit_activation", {Number("activations_count"), OfText("starter_kit_name", 50)}},
        {"character_customisation", {OfText("category", 50), Number("duration"), OfText("placement", 256)}},
        {"chest", {Many("chest_items"), OfText("chest_type", 50), OfText("placement", 256)}},
        {"free_coins_collected", {Number("coins"), OfText("placement", 256)}},
        {"free_items",
         {OfText("free_chest_status", 50), Optional(Number("free_coins_amount")), OfText("free_coins_status", 50), OfText("placement", 256),
          OfText("progressive_ad_1_status", 50), OfText("progressive_ad_2_status", 50), OfText("progressive_ad_3_status", 50),
          OfText("progressive_ad_4_status", 50)}},
        {"piggy_bank_fill", {Number("piggy_bank_level")}},
        {"piggy_bank_open", {Number("piggy_bank_level"), OfText("placement", 50)}},
        {"piggy_bank_show", {Number("piggy_bank_level")}},
        {"shop_visit",
         {Many("deals_items"), Many("deals_purchases"), Number("duration"), OfText("placement", 256), OfText("section_entry", 50),
          OfText("shop_button_placement", 50), OfText("shop_button_status", 50), Optional(Many("virtual_purchase_event_ids"))}},

        // Ads and offers
        {"video_ads",
         {OfText("placement", 256), OfText("popup_action", 50), Optional(Decimal("progressive_reward")), Optional(OfText("result", 50))}},
        {"video_ad_funnel", AdStep()},
        {"interstitial_banner_funnel", AdStep()},
        {"offer",
         {OfText("offer_id", 50), OfText("placement", 256), Flag("purchased"), OfText("result", 50), Optional(Number("time_left")),
          Flag("timed")}},
        {"prize_redeemed", {OfText("prize_id", 50), OfText("prize_reason", 50), Optional(Decimal("time_left"))}},
        {"promo_outofcoins_click", PromotionClick()},
        {"promo_outofcoins_impression", PromotionImpression()},
        {"promo_shopofferssection_click", PromotionClick()},
        {"promo_shopofferssection_impression", PromotionImpression()},
        {"promo_shoppagepopup_click", PromotionClick()},
        {"promo_shoppagepopup_impression", PromotionImpression()},
        {"promo_shoppomsection_click", PromotionClick()},
        {"promo_shoppomsection_impression", PromotionImpression()},
        {"promo_startpagepopup_click", PromotionClick()},
        {"promo_startpagepopup_impression", PromotionImpression()},

        // Friends
        {"facebook_details", {Number("friends_count")}},
        {"facebook_login", {OfText("placement", 256)}},
        {"friends_status_notifications", {OfText("action_friends_notification", 50), OfText("notification_type", 50)}},
        {"gift_action",
         {OfText("action", 50), Optional(Number("count_fake_player")), Number("count_prev_inbox"), Number("count_prev_inbox_fake_player"),
          Optional(Number("friends_count")), Optional(OfText("gift_type", 50)), OfText("placement", 256), Optional(Number("total_coins"))}},
        {"incentivization", {OfText("placement", 256), OfText("result", 50), OfText("type", 50)}},
        {"invite_accepted", {Number("friends_count"), Number("reward_amount"), OfText("reward_type", 50)}},
        {"invite_sent", {Optional(Number("friends_count")), OfText("placement", 256), OfText("type", 50)}},
        {"room_invite",
         {OfText("action", 50), Optional(Flag("is_automatic_action")), Optional(Flag("is_postponed")), Optional(OfText("placement", 256)),
          Optional(OfText("receiver_status", 50)), Optional(OfText("room_id", 256)), OfText("type", 50)}},
    };
}

// Tells whether a value may stand in a field of this kind. Whole is strict, whereas Fraction takes
// both sorts of number.
bool Fits(const Json& value, Field::Kind kind) {
    switch (kind) {
        // Null passes for a text, but not for a number, switch or list.
        case Text: return value.IsText() || value.IsNull();
        case Whole: return value.GetKind() == Json::Kind::Whole;
        case Fraction: return value.IsNumber();  // a whole one is written without decimals
        case Switch: return value.GetKind() == Json::Kind::Switch;
        case List: return value.IsList();
    }
    // Reached only with a value outside the enum, since each of the five kinds returns above.
    return false;
}

// Write and WithoutPersonalFields share this form, so an event looks the same whether or not it
// was stripped. With `plainWholeFractions` a reward of 3.0 is written as 3 and may be read back as
// a whole number, which is why Fits accepts one for a Fraction.
constexpr JsonForm plain{.ascii = true, .plainWholeFractions = true};

}  // namespace

// The list is made on the first call and never changed afterwards, so the returned pointer stays
// valid while the program runs and callers don't own it. The search goes through the types one by
// one and needs an exact match, including case.
const EventTable* EventTable::Find(std::string_view type) {
    static const std::vector<EventTable> all = MakeAll();
    const auto found = std::ranges::find(all, type, &EventTable::type);
    return found == all.end() ? nullptr : &*found;
}

// Gathers all faults instead of stopping at the first; an empty result means that the event fits
// its table. The first loop goes from the table to the event and finds what is missing or wrong,
// the second goes the other way and finds what is too much.
std::vector<std::string> EventTable::FaultsOf(const Json& event) const {
    std::vector<std::string> faults;
    for (const Field& field : fields) {
        const std::string name(field.key);
        const Json* value = event.Find(field.key);
        if (!value && field.isRequired) faults.push_back("Field " + name + " is required but wasn't set");
        // Without a value there is nothing to check further, whether its absence was a fault or
        // not.
        if (!value) continue;
        if (!Fits(*value, field.kind)) faults.push_back("Field " + name + " is of another kind");
        // The length is counted in 16-bit units rather than bytes: "é" has two bytes in UTF-8 but
        // counts as one, and an emoji of four bytes counts as two. A text of exactly `longest`
        // units still fits.
        if (field.longest && Utf8::UnitLength(value->AsText()) > field.longest)
            faults.push_back("Field " + name + " is too big, maximum size is " + std::to_string(field.longest));
    }
    // The loop above never sees a member whose key the table lacks, such as a misspelt one, so
    // these need a pass of their own.
    for (const Json::Member& member : event.Members())
        if (std::ranges::find(fields, member.name, &Field::key) == fields.end()) faults.push_back("Field " + member.name + " isn't known");
    return faults;
}

// Copies the values in table order into a new object. Members unknown to the table are dropped,
// and absent fields stay absent even if they are required.
std::string EventTable::Write(const Json& event) const {
    Json ordered = Json::Object();
    for (const Field& field : fields)
        if (const Json* value = event.Find(field.key)) ordered.Set(field.key, *value);
    return ordered.Write(plain);
}

// Lets a caller find out whether WithoutPersonalFields has anything to do for this type. Among the
// tables above, only `client_init` and `ua_tracker` have such fields.
bool EventTable::HasPersonalFields() const {
    return std::ranges::any_of(fields, &Field::isPersonal);
}

// Takes text as Write makes it and returns text in the same form. In a `client_init` event,
// `device_id` becomes an empty text while `email` disappears.
std::string EventTable::WithoutPersonalFields(const std::string& event) const {
    // Text that can't be parsed counts as an event without members, so the result is then an empty
    // object rather than the unreadable input.
    Json kept = Json::Parse(event).value_or(Json::Object());
    for (const Field& field : fields) {
        // A personal field that the event lacks is skipped, so that stripping never adds a key.
        if (!field.isPersonal || !kept.Has(field.key)) continue;
        // A required key must stay, or FaultsOf would call it missing. The empty text fits because
        // every required personal field in the tables is a Text; one of another kind would need
        // another empty value here.
        if (field.isRequired)
            kept.Set(field.key, "");
        else
            kept.Remove(field.key);
    }
    return kept.Write(plain);
}
