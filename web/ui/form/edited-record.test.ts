/*
 * Tests how a form saves while its record changes elsewhere, is deleted, or the reply is lost. A
 * small server in place of `fetch` lets the real request, record and form code run together, and
 * `open` wires them up; `saveField` does without it where one field is enough. The number of
 * submits matters: a save that meets another person's change to the same field stops and shows it,
 * and the next submit stores the own value.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { createRequest, NO_REPLY, type Result, succeed } from '#core/requests/request.ts';
import { editedRecord, editedSettings } from './edited-record.ts';
import { createForm } from './use-form.ts';

// Vitest lifts this above the imports, so the form code already gets the spies when it loads.
vi.mock('../feedback/toast.tsx', () => ({ toast: vi.fn(), addToToast: vi.fn() }));
afterEach(() => void vi.unstubAllGlobals());

interface Contact {
  id: string;
  updatedAt: string;
  phone: string;
  city: string;
}

/** A server with one record, which refuses outdated writes, books a key once and loses as many replies as it is told to. */
function openServer() {
  // Keys of the writes that were carried out, also of those whose reply was then lost.
  const keys = new Set<string | null>();
  const server = {
    record: { id: 'c1', updatedAt: '1', phone: '0754', city: 'Arusha' } as Contact | undefined,
    lostReplies: 0,
    /** Runs between a read and the write that follows it. */
    meanwhile: () => {},
    // Each change adds a '1' to the version: '1' becomes '11', then '111', so no two versions are
    // alike. Once the record is deleted, this does nothing.
    change(fields: Partial<Contact>) {
      if (server.record) server.record = { ...server.record, ...fields, updatedAt: `${server.record.updatedAt}1` };
    },
  };
  vi.stubGlobal('fetch', async (address: string, { method, headers, body }: RequestInit & { body: string }) => {
    if (!server.record) return Response.json({ error: 'contact_not_found' }, { status: 404 });
    if (method === 'GET') return Response.json(server.record);
    const key = new Headers(headers).get('idempotency-key');
    // Must come before the version check: a repeated write names the version that its own first
    // run has made outdated, and would be refused.
    if (keys.has(key)) return Response.json(server.record);
    server.meanwhile();
    // Emptied at once, so that a second attempt at the write does not meet yet another change.
    server.meanwhile = () => {};
    // A write that names no version counts as up to date.
    const version = new Headers(headers).get('x-record-version') ?? server.record.updatedAt;
    // Any other address is refused as outdated as well, which gives the tests a 409 that has
    // nothing to do with the contact.
    if (!address.endsWith('/c1') || version !== server.record.updatedAt)
      return Response.json({ error: 'outdated' }, { status: 409 });
    server.change(JSON.parse(body));
    keys.add(key);
    // The change and its key are booked by now, as when a connection breaks after the server has
    // done its work. With `lostReplies` at 1, this write throws and the next one is answered.
    if (server.lostReplies-- > 0) throw new TypeError('Failed to fetch');
    return Response.json(server.record);
  });
  return server;
}

type Values = Pick<Contact, 'phone' | 'city'>;

const request = createRequest();
const send = (body: Partial<Values>) => request('PUT', '/contacts/c1', { body });

/**
 * Leaves out the id and the version, so the form joins only what a person can edit.
 */
const toValues = ({ phone, city }: Contact) => ({ phone, city });
const read = async (id: string) => (await request('GET', `/contacts/${id}`)) as Result<Contact>;
const found: Contact = { id: 'c1', updatedAt: '1', phone: '0754', city: 'Arusha' };

/**
 * The form starts from `found`, which equals the server's record, so any later difference is the
 * test's own doing. Fields named in `together` are taken over as one.
 */
function open(
  submit: (values: Values, stored: Values) => Promise<Result> = (values) => send(values),
  together: (keyof Values)[] = [],
) {
  const server = openServer();
  const record = editedRecord(read, 'id', found, toValues, { together });
  return { server, form: createForm({ initial: toValues(found), record, submit }) };
}

