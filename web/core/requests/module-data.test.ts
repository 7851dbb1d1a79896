/*
 * Drives a module's calls and resources against a stubbed `fetch`, and checks what is sent, how
 * replies are read and which reads a write sets off. One `data`, which supplies the tenant `t1`,
 * serves all the tests but the last. The reloading tests keep their resources shown through an
 * `effect`, load them, and only then write, so that further reads can be told from the first ones.
 * The stub is put in place before a call and taken away after each test.
 */
import { effect } from '@preact/signals';
import { afterEach, expect, test, vi } from 'vitest';
import type { ListedOrBare, OfTenant } from '#contract/requests.ts';
import { writeInBulk } from './changes.ts';
import { createModuleData } from './module-data.ts';

/**
 * These routes exist for the compiler alone: the declaration merges them into `Requests`, from
 * which the addresses, inputs and replies below get their types.
 */
declare module '#contract/requests.ts' {
  interface Requests {
    'GET /sample/notes': { query: OfTenant & { status?: string }; reply: { notes: string[] } };
    'GET /sample/tags': { query: OfTenant; reply: ListedOrBare<'tags?', string> };
    'GET /sample/notes/:noteId/print': { reply: Blob };
    'PUT /sample/notes/:noteId': { body: OfTenant & { text: string } };
    'POST /sample/notes/:noteId/files': { form: OfTenant & { files: Blob[]; caption?: string } };
    'POST /sample/notes/:noteId/send': { body: OfTenant };
    'POST /sample/preview': { body: { text: string } };
  }
}

/**
 * Writes below `/sample` outdate the whole area, except for the two paths named here. The empty
 * list is a choice of its own and does not fall back to the area: a preview changes nothing.
 */
const data = createModuleData({
  supplies: () => ({ tenantId: 't1' }),
  changes: { '/sample/preview': [], '/sample/notes/:noteId/files': ['/sample/notes'] },
});
/**
 * The slash and the question mark would split the address if they were not encoded.
 */
const params = { noteId: 'a/b?' };

/**
 * Returns the mock's own array of calls, which grows with each request. A test can therefore take
 * it before the first call, and empty it to start counting afresh.
 */
function answerWith(reply: object) {
  const server = vi.fn<(url: string, init: RequestInit) => Promise<Response>>(async () => Response.json(reply));
  vi.stubGlobal('fetch', server);
  return server.mock.calls;
}

afterEach(() => void vi.unstubAllGlobals());

test('a call sends exactly its entry, with what the module supplies in its place', async () => {
  const sent = answerWith({ notes: [] });
  await data.call('GET /sample/notes', { query: { status: 'open' } });
  await data.call('PUT /sample/notes/:noteId', { params, body: { text: 'Hi' } });
  await data.call('POST /sample/preview', { body: { text: 'Hi' }, bare: true });
  const file = await data.call('GET /sample/notes/:noteId/print', { params, as: 'file', bare: true });
  // The supplied tenant comes first in the query or body. `bare` leaves it out, as the preview and
  // the print show, whose entries have no field for it.
  expect(sent.map(([url, { method, body }]) => [method, url, body])).toEqual([
    ['GET', '/api/sample/notes?tenantId=t1&status=open', undefined],
    ['PUT', '/api/sample/notes/a%2Fb%3F', '{"tenantId":"t1","text":"Hi"}'],
    ['POST', '/api/sample/preview', '{"text":"Hi"}'],
    ['GET', '/api/sample/notes/a%2Fb%3F/print', undefined],
  ]);
  expect(file.data).toBeInstanceOf(Blob);

  await data.call('POST /sample/notes/:noteId/files', { params, form: { files: [new Blob(), new Blob()] } });
  const form = sent.at(-1)?.[1].body;
  // Each file is appended under the same name, so two files give `files` twice. The caption that
  // was not given adds no key.
  expect(form instanceof FormData && [...form.keys()]).toEqual(['tenantId', 'files', 'files']);
});

test('a page of HTML is no file, unless a page was asked for', async () => {
  const page = () => new Response('<h1>Buy a bundle</h1>', { headers: { 'content-type': 'text/html' } });
  vi.stubGlobal('fetch', async () => page());
  const print = (as: 'file' | 'page') => data.call('GET /sample/notes/:noteId/print', { params, as, bare: true });
  // The stubbed page has status 200, no `content-disposition` and no address ending in `.html`, so
  // only its content type tells it from a real file.
  expect(await print('file')).toMatchObject({ ok: false, data: { error: 'unreadable_response' } });
  expect(await print('page')).toMatchObject({ ok: true });
});

test('a missing list is a failure unless its entry makes it optional', async () => {
  answerWith({});
  expect(await data.rows('GET /sample/notes', 'notes')).toMatchObject({ ok: false });
  // The question mark in the key turns a missing list into an empty one. Without it, as for
  // `notes` above, the same `{}` is a failure.
  expect(await data.rows('GET /sample/tags', 'tags?')).toMatchObject({ ok: true, data: [] });
  answerWith(['urgent']);
  expect(await data.rows('GET /sample/tags', 'tags?')).toMatchObject({ ok: true, data: ['urgent'] });
  // The status is still 200 here. The `error` in the body makes it a failure, even where the list
  // is optional.
  answerWith({ error: 'session_expired' });
  expect(await data.rows('GET /sample/tags', 'tags?')).toMatchObject({ ok: false });
  expect(await data.call('GET /sample/tags')).toMatchObject({ ok: false });
});

