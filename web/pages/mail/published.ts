// For the apps and the console. The page's own code imports what it needs.
import { buildOpenSearch, normalizeAlertOpen, parseOpenSearch } from '#contract/mail/alert-target.ts';
import { isInboxFolderName, isSeen } from '#contract/mail/letter.ts';
import { incomingNotificationCopy, USED_CAP } from './alerts/alert-rules.ts';
import { notifySent } from './alerts/announce.ts';
import { count, sameFlagSet } from './inbox/unread-rules.ts';
import { rememberUsedMailbox, usedMailboxes } from './live/watch-set.ts';
import { isPushReady } from './shell/background-delivery.ts';
import { persistSession, restoreSession } from './shell/kept-session.ts';
import { detectRuntime } from './shell/mail-shell.ts';
import { openAppSettings, requestMicrophone } from './shell/microphone.ts';
import { consumeOpenTarget, playSentCue, setLauncherUnread, showIncoming } from './shell/shell-notices.ts';
import { permissionState, requestPermission } from './shell/shell-permission.ts';
import { checkShellUpdate } from './shell/update-check.ts';

export const VexlaMailAlerts = {
  normalizeAlertOpen,
  buildOpenSearch,
  parseOpenSearch,
  incomingNotificationCopy,
  usedMailboxes,
  rememberUsedMailbox,
  USED_CAP,
  notifySent,
};

export const VexlaMailUnread = { isInboxFolderName, isSeen, sameFlagSet, count };

export const VexlaMailNative = {
  detectRuntime,
  isPushReady,
  persistSession,
  restoreSession,
  permissionState,
  requestPermission,
  showIncoming,
  playSentCue,
  consumeOpenTarget,
  setLauncherUnread,
  requestMicrophone,
  openAppSettings,
  checkShellUpdate,
};
