/*
 * Drives the mail routes over HTTP against a test company with hosted mailboxes, covering sign-in,
 * access, the life of a letter, and the live stream. Each test calls setUp for a company of its
 * own, then acts as a visitor without a token, as the user of one mailbox, or as the owner. Steps
 * within a test build on each other, since UIDs, saved passwords and sign-ins carry over from one
 * request to the next.
 */
import { expect, it } from 'vitest';
import type { MailMessage } from '#contract/mail/letter.ts';
import { deliverLetter } from '#server/outside/hosting/letters.ts';
import { testCompany, testVisitor } from '#server/platform/testing/test-company.ts';
import { hostedCompany, MAILBOX_PASSWORD } from './testing/hosted-company.ts';

const MESSENGER = '/api/mail/messenger';
/**
 * Matches a refusal by its error code alone, leaving the wording free to change.
 */
const refusal = (error: string) => ({ error });

/**
 * The user holds a token for the info mailbox and the owner one for the administrator. The helper
 * list reads a folder as the user and rejects when the request is refused.
 */
async function setUp() {
  const company = await testCompany();
  const visitor = await testVisitor();
  const hosted = hostedCompany(company.context);
  const bearing = (token: string) => visitor.withHeaders({ authorization: `Bearer ${token}` });
  const user = bearing(hosted.tokenOf(hosted.info));
  const list = async (folder = 'INBOX') =>
    (await user.get<{ messages: MailMessage[] }>(`${MESSENGER}/messages?mailbox=${hosted.info}&folder=${folder}`))
      .messages;
  return { ...hosted, company, visitor, bearing, user, list, owner: bearing(hosted.tokenOf(hosted.admin)) };
}

it('signs the administrator in by a code and a user by password, with limited attempts', async () => {
  const { company, visitor, bearing, admin, info } = await setUp();
  // The email is sent in capitals to show that case does not matter when identifying someone.
  expect(await visitor.post('/api/mail/auth/identify', { email: admin.toUpperCase() })).toEqual({ kind: 'admin' });
  const { challengeId } = await visitor.post<{ challengeId: string }>('/api/mail/auth/otp/start', { email: admin });
  // Reads the six-digit code from the last message in the company's outbox.
  const code = /\d{6}/.exec(company.context.outbox.messages().at(-1)?.text ?? '')?.[0];
  const { token } = await visitor.post<{ token: string }>('/api/mail/auth/otp/verify', { challengeId, code });
  expect(await bearing(token).get('/api/mail/me')).toMatchObject({ isAdmin: true, seats: { length: 2 } });

  const signIn = (password: string) => visitor.post('/api/mail/auth/password', { email: info, password });
  for (let miss = 0; miss < 5; miss++) await expect(signIn('no')).rejects.toMatchObject(refusal('invalid_credentials'));
  // The password is right this time, yet five misses have used up the tries, and a try is spent
  // before the password is checked.
  await expect(signIn(MAILBOX_PASSWORD)).rejects.toMatchObject(refusal('too_many_requests'));
});

it("keeps a user out of another's mailbox, and away from every password", async () => {
  const { user, accounts, info, domain, whmcsServiceId } = await setUp();
  // One body carries the fields of all the routes below, each naming the other mailbox, so that
  // requests get past input checks and are refused for the mailbox itself.
  const body = { mailbox: accounts, email: accounts, folder: 'INBOX', fromFolder: 'INBOX', toFolder: 'Trash' };
  const fields = { uids: [1], add: [], remove: [], name: 'X', senderName: 'X', lastUid: 1, password: MAILBOX_PASSWORD };
  const letter = { to: 'a@b.test', cc: '', bcc: '', subject: '', body: '', html: 'X', attachments: [] };
  const look = { isDefault: false, mailboxEmail: accounts, avatarUrl: 'data:image/png;base64,AA==' };
  const files = ['messages/1/attachment', 'messages/1/attachments.zip'];
  const reads = ['folders', 'messages', 'messages/1', 'latest', 'snapshot', 'stream', ...files];
  const filings = ['1/flags', 'flags', 'archive', 'unarchive', 'spam', 'trash', 'move'].map(
    (way) => `messenger/messages/${way}`,
  );
  const written = ['folders', 'alert-cursors', 'send', 'drafts'].map((way) => `messenger/${way}`);
  const writes = [
    ...written,
    'mailbox-profiles',
    'mailbox-profiles/avatar',
    'mailboxes/stow',
    'mailboxes/resume',
    'signatures',
  ];
  // The answer is that the mailbox was not found, so it does not reveal that the mailbox exists.
  const missing = refusal('mailbox_not_found');
  for (const path of reads)
    await expect(user.get(`${MESSENGER}/${path}?mailbox=${accounts}`), path).rejects.toMatchObject(missing);
  for (const path of [...filings, ...writes, 'mailboxes/password', 'mailboxes/password/verify']) {
    await expect(
      user.post(`/api/mail/${path}`, { ...body, ...fields, ...letter, ...look }),
      path,
    ).rejects.toMatchObject(missing);
  }

  // These are refused for the caller's role, even where the mailbox named is the user's own.
  const forAdministrators = {
    'mailboxes/password/reveal': { email: info },
    mailboxes: { whmcsServiceId, localPart: 'x', domain, password: MAILBOX_PASSWORD, quotaMb: 0 },
    'panel/login': { whmcsServiceId, service: 'cpaneld' },
    sso: { destination: 'clientarea' },
  };
  for (const [path, sent] of Object.entries(forAdministrators)) {
    await expect(user.post(`/api/mail/${path}`, sent), path).rejects.toMatchObject(refusal('admin_only'));
  }
  // The service has two mailboxes, but the user sees one; toMatchObject also compares the length
  // of an array.
  expect(await user.get(`/api/mail/mailboxes?whmcsServiceId=${whmcsServiceId}`)).toMatchObject({
    mailboxes: [{ email: info }],
  });
});

