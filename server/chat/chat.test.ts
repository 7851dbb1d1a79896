/*
 * Drives the chat routes through the API of a fresh test company, with an owner and two members
 * who are given the teamwork module. A test begins with `team`, then acts through small helpers
 * that post, list or look something up as one signed-in person. Comparing two people's answers
 * about the same conversation shows who sees what. Refusals are told apart by their status or
 * error code.
 */
import { randomUUID } from 'node:crypto';
import { expect, test } from 'vitest';
import { directMessageId } from '#contract/chat/chat-ids.ts';
import type { SharedConversation, SharedMessage } from '#contract/chat/chat-records.ts';
import type { SignedIn } from '#server/platform/signed-in.ts';
import { testCompany } from '#server/platform/testing/test-company.ts';

/**
 * Encoding keeps the id within one path segment, whatever characters it holds.
 */
const pathOf = (channelId: string) => `/api/chat/conversations/${encodeURIComponent(channelId)}`;

async function team() {
  const owner = await testCompany();
  const join = () => owner.addMember({ moduleAccess: ['teamwork'] });
  return { owner, juma: join(), asha: join() };
}

/**
 * `more` is spread last, so a test can replace the random id to send the same message twice, or
 * add `threadOf`.
 */
async function say({ api }: SignedIn, channelId: string, text: string, more = {}) {
  const body = { id: randomUUID(), channelId, text, attachments: [], xrefs: [], ...more };
  return (await api.post<{ message: SharedMessage }>('/api/chat/messages', body)).message;
}

async function textsIn({ api }: SignedIn, channelId: string) {
  const { messages } = await api.get<{ messages: SharedMessage[] }>(`${pathOf(channelId)}/messages`);
  return messages.map(({ text }) => text);
}

/**
 * Undefined means that the conversation is missing from this person's overview, not merely hidden:
 * a hidden one is still listed.
 */
async function seenBy({ api }: SignedIn, channelId: string) {
  const { conversations } = await api.get<{ conversations: SharedConversation[] }>('/api/chat/overview');
  return conversations.find(({ id }) => id === channelId);
}

/**
 * The `c-` prefix makes the server create a channel rather than a group. The id keeps the first
 * name even after a rename.
 */
function open({ api }: SignedIn, name: string, privacy = 'private', members: string[] = []) {
  return api.post('/api/chat/conversations', { id: `c-${name}`, name, topic: '', privacy, members });
}

test('a private channel is closed to outsiders, the owner included, and its events carry no text', async () => {
  const { owner, juma, asha } = await team();
  const events: unknown[] = [];
  // Subscribing before the first request catches the events of both the creation and the message.
  owner.context.events.subscribe(owner.tenantId, (event) => events.push(event));
  await open(juma, 'sales', 'private', [`u-${asha.member.userId}`]);
  const { id } = await say(juma, 'c-sales', 'Secret price');

  expect(await textsIn(asha, 'c-sales')).toEqual(['Secret price']);
  expect(await seenBy(owner, 'c-sales')).toBeUndefined();
  // These are functions so that each request starts only when its refusal is awaited. In the
  // third, the owner may write in `c-general`, but the thread's first message lies in `c-sales`.
  // The fourth names a direct chat between two other people. The status is 404 in each case, so
  // the answer does not reveal that something exists.
  const attempts = [
    () => textsIn(owner, 'c-sales'),
    () => say(owner, 'c-sales', 'Hello'),
    () => say(owner, 'c-general', 'Hello', { threadOf: id }),
    () => say(owner, directMessageId(juma.member.userId, asha.member.userId), 'Hello'),
    () => owner.api.post(`${pathOf('c-sales')}/members`, { userIds: [owner.member.userId] }),
    () => owner.api.post(`/api/chat/messages/${id}/receipt`, { receipt: 'seen' }),
  ];
  for (const attempt of attempts) await expect(attempt()).rejects.toMatchObject({ status: 404 });
  expect(JSON.stringify(events)).not.toContain('Secret');
});

test('a message to an employee reaches their sign-in once, and one without a sign-in is refused', async () => {
  const { owner, juma } = await team();
  const hire = (fullName: string, email: string) =>
    owner.api.post<{ employeeId: string }>('/api/hr-payroll/employees', { fullName, email, basicSalary: 500_000 });
  // The address is built from an employee id, which the server has to resolve to the user id of
  // that employee's sign-in.
  const to = ({ employeeId }: { employeeId: string }) => directMessageId(owner.member.userId, `u-${employeeId}`);

  const address = to(await hire('Juma Mrisho', juma.member.email));
  const { id, channel } = await say(owner, address, 'Karibu');
  // The repeated id makes this a resend: the server answers with the stored message, so Juma's
  // list below holds one text.
  await say(owner, address, 'Karibu', { id });
  expect(channel).toBe(directMessageId(owner.member.userId, juma.member.userId));
  expect(await textsIn(juma, channel)).toEqual(['Karibu']);

  await juma.api.post(`/api/chat/messages/${id}/receipt`, { receipt: 'seen' });
  // Juma's mark at position 1 raises the owner's `seenTo`. The owner's own `readTo` stays 0, since
  // sending does not set a mark.
  expect(await seenBy(owner, channel)).toMatchObject({ seenTo: 1, readTo: 0 });
  await expect(say(owner, to(await hire('Baraka Moshi', '')), 'Karibu')).rejects.toMatchObject({ error: 'no_sign_in' });
});

test('deleting hides a conversation from that member alone, until the next message', async () => {
  const { juma, asha } = await team();
  await say(juma, 'c-general', 'Old');
  await asha.api.delete(pathOf('c-general'));
  expect(await seenBy(asha, 'c-general')).toMatchObject({ hidden: true });

  // "Old" has position 1, so Asha's deletion is marked at 1. "New" takes position 2, which ends
  // the hiding and is the first position she can still read.
  await say(juma, 'c-general', 'New');
  expect(await seenBy(asha, 'c-general')).toMatchObject({ hidden: false });
  expect(await textsIn(asha, 'c-general')).toEqual(['New']);
  expect(await textsIn(juma, 'c-general')).toEqual(['Old', 'New']);
});

test('a renamed channel keeps both names taken, and only its creator closes it to others', async () => {
  const { juma, asha } = await team();
  await open(juma, 'sales', 'public');
  const details = { name: 'mauzo', topic: '', privacy: 'public' };
  await juma.api.put(pathOf('c-sales'), details);

  // "sales" is refused because the id `c-sales` is still in use, "mauzo" because a channel now has
  // that name.
  for (const name of ['sales', 'mauzo']) await expect(open(asha, name)).rejects.toMatchObject({ status: 409 });
  // Asha takes part in the public channel, so she gets 403 here, not the 404 of an outsider.
  await expect(asha.api.put(pathOf('c-sales'), { ...details, privacy: 'private' })).rejects.toMatchObject({
    status: 403,
  });
});
