/*
 * Gets a letter from the cache, from a request already under way or from the server, in that
 * order. A letter that arrives is cached before it is returned, while a refusal is passed on as a
 * failed result and not kept, so the next call asks again.
 */
import { mailboxKey } from '#contract/mail/account.ts';
import type { MailMessage } from '#contract/mail/letter.ts';
import type { MailPlace } from '#contract/mail/messenger-requests.ts';
import { type Result, succeed } from '#core/requests/request.ts';
import { isOnScreen, messages } from '../inbox/inbox-state.ts';
import { failWith, mailCall } from '../session/mail-call.ts';
import { getCachedLetter, letterKey, putCachedLetter } from './device-cache.ts';

const inFlight = new Map<string, Promise<Result<MailMessage>>>();

/** Lets the server answer a small letter in one fetch. */
function listedSize(place: MailPlace, uid: number): number | undefined {
  // A uid is looked up only when its place is on screen, as the same number in another folder can
  // be another letter.
  const size = isOnScreen(place) ? messages.peek().find((row) => row.uid === uid)?.size : undefined;
  // A missing or zero size is left out of the query, and 2048.7 is sent as 2048.
  return size && size >= 1 ? Math.floor(size) : undefined;
}

async function requestLetter(place: MailPlace, uid: number, peek: boolean): Promise<Result<MailMessage>> {
  const result = await mailCall('GET /mail/messenger/messages/:uid', {
    params: { uid },
    query: {
      mailbox: mailboxKey(place.mailbox),
      folder: place.folder,
      peek: peek ? 1 : undefined,
      size: listedSize(place, uid),
    },
  });
  if (!result.ok) return result;
  // An answer without a letter counts as a failure, so nothing empty is cached.
  if (!result.data.message) return failWith('message_not_found');
  putCachedLetter(place, uid, result.data.message);
  // This is the letter as it came; later calls get the cached copy, without the contents of
  // attachments.
  return succeed(result.data.message);
}

/** A kept letter comes at once, and callers share a request that is under way. `peek` leaves the letter unread. */
export function fetchLetterBody(place: MailPlace, uid: number, { peek = false } = {}): Promise<Result<MailMessage>> {
  const kept = getCachedLetter(place, uid);
  if (kept) return Promise.resolve(succeed(kept));
  const key = letterKey(place, uid);
  // `finally` runs only after the `set` below, so a finished request does not linger in the map.
  const request = inFlight.get(key) ?? requestLetter(place, uid, peek).finally(() => inFlight.delete(key));
  inFlight.set(key, request);
  return request;
}
