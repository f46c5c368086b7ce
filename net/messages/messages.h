/*
 * Binds the message classes into one type list, so that a type number can be turned into an object
 * and an object back into its own class. LogicMessageGenerator creates an object from the list by
 * number; HandleMessage later goes through the same list with the object's MessageType() and
 * passes it on as its concrete class. A class that is not in the list can be neither created nor
 * dispatched this way, so a new message needs an entry here besides its header. Its type number
 * has to differ from the others, since the number alone picks the class.
 */
#pragma once

#include "net/messages/admin.h"
#include "net/messages/answers/account.h"
#include "net/messages/answers/boards.h"
#include "net/messages/answers/session.h"
#include "net/messages/answers/social.h"
#include "net/messages/answers/stars.h"
#include "net/messages/requests/alliance.h"
#include "net/messages/requests/login.h"
#include "net/messages/requests/progress.h"
#include "net/messages/requests/simulation.h"
#include "net/messages/requests/social.h"
#include "net/messages/requests/stars.h"

using LogicMessages = TypeList<
    LogicMessageKeepAlive, LogicMessageRequestLogin, LogicMessageRequestNewAccount, LogicMessageCreateAlliance,
    LogicMessageJoinAlliance, LogicMessageLeaveAlliance, LogicMessageValidateClientTurn, LogicMessageGlobalChat,
    LogicMessageReturnHome, LogicMessageSearchForRedStar, LogicMessageSendSolarSystemChatLine,
    LogicMessageVisitSolarSystem, LogicMessageClientRequestsDisconnect, LogicMessageChangePlayerName,
    LogicMessageAskForLeaderboards, LogicMessageMarkEventsAsRead, LogicMessageRespondToDiplomacyRequest,
    LogicMessageRequestDiplomacyContact, LogicMessageUpdateDevicePushNotificationToken, LogicMessageAskForAllianceInfo,
    LogicMessageAskForRecommendedAlliances, LogicMessageSendAllianceChatLine, LogicMessageClaimAchievement,
    LogicMessageDeleteEvent, LogicMessageRemoveDiplomacyContact, LogicMessageRequestCsv, LogicMessageAbandonStar,
    LogicMessageAskForPlayerInfo, LogicMessagePromoteOrDemoteAllianceMember, LogicMessageEditAlliance,
    LogicMessageBuyStoreItem, LogicMessageRespondToAllianceJoinRequest, LogicMessageBindGameCenterId,
    LogicMessageKickAllianceMember, LogicMessageSetLastAllianceStreamEntrySeen, LogicMessageConfirmOfflineReportSeen,
    LogicMessageAddCommand, LogicMessageAskForRecommendedDiplomacyPlayers, LogicMessageStartModuleUpgrade,
    LogicMessageBindGooglePlayId, LogicReportPlayerMessage, LogicMessageShareStarSystemView,
    LogicMessageLinkToDeviceWithCode, LogicMessageRequestNewLinkCode, LogicMessageFinishModuleUpgradeNow,
    LogicMessageConnectToGlobalChat, LogicMessageSendAllianceInboxMessage, LogicMessageAskForReplayData,
    LogicMessageShareReplay, LogicMessageBuyFreeCrystalShipmentsPack, LogicMessageUpgradeShipDesign,
    LogicMessageFinishShipDesignNow, LogicMessageSearchForWhiteStar, LogicMessageSendAllianceInvite,
    LogicMessageAcceptAllianceInvite, LogicMessageSendPing, LogicMessageSearchForAlliance,
    LogicMessageAskForWhiteStarStatus, LogicMessageCancelWhiteStarSearch, LogicMessageRemoveFutureCommand,
    LogicMessageAddFutureCommand, LogicMessageFutureCommandsForAllianceRequest, LogicMessageSetOptInToWhiteStar,
    LogicMessageClaimGoal, LogicMessageReplaceGoal, LogicMessageUnbindSteam, LogicMessageSearchForBlueStar,
    LogicMessageSetShipHotkey, LogicMessageCheckpoint, LogicMessageScheduleCommands, LogicMessageSolarSystemChatEntries,
    LogicMessageSolarSystemData, LogicMessageUpdateMissionState, LogicMessageLoginResult, LogicMessageGlobalChatEntries,
    LogicMessageFullPlayerUpdate, LogicMessageDisconnectForReason, LogicMessagePlayerLeaderboardsList,
    LogicMessageUpdateDiplomacyPlayerInfos, LogicMessageAllianceInfo, LogicMessageRecommendedAlliances,
    LogicMessageAllianceChatEntries, LogicMessageCsvFile, LogicMessagePlayerInfoResponse, LogicMessageSimpleInfo,
    LogicMessageFoundOtherBoundAccount, LogicMessageGameCenterIdBoundSuccessfully, LogicMessageShowOfflineReport,
    LogicMessageAllianceLeaderboardsList, LogicMessageArtifactRewards, LogicMessageRecommendedPlayersForDiplomacyList,
    LogicMessageGooglePlayIdBoundSuccessfully, LogicMessageNotifyClientOfLinkCode, LogicMessagePartialReplayResponse,
    LogicMessageDebugReplayChecksumData, LogicMessageAlliancesSearchResponse, LogicMessageWhiteStarStatusUpdate,
    LogicMessageFutureCommandsForAllianceResponse, LogicMessageShipLeaderboardsList, AdminMessageRequestAuthenticate,
    AdminMessagePlayerCommand, AdminMessageSetMaintenanceMode, AdminMessageRequestServerStatus,
    AdminMessageSetSolarSystemBinary, AdminMessageSetPlayerBinary, AdminMessageShadowBanPlayer,
    AdminMessageSendCustomInboxMessage, AdminMessageStartGracefulShutdown, AdminMessageSolarSystemCommand,
    AdminMessagerAllianceCommand, AdminMessageSetServerParam, AdminMessageSetLiveParamValue,
    AdminMessageRequestLiveParams, AdminMessageTextResponse, AdminMessageAuthenticateSuccess,
    AdminMessageServerStatusResponse, AdminMessageLiveParamsResponse, AdminMessageLogicVersion>;

/// Gives a message to the function Handle(context, message) that this file has for its class. False when it has none.
template <class Context> static bool HandleMessage(Context& context, LogicMessage& message) {
  // Stays false when the visitor below does not run or finds no fitting Handle, so the caller can
  // tell an unhandled message from a handled one.
  bool isHandled = false;
  // The lambda is compiled for each class it may be given, with m as that class, so the overload
  // of Handle is picked at compile time and the type number only chooses between the results at
  // run time. As HandleMessage is static, each source file gets its own copy, and the same Context
  // may have different handlers in different files.
  LogicMessages::Visit(message, message.MessageType(), [&](auto& m) {
    // The test depends on m, so for a class without a handler the call is dropped and need not
    // compile. A Handle whose parameters do not fit counts as none and gives no compile error,
    // while one that takes a base class by reference also fits the classes derived from it.
    if constexpr (requires { Handle(context, m); }) {
      Handle(context, m);
      // Says that a handler ran, not that it succeeded: what Handle returns is dropped.
      isHandled = true;
    }
  });
  return isHandled;
}
