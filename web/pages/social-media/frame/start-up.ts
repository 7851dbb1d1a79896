/*
 * Decides which section the page lands on and runs the work due once at start. The landing choice
 * is made when the module loads, before startUp changes the address. startUp then reports the
 * result of a connect round trip, begins remembering the active section, may leave an empty inbox
 * and starts the polling.
 */
import { effect } from '@preact/signals';
import { MINUTE_MS } from '#contract/durations.ts';
import { capitalise, counted } from '#contract/wording.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { activeSection, showSection } from '#core/page-navigation.ts';
import { announceChanges } from '#core/requests/changes.ts';
import { readStored, writeStored } from '#core/storage/storage.ts';
import { poll } from '#core/time/polling.ts';
import { linkedTab } from '#shell/links/deep-link.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { isPhoneLayout } from '#ui/theme/phone-layout.ts';
import { inbox } from '../inbox/inbox-store.ts';
import { connections } from '../social-data.ts';

const TAB_KEY = 'sm-active-tab';
const RETURN_KEYS = [
  'socialConnectStatus',
  'socialProvider',
  'socialConnectedCount',
  'socialConnectError',
  'socialConnectMessage',
];

/**
 * `peek` reads the layout without subscribing: this is a single decision, and a later resize does
 * not move the user.
 */
const landsOnInbox = isPhoneLayout.peek() && !linkedTab(location);

/** Unless the address names a section, a phone opens on the inbox and a wide window where it was left. */
export const landingSection = landsOnInbox ? 'inbox' : (!linkedTab(location) && readStored(TAB_KEY)) || 'overview';

/**
 * Shows the outcome the address carries after a connect attempt, then removes it. Without a status
 * nothing is touched. A 'connected' status with no provider is announced under the name 'meta',
 * and with no count the channel part is left out.
 */
function consumeConnectReturn(): void {
  const address = new URL(location.href);
  const [status, provider, count, error, message] = RETURN_KEYS.map((key) => address.searchParams.get(key));
  if (!status) return;
  if (status === 'connected') {
    const name = capitalise(provider || 'meta');
    const channels = count && lang(counted(Number(count), 'channel'), `akaunti ${count}`);
    toast(dotted(lang(`${name} connected`, `${name} imeunganishwa`), channels));
  } else {
    toast(message || error || lang('Could not complete social connection', 'Imeshindwa kuunganisha akaunti'), 'error');
  }
  for (const key of RETURN_KEYS) address.searchParams.delete(key);
  // Replacing the entry adds no step to the history, and with the keys gone a reload does not
  // repeat the toast. Other parameters and the history state are kept.
  history.replaceState(history.state, '', address);
}

/** With no account the inbox can hold nothing, and the overview is where one is connected. */
async function leaveEmptyInbox(): Promise<void> {
  const loaded = await connections().load();
  // The section is checked again after the wait, so someone who has moved on is not pulled back. A
  // failed load does not count as having no accounts.
  if (loaded.ok && loaded.data.length === 0 && activeSection.value === 'inbox') showSection('overview');
}

export const refreshData = () => announceChanges('/social-media');

export function startUp(): void {
  consumeConnectReturn();
  effect(() => {
    if (activeSection.value) writeStored(TAB_KEY, activeSection.value);
  });
  if (landsOnInbox) void leaveEmptyInbox();
  // The resources are asked for afresh on every round, not captured once at start.
  void poll(() => Promise.all([connections(), inbox()].map((resource) => resource.reload({ quietly: true }))), {
    everyMs: MINUTE_MS,
  });
}