test('a save keeps what somebody else has changed, also between its read and its write', async () => {
  const { server, form } = open();
  form.set({ phone: '0655' });
  // The save has read version '1' by then, while the server moves on to '11', so its write gets a
  // 409. To pass, the save has to read again and put the phone on the newer record.
  server.meanwhile = () => server.change({ city: 'Moshi' });
  expect(await form.submit()).toBeDefined();
  expect(server.record).toMatchObject({ phone: '0655', city: 'Moshi' });
});

test('a save may write to its record twice, since only the first write names the version that was read', async () => {
  const { server, form } = open(async ({ phone, city }) => {
    // This write moves the version from '1' to '11'. If the second one named '1' too, the server
    // would refuse it.
    const first = await send({ phone });
    return first.ok ? send({ city }) : first;
  });
  form.set({ phone: '0655', city: 'Moshi' });
  expect(await form.submit()).toBeDefined();
  expect(server.record).toMatchObject({ phone: '0655', city: 'Moshi' });
});

test('the same field is first shown, and the next save stores the own value', async () => {
  const { server, form } = open();
  form.set({ phone: '0655' });
  server.change({ phone: '0713' });
  // Both sides changed the phone, so the save stops without storing and offers the other number in
  // `others`.
  expect(await form.submit()).toBeUndefined();
  expect(server.record?.phone).toBe('0713');
  expect(form.others.value).toEqual({ phone: { value: '0713', isTheirs: true } });

  form.exchange(['phone']);
  expect(form.values.phone).toBe('0713');
  // A second exchange brings the own number back, and that is what the next submit stores.
  form.exchange(['phone']);
  await form.submit();
  expect(server.record?.phone).toBe('0655');
});

test('fields that belong together are taken together', async () => {
  const { server, form } = open(send, ['phone', 'city']);
  form.set({ phone: '0655' });
  // Only the phone was typed here, yet taking theirs has to bring their city along.
  server.change({ phone: '0713', city: 'Moshi' });
  await form.submit();
  form.exchange(['phone']);
  expect(form.values).toEqual({ phone: '0713', city: 'Moshi' });
});

test('a save repeated after a lost reply goes over nothing newer', async () => {
  const { server, form } = open();
  form.set({ phone: '0655' });
  server.lostReplies = 1;
  await form.submit();
  // Comes after the lost write, which the server did store. The next save must keep this city and
  // still store the newer phone.
  server.change({ city: 'Moshi' });
  form.set({ phone: '0656' });
  expect(await form.submit()).toBeDefined();
  expect(server.record).toMatchObject({ phone: '0656', city: 'Moshi' });
});

test.each([
  ['PUT', undefined],
  ['POST', true],
] as const)('after a lost reply, what is kept against a newer change is stored by %s too', async (method, updates) => {
  const { server, form } = open((body) => request(method, '/contacts/c1', { body, updates }));
  form.set({ phone: '0655' });
  server.lostReplies = 1;
  await form.submit();
  server.change({ phone: '0713' });
  expect(await form.submit()).toBeUndefined();
  // The third save sends the same values as the first. Under the first one's key the server would
  // only hand back the record and '0713' would stay, so this write needs a new key.
  expect(await form.submit()).toBeDefined();
  expect(server.record?.phone).toBe('0655');
});

test('what the server has tidied in a save whose reply was lost is no change of somebody else', async () => {
  const { server, form } = open();
  form.set({ phone: '0754 111 222', city: 'Moshi ' });
  server.lostReplies = 1;
  await form.submit();
  // Plays the server's tidying: the same number in international form, and the city without its
  // last space. The version changes too, so it alone cannot tell this from somebody else's change.
  server.change({ phone: '+255754111222', city: 'Moshi' });
  expect(await form.submit()).toBeDefined();
});

