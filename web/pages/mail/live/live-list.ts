// Keeps the list on screen current. A failure leaves it as it is, and the next check tries again.
import type { MailMessage } from '#contract/mail/letter.ts';
import type { MailPlace } from '#contract/mail/messenger-requests.ts';
import { observeMessages } from '../alerts/announce.ts';
import { currentPlace, inboxFetched, inboxLoading, isOnScreen, listTotal, messages } from '../inbox/inbox-state.ts';
import { takeInNewest } from '../inbox/list-changes.ts';
import { loadInbox } from '../inbox/load-inbox.ts';
import { clearAlert, shownError } from '../session/banner.ts';
import { mailCall } from '../session/mail-call.ts';
import { heedRefusal, isPaused, LOGIN_FAILED } from './login-pause.ts';

const NEWEST = 10;

let isRefreshing = false;
let isRefreshWanted = false;
let lastCount: { place: MailPlace; exists: number } | undefined;

export async function fetchNewest(place: MailPlace): Promise<MailMessage[] | undefined> {
  const result = await mailCall('GET /mail/messenger/latest', { query: { ...place, limit: NEWEST } });
  heedRefusal(place.mailbox, result);
  return result.ok ? (result.data.messages ?? []) : undefined;
}

/** Brings in the newest rows and their flags, and answers how many were new. */
async function peekNewest(place: MailPlace, options: { seedOnly: boolean }): Promise<number> {
  const before = messages.peek();
  const rows = await fetchNewest(place);
  if (!rows) return 0;
  void observeMessages(place, rows, options);
  // The person changed the list meanwhile, and these rows may be from before that.
  return isOnScreen(place) && messages.peek() === before ? takeInNewest(place, rows) : 0;
}

/** The newest rows come first, so that a letter shows and chimes before the slower load of the whole list. */
export async function refreshInboxFromLive({ seedOnly = false } = {}): Promise<void> {
  isRefreshWanted = isRefreshing || inboxLoading.peek();
  const place = currentPlace();
  if (isRefreshWanted || !place.mailbox) return;

  isRefreshing = true;
  const added = await peekNewest(place, { seedOnly });
  if (isOnScreen(place) && !isPaused(place.mailbox) && !inboxLoading.peek()) {
    // A few arrivals have moved the unread count already. Anything else needs the server's counts.
    const messagesOnly = inboxFetched.peek() && added > 0 && added < NEWEST;
    await loadInbox({ keepError: true, messagesOnly, live: true });
  }
  isRefreshing = false;
  resumeWantedRefresh();
}

/** Calls made during a refresh or a load become one refresh after it. */
export function resumeWantedRefresh(): void {
  if (isRefreshWanted) void refreshInboxFromLive();
}

/** Whether the folder holds another number of letters than the page last knew. */
export function countHasChanged(place: MailPlace, exists: number | undefined): boolean {
  const known = listTotal.peek() ?? (lastCount && isOnScreen(lastCount.place) ? lastCount.exists : undefined);
  lastCount = exists === undefined ? undefined : { place, exists };
  return exists === undefined || exists !== known;
}

/** Costs two small requests while nothing changes. */
export async function checkShownFolder(options: { seedOnly: boolean }): Promise<void> {
  const place = currentPlace();
  const result = await mailCall('GET /mail/messenger/snapshot', { query: place });
  heedRefusal(place.mailbox, result);
  // A refusal that came meanwhile stands, also against a reply that was on its way already.
  if (!isOnScreen(place) || isPaused(place.mailbox)) return;
  if (result.ok && shownError.peek() === LOGIN_FAILED) clearAlert();
  if (countHasChanged(place, result.ok ? result.data.exists : undefined)) await refreshInboxFromLive(options);
  else await peekNewest(place, options);
}
