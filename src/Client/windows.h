// Every screen and window that the client may have open, as fields of the main controller. Each reads as null while it
// isn't there:
//
//     if (ShopUI* shop = gc.shop_ui) shop->close_shop();  // with its header
//     window(gc, gc.shop_ui).open_shop(goods);            // there, or made now: see made_windows.h
#pragma once

#include "engine/core/node.h"

struct Windows {
    // ---- Before the game ----
    Ref<class LoginUI> login_ui;
    Ref<class CharacterSelectUI> char_select_ui;
    Ref<class CharacterCreateUI> char_create_ui;
    Ref<class EmpireSelectUI> empire_ui;

    // ---- The game screen, anew with every map ----
    Ref<class GameHUD> game_hud;
    Ref<class MobileHUD> mobile_hud;  // over it, on a screen for fingers
    Ref<class InventoryUI> inventory_ui;

    // ---- Made when first needed ----
    Ref<class SystemMenu> system_menu;
    Ref<class SettingsUI> settings_ui;
    Ref<class NotificationUI> notification_ui;
    Ref<class CaptchaUI> captcha_ui;

    // The character and his companion
    Ref<class CharacterStatusUI> character_status_ui;
    Ref<class EquipmentUI> equipment_ui;
    Ref<class BeltUI> belt_ui;
    Ref<class SkillTreeUI> skill_tree_ui;
    Ref<class AzioniUI> azioni_ui;
    Ref<class EmoteMenuUI> emote_menu_ui;
    Ref<class ShamanoUI> buff_npc_ui;
    Ref<class CompanionNameUI> companion_name_ui;
    Ref<class AutoHuntUI> auto_hunt_ui;

    // Quests
    Ref<class NPCDialogUI> npc_dialog_ui;
    Ref<class QuestLetters> _lettere_quest;
    Ref<class QuestLogUI> quest_log_ui;
    Ref<class BiologUI> biolog_ui;

    // Trade
    Ref<class ExchangeUI> exchange_ui;
    Ref<class ShopUI> shop_ui;
    Ref<class CartelloMercatino> shop_signs;  // above the shops of players
    Ref<class OfflineShopUI> offline_shop_ui;
    Ref<class ShopSearchUI> shop_search_ui;
    Ref<class ShopBuilderUI> shop_builder_ui;
    Ref<class OwnShopUI> own_shop_ui;
    Ref<class ItemShopUI> item_shop_ui;

    // Storage
    Ref<class SafeboxUI> safebox_ui;
    Ref<class PasswordMagazzinoDialog> safebox_password_ui;
    Ref<class InventarioSpecialeUI> special_inventory_ui;
    Ref<class ChestDropUI> chest_ui;

    // Better items
    Ref<class RefineUI> refine_ui;
    Ref<class CubeUI> cube_ui;
    Ref<class SashUI> sash_ui;
    Ref<class DragonSoulUI> dragon_soul_ui;
    Ref<class SwitchbotUI> switchbot_ui;
    Ref<class Attr67UI> attr67_ui;

    // Other players
    Ref<class PartyUI> party_ui;
    Ref<class MessengerUI> messenger_ui;
    Ref<class WhisperUI> whisper_ui;
    Ref<class WeddingUI> wedding_ui;
    Ref<class GuildUI> guild_ui;
    Ref<class GuildRequestUI> guild_request_ui;
    Ref<class MarkListWindow> mark_list_ui;
    Ref<class NomeGildaDialog> guild_name_ui;

    // Maps, dungeons and events
    Ref<class MappaAreaUI> mappa_ui;
    Ref<class TrackUI> track_ui;
    Ref<class TimerDungeon> timer_dungeon;
    Ref<class KingdomWarUI> kingdom_war_ui;
    Ref<class MiniGameUI> catchking_ui;

    // ---- Over all windows ----
    Ref<class MobileControls> mobile_controls;
    Ref<class DuelOverlayUI> duel_overlay_ui;
    Ref<class RestartDialogUI> _riavvio_ui;
};