/** A form with one field, whose save ends as `reply` says, after which somebody else has stored `theirs`. */
async function saveField(before: unknown, typed: unknown, theirs: unknown, reply: Result) {
  // The read closes over this variable, so after the reassignment below a save finds `theirs`,
  // while form and record still start from `before`.
  let stored = { field: before };
  const submit = vi.fn(async (_values: typeof stored) => reply);
  const record = editedSettings(
    async () => succeed(stored),
    stored,
    (values) => values,
  );
  const form = createForm({ initial: stored, record, submit });
  form.set({ field: typed });
  await form.submit();
  stored = { field: theirs };
  return { form, submit };
}

// The last figure counts the calls of `submit`, the first save included: 2 means that the second
// save went through, 1 that it stopped at another person's change. An emptied 500 found as 0
// passes for the own save, but a typed 0 found as empty does not.
test.each([
  ['a text that it trimmed in a list', ['Karibu'], ['Karibu sana '], ['Karibu sana'], 2],
  ['nothing that it stored as 0', 500, null, 0, 2],
  ['a figure that somebody took away', 500, 0, null, 1],
  ['another sign', 'A', 'O+', 'O-', 1],
])('after a lost reply, %s is told from a change of somebody else', async (_what, before, typed, theirs, sent) => {
  const { form, submit } = await saveField(before, typed, theirs, NO_REPLY);
  await form.submit();
  expect(submit).toHaveBeenCalledTimes(sent);
});

test('in a form that stays open, what was saved and left alone is not written over a newer value', async () => {
  const { form, submit } = await saveField(500, null, 0, succeed({}));
  await form.submit();
  // The form saved null and has not been touched since, so it takes over the 0 now stored, both as
  // its value and as what it compares with.
  expect(submit).toHaveBeenLastCalledWith({ field: 0 }, { field: 0 });
});

test('nor is a figure over somebody else’s because 0 was saved before', async () => {
  const { form, submit } = await saveField(10, 0, 15, succeed({}));
  // The stored 15 is neither the 10 found at first nor the 0 saved since, so typing 20 has to stop
  // at it and `submit` is not called again.
  form.set({ field: 20 });
  await form.submit();
  expect(submit).toHaveBeenCalledTimes(1);
});

test('in a form that stays open, what the server has tidied is no change of somebody else', async () => {
  const { server, form } = open();
  form.set({ phone: '0754 111 222' });
  await form.submit();
  server.change({ phone: '+255754111222' });
  form.set({ phone: '0655 111 222' });
  expect(await form.submit()).toBeDefined();
  // Unlike the international form above, this number resembles nothing that the form has saved, so
  // the third save must stop.
  server.change({ phone: '0713' });
  form.set({ phone: '0656' });
  expect(await form.submit()).toBeUndefined();
});

test('in a form that stays open, what the server put in place of an emptied field is no change of somebody else', async () => {
  const { server, form } = open();
  form.set({ city: '' });
  await form.submit();
  // The form had left the city empty, so a name found there counts as the server's filling, and
  // the next city goes over it without a question.
  server.change({ city: 'Dar es Salaam' });
  form.set({ city: 'Moshi' });
  expect(await form.submit()).toBeDefined();
  expect(server.record).toMatchObject({ city: 'Moshi' });
});

test('a form that is saved step by step keeps what was typed in its other steps', async () => {
  const server = openServer();
  // `part` and `submit` read this at the moment of a save, so assigning it moves the form on to
  // another step.
  let step: keyof Values = 'city';
  const form = createForm({
    initial: toValues(found),
    record: editedRecord(read, 'id', found, toValues),
    part: () => [step],
    submit: (values) => send({ [step]: values[step] }),
  });
  form.set({ phone: '0655', city: 'Moshi' });
  // A colleague's change to what another step saves is asked about there.
  server.change({ phone: '0111' });
  await form.submit();
  expect(server.record).toMatchObject({ phone: '0111', city: 'Moshi' });
  // The phone is typed but belongs to the other step, so the form still counts as changed.
  expect(form.dirty.value).toBe(true);
  step = 'phone';
  await form.submit();
  expect(form.others.value).toMatchObject({ phone: { value: '0111', isTheirs: true } });
  // Saving again without an exchange keeps the own number.
  await form.submit();
  expect(server.record).toMatchObject({ phone: '0655', city: 'Moshi' });
  expect(form.dirty.value).toBe(false);
});

