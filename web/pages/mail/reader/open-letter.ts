import { isSeen, SEEN } from '#contract/mail/letter.ts';
import type { MailPlace } from '#contract/mail/messenger-requests.ts';
import { fetchLetterBody } from '../cache/fetch-letter.ts';
import { goPush } from '../frame/navigation.ts';
import { tab } from '../frame/view-state.ts';
import { currentPlace, isOnScreen, messages, openLetter } from '../inbox/inbox-state.ts';
import { setLetterFlag } from '../inbox/letter-actions.ts';
import { showMailboxFolder } from '../inbox/load-inbox.ts';
import { setError } from '../session/banner.ts';

const listedRow = (uid: number) => messages.value.find((row) => row.uid === uid);

/** Opens a letter, in another mailbox or folder if need be, and marks it read. */
export async function openMessageUid(uid: number, place: MailPlace = currentPlace()): Promise<void> {
  if (tab.value !== 'email') goPush('email');
  if (!isOnScreen(place)) void showMailboxFolder(place.mailbox, place.folder);
  openLetter.value = { uid, ...listedRow(uid), bodyPending: true };

  const result = await fetchLetterBody(place, uid);
  if (openLetter.value?.uid !== uid || !isOnScreen(place)) return;
  if (!result.ok) {
    openLetter.value = undefined;
    return setError(result);
  }
  // A kept letter has the flags of the day it was fetched.
  const row = listedRow(uid);
  openLetter.value = { ...result.data, uid, flags: row?.flags ?? result.data.flags };
  if (!row || !isSeen(row)) await setLetterFlag(place, uid, SEEN, true);
}
