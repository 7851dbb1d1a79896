/*
 * Keeps a mail client up to date: a count of a folder's letters, a stream of changes to it, and a
 * cursor per person and folder that remembers the last UID reached. The stream resolves its folder
 * once, then checks access afresh at every change in the mailbox before sending anything. Cursors
 * only move forward, so late or repeated requests do no harm.
 */
import * as v from 'valibot';
import { wholeNumber } from '#contract/field-shapes.ts';
import { INBOX } from '#contract/mail/letter.ts';
import type { AlertCursor, FolderEvents, MailPlace } from '#contract/mail/messenger-requests.ts';
import { hostLetters } from '#server/outside/hosting/letters.ts';
import { folderOf, watchMailbox } from '#server/outside/hosting/mailboxes.ts';
import { tokenGrants } from '#server/platform/company/tokens.ts';
import { eventStream } from '#server/platform/http/event-stream.ts';
import { Refusal } from '#server/platform/refuse.ts';
import { servePublic } from '#server/platform/serve.ts';
import { defineCollection } from '#server/platform/store/collection.ts';
import { type MailContext, mailPeople, mailRoute } from './mail-people.ts';
import { openFolder, ownMailbox } from './seats.ts';

/**
 * Holds one cursor for each person, mailbox and folder, a rule kept by raiseCursor, which looks
 * for one before inserting.
 */
const cursors = defineCollection<AlertCursor & { cursorId: string; personId: string }, 'cursorId'>({
  name: 'mail-alert-cursors',
  module: 'mail',
  noun: 'cursor',
  idField: 'cursorId',
  inBackups: false,
});

const snapshot = mailRoute('GET /mail/messenger/snapshot', (context) => ({
  exists: hostLetters.count(context, openFolder(context, context.query)),
}));

/** Why the folder would not open now. A stream outlives the checks that let it begin. */
function refusalNow(context: MailContext, place: MailPlace): string | undefined {
  // The subject in the context dates from when the stream opened, so the person is read again.
  const subject = mailPeople.find(context, context.subject.personId);
  // The grant must still be stored, which ends with signing out, and must not have expired.
  const isSignedIn =
    tokenGrants.find(context, context.grant.tokenHash) && Date.parse(context.grant.expiresAt) > Date.now();
  if (!subject || !isSignedIn) return 'unauthorized';
  try {
    // Opened only for its refusal; the folder it returns is not needed.
    openFolder({ ...context, subject }, place);
    return undefined;
  } catch (failure) {
    // Only a refusal becomes an error code for the client. Other failures are thrown on, so that a
    // fault is not reported as lost access.
    if (failure instanceof Refusal) return failure.error;
    throw failure;
  }
}

const stream = mailRoute('GET /mail/messenger/stream', (context) => {
  // Resolved before the stream starts, so a folder that may not be opened is refused as an
  // ordinary request.
  const place = openFolder(context, context.query);
  const count = () => ({ exists: hostLetters.count(context, place) });

  return eventStream((writer) => {
    // Ties each event name to its own kind of data, so a mismatch fails to compile.
    const send = <Name extends keyof FolderEvents>(event: Name, data: FolderEvents[Name]) =>
      writer.send(data, { event });
    send('ready', count());
    return watchMailbox(context, place.mailbox, (change) => {
      // Comes before the folder is compared, so a password change, or a change in another folder,
      // can also end the stream.
      const error = refusalNow(context, place);
      if (error) {
        send('refused', { error });
        writer.end();
      } else if (change.name !== 'password' && change.folder === place.folder) {
        // A flag change is sent as it is; other changes send a new count of the folder.
        send(change.name, change.name === 'flags' ? change.change : count());
      }
    });
  });
});

const listCursors = mailRoute('GET /mail/messenger/alert-cursors', (context) => ({
  cursors: cursors
    .list(context, { personId: context.subject.personId })
    .map(({ mailbox, folder, lastUid }) => ({ mailbox, folder, lastUid })),
}));

const cursorInput = v.object({ mailbox: v.string(), folder: v.optional(v.string(), INBOX), lastUid: wholeNumber(1) });

const raiseCursor = mailRoute('POST /mail/messenger/alert-cursors', { body: cursorInput }, (context) => {
  const { lastUid, folder } = context.body;
  const mailbox = ownMailbox(context, context.body.mailbox);
  // Uses the address and folder name as stored, not as typed, so that one folder does not gain two
  // cursors.
  const key = { personId: context.subject.personId, mailbox: mailbox.address, folder: folderOf(mailbox, folder).name };
  const held = cursors.findBy(context, key);
  if (!held) cursors.insert(context, { ...key, lastUid });
  else if (lastUid > held.lastUid) cursors.update(context, held.cursorId, { lastUid });
  return { ok: true };
});

const pushConfig = servePublic('GET /mail/messenger/push-config', () => ({
  projectId: '',
  applicationId: '',
  apiKey: '',
  gcmSenderId: '',
}));

export const liveRoutes = [snapshot, stream, listCursors, raiseCursor, pushConfig];
