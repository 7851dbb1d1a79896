// For the apps and the console. The page's own code imports what it needs.
import { buildOpenSearch, normalizeAlertOpen, parseOpenSearch } from '#contract/mail/alert-target.ts';
import { isInboxFolderName, isSeen } from '#contract/mail/letter.ts';
import { writeClipboard } from '#ui/actions/copy-text.ts';
import { incomingNotificationCopy, USED_CAP } from './alerts/alert-rules.ts';
import { notifySent } from './alerts/announce.ts';
import { describeSaveLocation, openAttachment, saveBlob } from './attachments/device-files.ts';
import { kindOf } from './attachments/file-kinds.ts';
import type { DictationTarget } from './compose/dictation.ts';
import { count, sameFlagSet } from './inbox/unread-rules.ts';
import { rememberUsedMailbox, usedMailboxes } from './live/watch-set.ts';
import { copyMessageToClipboard } from './reader/copy-letter.ts';
import { htmlToPlainText } from './reader/letter-text.ts';
import { findOtpCode } from './reader/one-time-code.ts';
import { isPushReady } from './shell/background-delivery.ts';
import { persistSession, restoreSession } from './shell/kept-session.ts';
import { detectRuntime } from './shell/mail-shell.ts';
import { openAppSettings, requestMicrophone } from './shell/microphone.ts';
import { consumeOpenTarget, playSentCue, setLauncherUnread, showIncoming } from './shell/shell-notices.ts';
import { permissionState, requestPermission } from './shell/shell-permission.ts';
import { checkShellUpdate } from './shell/update-check.ts';
import { createZoom } from './zoom/zoom-controller.ts';

/**
 * The key names are what callers outside use, so a renamed import must keep its old key here. The
 * two mailbox functions read and write the same stored list that watchedMailboxes draws on.
 */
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

/**
 * Plain functions passed on unchanged, none of them bound to an object.
 */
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
  saveBlob,
  openAttachment,
  describeSaveLocation,
};

/**
 * canPreview takes a kind and not a file name: 'pdf' gives true, while 'report.pdf' gives false.
 */
export const VexlaMailAttachViewer = { kindOf, canPreview: (kind: string) => ['pdf', 'image', 'text'].includes(kind) };
/**
 * These copy without showing a notice. copyMessageToClipboard resolves to whether the copy worked
 * and the text itself, so the caller has to tell the reader.
 */
export const VexlaMailCopyClipboard = {
  copyMessageToClipboard,
  copyTextToClipboard: writeClipboard,
  htmlToPlainText,
};
/**
 * findOtpCode takes the subject and the text together in one object and gives null when no code
 * stands near enough to a keyword.
 */
export const VexlaMailLetterTools = { findOtpCode };
export const VexlaMailDictation = {
  // The dictation module is loaded at the first call and reused after that. The import of its type
  // at the top is erased, so it does not pull the module in early. If loading fails, the returned
  // promise rejects.
  attachToCompose: async (target: DictationTarget) => (await import('./compose/dictation.ts')).attachToCompose(target),
};
/**
 * Published as create, though inside the page the same function is called createZoom.
 */
export const VexlaMailReaderZoom = { create: createZoom };
