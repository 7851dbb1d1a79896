/*
 * Draws the banners about notifications above the mail: a check for the Windows desktop app, and a
 * prompt when permission is undecided or denied. What shows follows from signals, so answering,
 * muting or dismissing redraws the banners at once. The button for turning on alerts asks for
 * permission through the alert settings, and the test goes down the same path as a real alert.
 */
import { signal } from '@preact/signals';
import { Bell, BellOff } from 'lucide-preact';
import { INBOX } from '#contract/mail/letter.ts';
import { lang } from '#core/language.ts';
import { readStored, writeStored } from '#core/storage/storage.ts';
import { Button } from '#ui/actions/button.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { tab } from '../frame/view-state.ts';
import { openMailbox } from '../inbox/inbox-state.ts';
import { detectRuntime, isInShell } from '../shell/mail-shell.ts';
import { askPermission, isMuted, permission, shellHasGranted } from './alert-settings.ts';
import { showNotice } from './announce.ts';

const WIN_NOTIFY_KEY = 'vexla_mail_win_notify_v1';
const APP_NAME = 'Vexla Mail';

/**
 * The two dismissals live in memory, so they outlast a change of tab within the page but not a
 * reload. The finished check is also read from storage and stays finished.
 */
const isPromptDismissed = signal(false);
const isCoachDismissed = signal(false);
const isCoachDone = signal(readStored(WIN_NOTIFY_KEY) === 'done');

export const alertsTitle = () => lang('New mail alerts', 'Arifa za barua mpya');

export const alertsDenied = () =>
  lang(
    'Notifications are blocked. Allow them in the settings of this browser or device.',
    'Arifa zimezuiwa. Ziruhusu kwenye mipangilio ya kivinjari au kifaa hiki.',
  );

export function EnableAlertsButton() {
  return (
    <Button id="enableMailAlerts" size="small" onClick={askPermission}>
      {lang('Turn on alerts', 'Washa arifa')}
    </Button>
  );
}

function TestAlertButton() {
  const subject = lang('This is how new mail will appear.', 'Hivi ndivyo barua mpya zitakavyoonekana.');
  // With uid 0 the notice tag ends in the kind instead of a letter's number, so a repeated web
  // test for the same mailbox shares its tag with the one before.
  const test = () =>
    showNotice({ mailbox: openMailbox.value || APP_NAME, folder: INBOX, uid: 0, from: APP_NAME, subject });
  return (
    <Button id="testMailAlerts" size="small" onClick={test}>
      {lang('Send a test', 'Tuma jaribio')}
    </Button>
  );
}

/** Windows may hide an app's notices although the app has every permission. */
export function WindowsCoach({ onDismiss }: { onDismiss?: () => unknown }) {
  if (detectRuntime() !== 'desktop' || isCoachDone.value) return null;
  function finish() {
    // Storage keeps the check away after a reload; the signal beneath hides it now.
    writeStored(WIN_NOTIFY_KEY, 'done');
    isCoachDone.value = true;
  }
  const actions = (
    <>
      <TestAlertButton />
      <Button id="winNotifyDone" size="small" onClick={finish}>
        {lang('It works', 'Inafanya kazi')}
      </Button>
    </>
  );
  return (
    <Notice
      icon={Bell}
      title={lang('Check your Windows notifications', 'Kagua arifa zako za Windows')}
      actions={actions}
      onDismiss={onDismiss}
    >
      {lang(
        'If the test does not appear, allow Vexla Mail under Settings → System → Notifications.',
        'Jaribio lisipoonekana, ruhusu Vexla Mail kwenye Settings → System → Notifications.',
      )}
    </Notice>
  );
}

function PermissionPrompt() {
  const isDenied = permission.value === 'denied';
  // An app asks by itself.
  const isUndecided = permission.value === 'default' && !isInShell();
  // While permission is still 'pending' it is neither denied nor undecided, so nothing flashes up
  // before the real answer is read. In a browser 'default' shows the prompt with its button, and
  // 'denied' shows the explanation alone. A grant stored by the app overrides both.
  if (isPromptDismissed.value || isMuted.value || !(isDenied || isUndecided) || shellHasGranted()) return null;
  return (
    <Notice
      icon={isDenied ? BellOff : Bell}
      title={alertsTitle()}
      actions={isUndecided && <EnableAlertsButton />}
      onDismiss={() => (isPromptDismissed.value = true)}
    >
      {isDenied
        ? alertsDenied()
        : lang(
            'Know at once when a letter reaches any of your mailboxes.',
            'Jua mara moja barua inapofika kwenye sanduku lako lolote.',
          )}
    </Notice>
  );
}

export function AlertBanners() {
  // Hides both banners on the settings tab without marking them as dismissed, so they return on
  // leaving it.
  if (tab.value === 'settings') return null;
  return (
    <div class="mail-alert-banner" role="status">
      {!isCoachDismissed.value && <WindowsCoach onDismiss={() => (isCoachDismissed.value = true)} />}
      <PermissionPrompt />
    </div>
  );
}
