/*
 * Holds the queue of mailboxes to move and fills it in three ways: from a pasted list, from the
 * old server's own list, and from a lookup of one address. Rows go in through withQueued, which
 * keeps one per source address, and noteStarted later marks those that a job took. A lookup leaves
 * its answer in `prepared`, and createPreparedMailbox works from that answer to make the mailbox
 * and queue it. Queue, pasted text and prepared answer are page-wide signals, and unsaved work
 * guards the first two.
 */
import { signal } from '@preact/signals';
import type { PreparedMailbox } from '#contract/hosting/migration-requests.ts';
import { domainOf } from '#contract/mail/account.ts';
import { formatFileSize } from '#core/files/file-size.ts';
import { lang } from '#core/language.ts';
import { keptOnPage } from '#core/unsaved-work.ts';
import { act, tell, warn } from '../frame/act.ts';
import { connector } from '../frame/connector.ts';
import { emailAccount, emailFields, emailSource, leaveForPasted, noteServed } from './old-account.tsx';
import { BYTES_PER_MB, parseMailboxList, type QueueRow, rowOf, withQueued } from './rules.ts';

export const queue = signal<QueueRow[]>([]);
export const pasted = signal('');
/**
 * A row without the flag waits just as one with false does.
 */
const isWaiting = ({ isStarted }: QueueRow) => !isStarted;
// Some passwords in it have no other copy.
keptOnPage.add(() => pasted.peek() !== '' || queue.peek().some(isWaiting));

/** What no job has had yet. The rest stays on screen for its passwords. */
export const waitingRows = () => queue.value.filter(isWaiting);

/** `names` are those of the job's tasks. A server may call them something else: then the first of `rows` have gone out. */
export function noteStarted(names: string[], rows: QueueRow[]): void {
  const isNamed = queue.value.some(({ sourceEmail }) => names.includes(sourceEmail));
  // With no name matching the queue, the count decides: two unknown names for three rows mark the
  // first two. An empty list turns into slice(0, undefined), which takes every row.
  const started = isNamed ? names : rows.slice(0, names.length || undefined).map(({ sourceEmail }) => sourceEmail);
  queue.value = queue.value.map((row) => (started.includes(row.sourceEmail) ? { ...row, isStarted: true } : row));
}

/** With the address that it is about, which the field may no longer hold. */
export const prepared = signal<(PreparedMailbox & { email: string; password: string }) | undefined>(undefined);

const alreadyThere = () => lang('already on our server', 'lipo kwenye seva yetu');

/**
 * Counts waiting rows before and after, not rows passed in: 3 waiting and then 5 says "2 queued".
 * A started mailbox that waits again therefore counts as added. Finding nothing new is a warning
 * only for a pasted list.
 */
function queueAndTell(rows: QueueRow[], { isTyped = false } = {}): void {
  const before = waitingRows().length;
  queue.value = withQueued(queue.value, rows);
  const added = waitingRows().length - before;
  if (added) tell(lang(`${added} queued.`, `${added} yamepangwa.`));
  else
    tell({
      text: lang('Nothing new — those are already queued.', 'Hakuna jipya — yalishapangwa.'),
      isWarning: isTyped,
    });
}

export function importMailboxList(): void {
  if (!pasted.value.trim()) return warn(lang('Paste the list first.', 'Bandika orodha kwanza.'));
  const rows = parseMailboxList(pasted.value, lang('not checked', 'halijakaguliwa'));
  if (rows.length === 0)
    return warn(
      lang(
        'No address found. Write one a line: address, password.',
        'Hakuna anwani iliyopatikana. Andika moja kwa mstari: anwani, nenosiri.',
      ),
    );
  // Runs only once a row is known to exist, so a list that could not be read leaves the typed
  // login alone. The first row's domain stands for the whole list.
  leaveForPasted(rows[0]?.sourceEmail);
  queueAndTell(rows, { isTyped: true });
  // Cleared last. The early returns above keep the text so that it can be corrected, and from here
  // on the queue holds the passwords.
  pasted.value = '';
}

