/*
 * Tests sending, signatures and the cleaning of letters. All but the cleaning test call setUp for
 * a company with two connected mailboxes and go through the API: the owner signs in as admin and
 * reaches both mailboxes, while the user has `accounts` alone. The cleaning test calls safeBody
 * directly.
 */
import { unzipSync } from 'fflate';
import { expect, it } from 'vitest';
import type { MailMessage } from '#contract/mail/letter.ts';
import type { Signature } from '#contract/mail/signature.ts';
import { setTruePassword } from '#server/outside/hosting/mailboxes.ts';
import { testCompany, testVisitor } from '#server/platform/testing/test-company.ts';
import { safeBody } from '../safe-html.ts';
import { hostedCompany } from '../testing/hosted-company.ts';

const SEND = '/api/mail/messenger/send';
const SIGNATURES = '/api/mail/signatures';
/**
 * The route accepts file content in base64 only, which btoa makes from plain ASCII text like that
 * used here.
 */
const file = (filename: string, content: string) => ({ filename, contentType: 'text/plain', data: btoa(content) });

async function setUp() {
  const { context } = await testCompany();
  const visitor = await testVisitor();
  const hosted = hostedCompany(context);
  const as = (address: string) => visitor.withHeaders({ authorization: `Bearer ${hosted.tokenOf(address)}` });
  // A letter that can be sent as it is, from `info` to an address outside the sandbox. Tests
  // spread it and change the part they are about.
  const letter = {
    mailbox: hosted.info,
    to: 'a@b.test',
    cc: '',
    bcc: '',
    subject: 'Hi',
    body: 'Hi',
    html: '',
    attachments: [],
  };
  return { ...hosted, context, letter, owner: as(hosted.admin), user: as(hosted.accounts) };
}

it('sends to the sandbox and the outbox, hides the Bcc, and zips under safe and distinct names', async () => {
  const { context, owner, letter, info, accounts } = await setUp();
  // The first name tries to climb out of its folder. Without its path it differs from the second
  // only in case, so the two would clash in a zip.
  const attachments = [file('../../a.txt', 'one'), file('A.txt', 'two')];
  await owner.post(SEND, { ...letter, bcc: `${accounts}; hidden@c.test`, inReplyTo: '<1@b.test>', attachments });

  // Message 1 is the first in its folder, which holds for both the Sent copy and the one that
  // arrived in the inbox.
  const address = (mailbox: string, folder: string, part = '') =>
    `/api/mail/messenger/messages/1${part}?mailbox=${mailbox}&folder=${folder}`;
  const read = async (mailbox: string, folder: string) =>
    (await owner.get<{ message: MailMessage }>(address(mailbox, folder))).message;
  // The sender's copy is the one place where the Bcc may still be read.
  expect(await read(info, 'Sent')).toMatchObject({ inReplyTo: '<1@b.test>', bcc: `${accounts}; hidden@c.test` });
  expect(JSON.stringify(await read(accounts, 'INBOX'))).not.toContain('hidden@');
  const [open, hidden] = context.outbox.messages().slice(-2);
  expect([open?.to, hidden?.to]).toEqual(['a@b.test', 'hidden@c.test']);
  expect(JSON.stringify(open)).not.toContain('hidden@');

  const zip = await owner.send('GET', address(accounts, 'INBOX', '/attachments.zip'));
  const files = Object.entries(unzipSync(new Uint8Array(await zip.arrayBuffer())));
  // The second file keeps its capital letter and gets a number, which shows that names are
  // compared without regard to case.
  expect(files.map(([name, bytes]) => `${name}: ${Buffer.from(bytes).toString()}`)).toEqual([
    'a.txt: one',
    'A (2).txt: two',
  ]);
});

it('refuses a letter that cannot go', async () => {
  const { context, owner, user, letter, info } = await setUp();
  // Each row holds a change to the good letter and the error it must cause. The 21 files have one
  // byte each, so it is their number that is refused and not their size.
  const refused = [
    [{ to: '' }, 'recipient_required'],
    [{ cc: 'Juma' }, 'invalid_recipient'],
    [{ to: 'a@b.test c@d.test' }, 'invalid_recipient'],
    [{ attachments: Array.from({ length: 21 }, () => file('a.txt', 'a')) }, 'attachments_too_large'],
  ] as const;
  for (const [change, error] of refused)
    await expect(owner.post(SEND, { ...letter, ...change })).rejects.toMatchObject({ error });
  // The user has no claim on `info`, so the answer is that it was not found and not that it is
  // forbidden.
  await expect(user.post(SEND, letter)).rejects.toMatchObject({ error: 'mailbox_not_found' });
  // Changes the password at the host only. The saved one is still there, so the refusal is about
  // the login and not about a missing password.
  setTruePassword(context, info, 'changed-outside');
  await expect(owner.post(SEND, letter)).rejects.toMatchObject({ error: 'mailbox_login_failed' });
});

it('serves a letter with nothing that runs or loads', () => {
  const html =
    '<script>x()</script><p style="color:red;background:url(https://t.test/a)" onclick="x()">Hi</p>' +
    '<a href="javascript:x()">a</a><img src="https://t.test/1" onerror="x()"><img src="/api/mail/me">';
  // The link keeps its text and loses its target. Only the remote picture is counted; the relative
  // one loses its source and would otherwise call the API when the letter is opened.
  expect(safeBody(html)).toEqual({
    bodyHtml: '<p style="color:red">Hi</p><a>a</a><img data-held-src="https://t.test/1" /><img />',
    blockedRemoteImages: 1,
  });
});

it('merges a starred signature, escapes template fields, and keeps signatures to their person', async () => {
  const { owner, user, info, accounts } = await setUp();
  const list = async () => (await owner.get<{ signatures: Signature[] }>(SIGNATURES)).signatures;
  const named = async (name: string) => (await list()).find((signature) => signature.name === name);
  const basics = { html: 'Asha', isDefault: true, disclaimer: 'Private.' };
  await owner.post(SIGNATURES, { ...basics, name: 'Plain', kind: 'plain', mailboxEmail: info });
  // The second signature is also a default, so saving it must take the mark from the first. Its
  // name field holds a tag that has to come out as text.
  await owner.post(SIGNATURES, {
    ...basics,
    name: 'Card',
    kind: 'html',
    mailboxEmail: accounts,
    fields: { fullName: '<i>Asha' },
  });
  expect((await named('Card'))?.html).toContain('&lt;i&gt;Asha');

  const { id, name, html } = (await named('Plain')) ?? {};
  // Only the id, name, html and default mark are sent, so the mailbox and the disclaimer must come
  // from the stored row. The html already contains the disclaimer, and the equal result below
  // shows that it was not added twice.
  await owner.post(SIGNATURES, { id, name, html, isDefault: true });
  expect(await named('Plain')).toMatchObject({ html, isDefault: true, mailboxEmail: info, disclaimer: 'Private.' });
  expect(await named('Card')).toMatchObject({ isDefault: false });
  // The user does own the target mailbox, so the 404 comes from the signature, which belongs to
  // the owner.
  await expect(user.post(`${SIGNATURES}/reuse`, { fromId: id, toMailbox: accounts })).rejects.toMatchObject({
    status: 404,
  });
});