it('never reuses a UID, leaves a peeked letter unread, and purges in the trash', async () => {
  const { company, user, info, list } = await setUp();
  // Covers three steps of the preview: the style is dropped with its contents, the references are
  // decoded, and the non-breaking space becomes a plain one.
  const bodyHtml = '<style>p{}</style><p>Juma&nbsp;&lt;juma@a.test&gt;</p>';
  for (const subject of ['One', 'Two']) deliverLetter(company.context, info, { subject, bodyHtml });
  expect(await list()).toMatchObject([{ preview: 'Juma <juma@a.test>' }, {}]);
  await user.get(`${MESSENGER}/messages/1?mailbox=${info}&folder=INBOX`);
  // Peeking must leave letter 2 without a flag, while the plain read before it marks letter 1.
  await user.get(`${MESSENGER}/messages/2?mailbox=${info}&folder=INBOX&peek=1`);
  // Newest first, so the peeked letter 2 comes before letter 1.
  expect((await list()).map(({ flags }) => flags?.length)).toEqual([0, 1]);

  const file = (way: string, folder: string, uid: number) =>
    user.post(`${MESSENGER}/messages/${way}`, { mailbox: info, folder, uids: [uid] });
  await file('archive', 'INBOX', 2);
  // The UID is 1 here because the archive numbers its own letters, and this is its first.
  await file('unarchive', 'Archive', 1);
  // Back in the inbox the letter gets 3 and not its old 2, so a client cannot mistake it for the
  // one it knew.
  expect(await list()).toMatchObject([{ uid: 3, subject: 'Two' }, { uid: 1 }]);
  expect(await file('trash', 'INBOX', 3)).toEqual({ purged: false });
  // The letter that was 3 in the inbox is the first in the trash, so it is purged there as 1.
  expect(await file('trash', 'Trash', 1)).toEqual({ purged: true });
  expect(await list('Trash')).toEqual([]);

  // The lower UID is sent second, to show that a cursor does not go back.
  for (const lastUid of [3, 2])
    await user.post(`${MESSENGER}/alert-cursors`, { mailbox: info, folder: 'INBOX', lastUid });
  expect(await user.get(`${MESSENGER}/alert-cursors`)).toMatchObject({ cursors: [{ lastUid: 3 }] });
});

it('streams arrivals and flags, and tells a stale password from a disconnected mailbox', async () => {
  const { company, user, owner, info, list } = await setUp();
  const stream = await user.send('GET', `${MESSENGER}/stream?mailbox=${info}&folder=INBOX`);
  await company.api.post('/api/hosting-sandbox/letters', { mailbox: info, from: 'a@b.test', subject: 'Order 42' });
  // Reading the letter marks it as seen, which is what causes the flags event.
  await user.get(`${MESSENGER}/messages/1?mailbox=${info}&folder=INBOX`);
  await company.api.post('/api/hosting-sandbox/password', { mailbox: info, password: 'changed-outside' });
  // The text is complete only once the stream ends, so this also shows that the refusal closes it.
  expect((await stream.text()).match(/(?<=event: )\w+/g)).toEqual(['ready', 'mail', 'flags', 'refused']);

  const stale = refusal('mailbox_login_failed');
  await expect(list()).rejects.toMatchObject(stale);
  // While the saved password is stale, the user cannot set a new one either.
  await expect(
    user.post('/api/mail/mailboxes/password', { email: info, password: 'taken-over' }),
  ).rejects.toMatchObject(stale);
  // Giving the password now in force at the host connects the mailbox again.
  await user.post('/api/mail/mailboxes/password/verify', { email: info, password: 'changed-outside' });
  expect(await list()).toHaveLength(1);
  await user.post('/api/mail/mailboxes/stow', { email: info });
  // A mailbox put away on purpose has its own code, so a client need not ask for a password as if
  // it were wrong.
  await expect(list()).rejects.toMatchObject(refusal('mailbox_stowed'));

  await owner.post('/api/mail/mailboxes/password', { email: info, password: 'chosen-by-the-owner' });
  // The owner's change signs the user out, so the refusal now concerns the token and not the
  // mailbox.
  await expect(list()).rejects.toMatchObject(refusal('unauthorized'));
});