export async function discoverMailboxes() {
  const body = emailSource();
  if (!body.domain)
    return warn(
      lang(
        'Type an address above first — the domain comes from it.',
        'Andika anwani juu kwanza — kikoa kinatoka humo.',
      ),
    );
  if (!body.username)
    return warn(
      lang(
        "The old cPanel username is needed to list that account's mailboxes.",
        'Mtumiaji wa cPanel ya zamani anahitajika kuorodhesha masanduku.',
      ),
    );
  const reply = await act({
    running: lang('Asking the old server for its mailboxes…', 'Inaomba masanduku kwenye seva ya zamani…'),
    request: () => connector.call('POST /whmcs-connector/migrations/source/mailboxes', { body }),
    failed: lang('Could not read the mailboxes', 'Imeshindwa kusoma masanduku'),
  });
  if (!reply) return;
  // Marks the login as used, which lets leaveMailAddress drop it when another domain is typed.
  noteServed('email');
  // These rows carry no password and no isStarted, so withQueued keeps the passwords already held
  // and does not send a started mailbox again. A quota of 262144000 bytes becomes 250 MB; zero or
  // none stays undefined.
  queueAndTell(
    (reply.mailboxes ?? []).map(({ email, diskUsed, diskQuota }) =>
      rowOf(email, {
        note: diskUsed ? formatFileSize(diskUsed) : lang('queued', 'limepangwa'),
        quotaMb: diskQuota ? Math.round(diskQuota / BYTES_PER_MB) : undefined,
      }),
    ),
  );
}

export async function prepareMailboxMove() {
  const { address, mailboxPassword: password, ourUser, ourToken } = emailAccount.value;
  // Trimmed and lower-cased as rowOf does it, so that the address shown and the queue's key agree.
  const email = address.trim().toLowerCase();
  if (!email.includes('@')) return warn(lang('Type the full old email address.', 'Andika anwani kamili ya zamani.'));
  const reply = await act({
    request: () =>
      connector.call('POST /whmcs-connector/migrations/prepare/mailbox', {
        body: { email, password, destination: { user: ourUser.trim(), apiToken: ourToken } },
      }),
    failed: lang('Could not look that up', 'Imeshindwa kutafuta'),
  });
  // A failed lookup stores undefined, which takes the previous address's answer away. The email
  // and password are the ones sent, not what the fields hold by now.
  prepared.value = reply && { ...reply, email, password };
  if (!reply?.destinationAccount?.user) return;
  // The next client's address may have been typed meanwhile.
  if (domainOf(emailAccount.value.address) === domainOf(email)) {
    emailFields.ourUser.value = reply.destinationAccount.user;
    noteServed('email');
  }
  // Queued at once only if the source answered well and the mailbox exists here. Otherwise
  // `prepared` alone keeps the answer, for createPreparedMailbox to use.
  if (reply.source?.ok && reply.mailboxExists)
    queue.value = withQueued(queue.value, [
      rowOf(email, { sourcePassword: password, note: alreadyThere(), isReady: true }),
    ]);
}

export async function createPreparedMailbox() {
  const mailbox = prepared.value;
  const user = mailbox?.destinationAccount?.user;
  if (!mailbox || !user) return;
  const { email, password: sourcePassword } = mailbox;
  const failed = lang('Could not create it', 'Imeshindwa kuliunda');
  const reply = await act({
    request: () =>
      connector.call('POST /whmcs-connector/migrations/mailboxes/create', {
        body: { user, apiToken: emailAccount.value.ourToken, mailboxes: [{ email }] },
      }),
    failed,
  });
  if (!reply) return;
  // One mailbox was sent, so only the first result counts, and a reply without results is treated
  // as failed.
  const { status = 'failed', detail, password = '' } = reply.results?.[0] ?? {};
  if (status === 'failed') return warn(`${failed}: ${detail || lang('unknown error', 'hitilafu isiyojulikana')}`);
  const note = status === 'created' ? lang('created just now', 'limeundwa sasa') : alreadyThere();
  // Queued before anything is announced, because the reply's password is kept nowhere else. If it
  // came back empty, withQueued leaves a destination password that the row already has.
  queue.value = withQueued(queue.value, [
    rowOf(email, { sourcePassword, destinationPassword: password, note, isReady: true }),
  ]);
  // Compared by identity: another lookup during the request puts a new object here, and that newer
  // answer must not be overwritten with this mailbox's.
  if (prepared.value === mailbox) {
    const advice = lang(
      'The mailbox is on our server now. Start the migration.',
      'Sanduku liko kwenye seva yetu sasa. Anza uhamishaji.',
    );
    prepared.value = { ...mailbox, mailboxExists: true, advice };
  }
  tell(
    lang(
      `${email} created. Its password is in the queue below — this is the only copy.`,
      `${email} limeundwa. Nenosiri lake liko kwenye foleni — ndiyo nakala pekee.`,
    ),
  );
}