test('a list may come under its second name, and its empty fields are absent ones', async () => {
  const items = [{ lines: [{ count: 0 }] }];
  answerWith({ items: [{ text: null, lines: [{ text: null, count: 0 }] }], total: null });
  // The page's `access` decides about a null at the top of the reply: `total` stays null when
  // signed in and goes when public. Nulls within the rows go in both cases, and a count of 0
  // stays.
  const open = (access: string) => vi.stubGlobal('document', { documentElement: { dataset: { access } } });
  open('signed-in');
  expect((await data.rows('GET /sample/tags', 'tags?')).data).toEqual(items);
  expect((await data.call('GET /sample/tags')).data).toEqual({ items, total: null });
  open('public');
  expect((await data.call('GET /sample/tags')).data).toEqual({ items });
});

test('a write reloads what it changed, and a bulk action does so once', async () => {
  const sent = answerWith({ notes: [] });
  const lists = [
    data.list('GET /sample/notes', 'notes'),
    data.list('GET /sample/tags', 'tags?'),
    data.resource('GET /sms-credits/balance'),
  ];
  // Reading `data` inside an effect makes the three resources count as shown, so a write reads
  // them again at once instead of when they are next wanted.
  const hide = effect(() => lists.forEach((list) => list.data));
  const save = () => data.call('PUT /sample/notes/:noteId', { params, body: { text: '' } });

  async function readsAfter(write: () => Promise<unknown>) {
    await Promise.all(lists.map((list) => list.load()));
    // Drops the first loads, so that only requests from the write onwards are counted.
    sent.length = 0;
    await write();
    // Splitting `/api/sample/notes?tenantId=t1` at slashes and the question mark gives an empty
    // part, `api`, `sample` and `notes`, so index 3 is the name. For the credits it is `balance`.
    return sent.filter(([, { method }]) => method === 'GET').map(([url]) => url.split(/[/?]/)[3]);
  }

  expect(await readsAfter(save)).toEqual(['notes', 'tags']);
  // The word `send` in the path adds the SMS credits to what the write outdates.
  expect(await readsAfter(() => data.call('POST /sample/notes/:noteId/send', { params }))).toContain('balance');
  // Two saves one after the other would read both lists twice; the bulk action holds this back to
  // one round.
  expect(await readsAfter(() => writeInBulk(() => save().then(save)))).toEqual(['notes', 'tags']);
  expect(
    await readsAfter(() => data.call('POST /sample/notes/:noteId/files', { params, form: { files: [] } })),
  ).toEqual(['notes']);
  expect(await readsAfter(() => data.call('POST /sample/preview', { body: { text: '' }, bare: true }))).toEqual([]);
  hide();
});

test('after a lost reply what is shown is read again, and stays while nothing answers', async () => {
  let notes = ['Active'];
  let isAnswering = true;
  vi.stubGlobal('fetch', async (_: string, { method }: RequestInit) => {
    // The write takes effect before its reply is lost, so the page cannot know whether it was
    // saved.
    if (method !== 'GET') notes = ['Suspended'];
    if (method !== 'GET' || !isAnswering) throw new TypeError('Failed to fetch');
    return Response.json({ notes });
  });
  const list = data.list('GET /sample/notes', 'notes');
  const hide = effect(() => [list].forEach((shown) => shown.data));
  await list.load();
  const save = () => data.call('PUT /sample/notes/:noteId', { params, body: { text: '' } });

  isAnswering = false;
  await save();
  // The reads fail as well at this point, and a failed reread must not clear the list. Only the
  // second save, with reads answering again, brings `Suspended` to the screen.
  await vi.waitFor(() => expect(list.data).toEqual(['Active']));
  isAnswering = true;
  await save();
  await vi.waitFor(() => expect(list.data).toEqual(['Suspended']));
  hide();
});

test('a call that departs from its entry does not compile', async () => {
  answerWith({});
  // @ts-expect-error: no such path
  await data.call('GET /sample/note');
  // @ts-expect-error: a field is missing
  await data.call('PUT /sample/notes/:noteId', { params, body: {} });
  // @ts-expect-error: a parameter is missing
  await data.call('PUT /sample/notes/:noteId', { body: { text: '' } });
  // @ts-expect-error: the entry takes no company
  await data.call('POST /sample/preview', { body: { text: '' } });
  // @ts-expect-error: nothing supplies the company
  await createModuleData().call('GET /sample/notes');
  // @ts-expect-error: the list is required
  await data.rows('GET /sample/notes', 'notes?');
});

test('a module may bound the wait for a read, and take a success without a body', async () => {
  const patient = createModuleData({ mayBeEmpty: true, readPatience: { ms: 10, failure: () => 'Try again.' } });
  vi.stubGlobal('fetch', async () => new Response('', { status: 200 }));
  expect(await patient.call('POST /sample/preview', { body: { text: 'Hi' } })).toMatchObject({ ok: true, data: {} });
  // This promise never settles, so the result can only come from the 10 ms limit on reads.
  vi.stubGlobal('fetch', () => new Promise(() => {}));
  expect(await patient.call('GET /sample/tags', { query: { tenantId: 't1' } })).toMatchObject({
    ok: false,
    data: { message: 'Try again.' },
  });
});