test('a record that is picked in the form is read again too', async () => {
  const server = openServer();
  // As a function of the values, the record can appear later: the blank form has none, and one
  // with a city has the contact.
  const record = ({ city }: Values) => editedRecord(read, 'id', city ? found : undefined, toValues);
  const form = createForm({ initial: { phone: '', city: '' }, record, submit: send });
  // From here the city is filled in, so the save reads the contact and keeps the city that changes
  // below.
  form.resume(toValues(found), toValues(found));
  form.set({ phone: '0655' });
  server.change({ city: 'Moshi' });
  expect(await form.submit()).toBeDefined();
  expect(server.record).toMatchObject({ phone: '0655', city: 'Moshi' });
});

test('a deleted record is not created anew', async () => {
  const { server, form } = open();
  form.set({ phone: '0655' });
  // The server now answers reads and writes alike with 404. The form has to say so and keep the
  // typed phone.
  server.record = undefined;
  expect(await form.submit()).toBeUndefined();
  expect(form.message.value).toMatch(/deleted/);
  expect(form.values.phone).toBe('0655');
});

test('a form that sends only what differs can go back to its first value after a lost reply', async () => {
  const { server, form } = open(({ phone }, stored) => send(phone === stored.phone ? {} : { phone }));
  form.set({ phone: '0655' });
  server.lostReplies = 1;
  await form.submit();
  // This is the value that the form opened with, but the lost write left '0655' on the server.
  // `submit` must be given the record as read anew; measured against the first value nothing would
  // differ, and '0655' would stay.
  form.set({ phone: '0754' });
  expect(await form.submit()).toBeDefined();
  expect(server.record?.phone).toBe('0754');
});

test('a save is not repeated because something else that the page wrote meanwhile was outdated', async () => {
  const { server, form } = open(async (values) => {
    await request('PUT', '/company-file', { body: {} });
    return send(values);
  });
  form.set({ phone: '0655' });
  await form.submit();
  // '11' stands for exactly one change. Had the 409 of the other address made the form store the
  // contact a second time, this would be '111'.
  expect(server.record?.updatedAt).toBe('11');
});

test('a form without a record says that its write was outdated, and does not try again by itself', async () => {
  openServer();
  // The server refuses this address each time. Without a record there is nothing to read again and
  // join, so one attempt has to be enough.
  const submit = vi.fn(() => request('PUT', '/company-file', { body: {} }));
  const form = createForm({ initial: {}, submit });
  await form.submit();
  expect(form.message.value).not.toBe('');
  expect(submit).toHaveBeenCalledTimes(1);
});

test('a new record whose reply was lost is not refused as a copy of itself', async () => {
  const stored: string[] = [];
  const form = createForm({
    initial: { name: 'Sales' },
    validate: ({ name }) => ({ name: stored.includes(name) && 'Taken' }),
    // `push` returns the new length, so the first submit stores the name and loses its reply, and
    // later ones succeed.
    submit: async ({ name }) => (stored.push(name) === 1 ? NO_REPLY : succeed({})),
  });
  expect(await form.submit()).toBeUndefined();
  // 'Sales' is already in `stored`, but only from the lost save that this one repeats, so
  // validation must not stop it. After this success a further submit would be a real copy and is
  // refused.
  expect(await form.submit()).toEqual({ data: {} });
  expect(await form.submit()).toBeUndefined();
});
