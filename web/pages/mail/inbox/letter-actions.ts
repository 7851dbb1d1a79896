// Each asks the server first, and changes the page only once it has agreed. All but the star act on whole conversations.
import {
  FLAGGED,
  type FlagPatch,
  INBOX,
  isStarred,
  type MailMessage,
  patchFlags,
  SEEN,
} from '#contract/mail/letter.ts';
import type { MailPlace } from '#contract/mail/messenger-requests.ts';
import { lang } from '#core/language.ts';
import type { Result } from '#core/requests/request.ts';
import { saveOnce } from '#core/saves/save.ts';
import { vxConfirm } from '#ui/overlay/questions.tsx';
import { setError, setNotice } from '../session/banner.ts';
import { mailCall } from '../session/mail-call.ts';
import { shownFolder } from './folder-model.ts';
import { currentPlace, isOnScreen } from './inbox-state.ts';
import { changeFlagsLocally, removeMessagesLocally } from './list-changes.ts';
import { threadUidsFor } from './list-rows.ts';
import { loadInbox } from './load-inbox.ts';

type Letters = MailPlace & { uids: number[] };

/**
 * Exactly one side holds the flag: flagPatch(SEEN, false) gives an empty `add` and a `remove` of
 * [SEEN].
 */
const flagPatch = (flag: string, isOn: boolean): FlagPatch => ({ add: isOn ? [flag] : [], remove: isOn ? [] : [flag] });

/**
 * Sets one flag on one letter, without widening to its conversation. The result goes back to the
 * caller, which has to show any error itself.
 */
export async function setLetterFlag(place: MailPlace, uid: number, flag: string, isOn: boolean) {
  const patch = flagPatch(flag, isOn);
  const result = await mailCall('POST /mail/messenger/messages/:uid/flags', {
    params: { uid },
    body: { ...place, ...patch },
  });
  // The flags in the reply win, since they may differ from what the page knew. Without them, the
  // same patch is applied to the flags held here.
  if (result.ok) changeFlagsLocally(place, [uid], (flags) => result.data.flags ?? patchFlags(flags, patch));
  return result;
}

export async function toggleStar(letter: MailMessage): Promise<void> {
  // The new state is the opposite of the letter as it was passed in, not of what the server holds
  // at this moment.
  const result = await setLetterFlag(currentPlace(), letter.uid, FLAGGED, !isStarred(letter));
  if (!result.ok) setError(result);
}

export async function markMessagesRead(rowUids: number[], isRead: boolean): Promise<boolean> {
  // Place and letters are fixed before the wait. If the person opens another folder meanwhile, the
  // change still goes to the folder it was asked for.
  const [place, uids, patch] = [currentPlace(), threadUidsFor(rowUids), flagPatch(SEEN, isRead)];
  const result = await mailCall('POST /mail/messenger/messages/flags', { body: { ...place, uids, ...patch } });
  if (!result.ok) {
    setError(result);
    // False tells the caller to keep its selection and the open letter as they are.
    return false;
  }
  changeFlagsLocally(place, uids, (flags) => patchFlags(flags, patch));
  setNotice(
    isRead
      ? lang('Marked as read.', 'Imewekwa kuwa imesomwa.')
      : lang('Marked as unread.', 'Imewekwa kuwa haijasomwa.'),
  );
  return true;
}

/**
 * The shared path of archive, move, spam and trash. `send` picks the route, and `notice` words the
 * outcome from the reply. A failure shows the error and leaves the rows and the selection in
 * place.
 */
async function takeOut<Reply>(
  rowUids: number[],
  send: (body: Letters) => Promise<Result<Reply>>,
  notice: (reply: Reply) => string,
): Promise<void> {
  // The row uids are widened to whole conversations here, so callers pass only the uids of rows.
  // One row that counts three letters sends three uids.
  const [place, uids] = [currentPlace(), threadUidsFor(rowUids)];
  const result = await saveOnce(() => send({ ...place, uids }));
  if (!result.ok) return setError(result);
  // The rows leave at once, without waiting for the reload below. If the person has moved on by
  // then, only the remembered list of the old folder changes and no reload follows.
  removeMessagesLocally(place, uids);
  setNotice(notice(result.data));
  // Older letters move up into the list, and another folder's count has changed.
  if (isOnScreen(place)) void loadInbox({ keepError: true });
}

/**
 * Takes the target first and the letters later, which gives `takeOut` the one-argument function it
 * expects. The folder of the letters becomes `fromFolder`.
 */
const sendMove =
  (toFolder: string) =>
  ({ mailbox, folder, uids }: Letters) =>
    mailCall('POST /mail/messenger/messages/move', { body: { mailbox, fromFolder: folder, toFolder, uids } });

const backInInbox = () => lang('Moved back to the inbox.', 'Imerudishwa kikashani.');

export const moveMessages = (uids: number[], toFolder: string) =>
  takeOut(uids, sendMove(toFolder), () => lang('Moved.', 'Imehamishwa.'));

/** In the archive, it brings the letters back. */
export function archiveMessages(uids: number[]): Promise<void> {
  // The folder on screen decides the direction, the same test that chooses the button's icon and
  // label.
  if (shownFolder.value.kind === 'archive') {
    return takeOut(uids, (body) => mailCall('POST /mail/messenger/messages/unarchive', { body }), backInInbox);
  }
  const notice = () => lang('Archived.', 'Imewekwa kwenye kumbukumbu.');
  return takeOut(uids, (body) => mailCall('POST /mail/messenger/messages/archive', { body }), notice);
}

/** In the junk folder, it brings the letters back. */
export function spamMessages(uids: number[]): Promise<void> {
  // Unlike the archive, the way back from junk has no route of its own: it is a plain move to the
  // inbox.
  if (shownFolder.value.kind === 'junk') return takeOut(uids, sendMove(INBOX), backInInbox);
  const notice = () => lang('Reported as spam.', 'Imeripotiwa kama barua taka.');
  return takeOut(uids, (body) => mailCall('POST /mail/messenger/messages/spam', { body }), notice);
}

/** What is deleted in the trash is gone, with the rest of its conversation. */
function mayPurge(rowUids: number[]): Promise<boolean> {
  // Counts what will really go. One ticked row with a conversation of three asks about 3 messages,
  // not one.
  const count = threadUidsFor(rowUids).length;
  const question =
    count === 1
      ? lang('Delete this message for good?', 'Futa ujumbe huu kabisa?')
      : lang(`Delete ${count} messages for good?`, `Futa jumbe ${count} kabisa?`);
  return vxConfirm(`${question} ${lang('This cannot be undone.', 'Hatua hii haiwezi kutenduliwa.')}`, {
    okText: lang('Delete for good', 'Futa kabisa'),
    danger: true,
  });
}

export async function trashMessages(uids: number[]): Promise<void> {
  // Only the trash asks first, and a refusal ends here before any request. `peek` reads the folder
  // without subscribing to it.
  if (shownFolder.peek().kind === 'trash' && !(await mayPurge(uids))) return;
  // The wording follows `purged` in the reply, so the notice tells what the server did, whatever
  // folder was on screen.
  await takeOut(
    uids,
    (body) => mailCall('POST /mail/messenger/messages/trash', { body }),
    ({ purged }) =>
      purged ? lang('Deleted for good.', 'Imefutwa kabisa.') : lang('Moved to the trash.', 'Imehamishiwa Tupioni.'),
  );
}
