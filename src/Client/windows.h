// Every screen and window that the client may have open, as fields of the main controller. Each reads as null while it
// isn't there; whoever makes one puts it here:
//
//     gc.shop_ui = gc.ui_container.add<ShopUI>();
//     if (ShopUI* shop = gc.shop_ui) shop->close_shop();  // with its header
#pragma once

#include "engine/core/node.h"

struct Windows {
    // ---- Before the game ----
    Ref<class LoginUI> login_ui;
    Ref<class CharacterSelectUI> char_select_ui;
    Ref<class CharacterCreateUI> char_create_ui;
    Ref<class EmpireSelectUI> empire_ui;

    // ---- Made with the game screen, and again after each warp ----
    Ref<class WorldManager> world_manager;
    Ref<class GameHUD> game_hud;
    Ref<class InventoryUI> inventory_ui;
    Ref<class BeltUI> belt_ui;
    Ref<class SystemMenu> system_menu;
    Ref<class EquipmentUI> equipment_ui;
    Ref<class SkillTreeUI> skill_tree_ui;
    Ref<class SettingsUI> settings_ui;
    Ref<class CubeUI> cube_ui;
    Ref<class DragonSoulUI> dragon_soul_ui;
    Ref<class SashUI> sash_ui;
    Ref<class MobileControls> mobile_controls;

    // ---- Made when first needed ----
    Ref<class NPCDialogUI> npc_dialog_ui;
    Ref<class ShopUI> shop_ui;
    Ref<class CharacterStatusUI> character_status_ui;
    Ref<class PartyUI> party_ui;
    Ref<class ExchangeUI> exchange_ui;
    Ref<class GuildUI> guild_ui;
    Ref<class SafeboxUI> safebox_ui;
    Ref<class RefineUI> refine_ui;
    Ref<class MessengerUI> messenger_ui;
    Ref<class NotificationUI> notification_ui;
    Ref<class WhisperUI> whisper_ui;
    Ref<class QuestLogUI> quest_log_ui;
    Ref<class ShamanoUI> buff_npc_ui;
    Ref<class AzioniUI> azioni_ui;
    Ref<class AutoHuntUI> auto_hunt_ui;
    Ref<class AutoCaccia> auto_caccia;
    Ref<class SeguiBersaglio> segui_bersaglio;
    Ref<class RestartDialogUI> _riavvio_ui;
};
