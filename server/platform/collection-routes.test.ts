/*
 * Drives a small trial area through its API to check what collection routes and uploads promise:
 * merging, audit, rollback, repeated and abandoned writes, branch and module access, and how files
 * are served. The area is defined once, when the module loads, and its routes are shared by the
 * tests. Each test founds a company of its own, so counts and numbers start afresh. Requests go
 * through `api`, while `context` looks straight into the store to see what a request left behind.
 */
import * as v from 'valibot';
import { describe, expect, it, vi } from 'vitest';
import type { RecordRequests } from '#contract/requests.ts';
import { defineArea } from './area.ts';
import { auditRecords } from './audit.ts';
import { addBranch } from './company/locations.ts';
import { issueToken } from './company/tokens.ts';
import { fewAtATime } from './few-at-a-time.ts';
import { fileReply, storeFile, storePicture, uploadedFile } from './files.ts';
import { refuse } from './refuse.ts';
import { serveCollection } from './serve-collection.ts';
import { serve } from './serve.ts';
import { defineCollection, type Stored } from './store/collection.ts';
import { nextNumber } from './store/counters.ts';
import { testCompany, testVisitor } from './testing/test-company.ts';

interface Note {
  noteId: string;
  number: string;
  text: string;
  status: string;
  branchId: string;
}

type Notes = RecordRequests<{
  path: '/trial/notes';
  id: 'noteId';
  row: Note;
  list: 'notes';
  query: { status?: string };
  body: { text: string; status?: string; branchId?: string };
}>;

/**
 * Merges the trial routes into the contract's `Requests`, so that the paths, bodies and replies
 * used with `serve` below are typed like those of real routes.
 */
declare module '#contract/requests.ts' {
  interface Requests extends Notes {
    'POST /trial/imports': { body: { texts: string[] }; reply: { imported: number; places: number[] } };
    'POST /trial/pictures': { form: { file: Blob }; reply: { url: string } };
    'POST /trial/files': { form: { file: Blob }; reply: { fileName: string } };
    'GET /trial/files/:name': { reply: Blob };
  }
}

/**
 * The noun shapes what callers see: a missing record is refused as `comment_not_found`. `byBranch`
 * makes the routes set a `branchId` on saving and narrow lists to the member's branches.
 */
const notes = defineCollection<Note, 'noteId'>({
  name: 'crm-comments',
  module: 'crm',
  noun: 'comment',
  idField: 'noteId',
  byBranch: true,
});
/**
 * Errors waiting to be thrown by the import route. A test pushes one, and the route takes it out
 * again, so that a retry of the same import goes through.
 */
const failures: Error[] = [];
const upload = { body: v.object({ file: uploadedFile }) };

// Members of `crm` may read and write, those of `hotel` may read. The table of modules under
// `access` rests on this difference.
defineArea({
  modules: ['crm'],
  readModules: ['hotel'],
  routes: [
    serveCollection(notes, {
      path: '/trial/notes',
      listKey: 'notes',
      filters: ['status'],
      body: v.object({ text: v.string(), status: v.optional(v.string(), 'open'), branchId: v.optional(v.string()) }),
      // An update keeps the number it finds, so just a create draws from the counter. A number
      // sent by the caller is dropped by the body's schema before it gets here.
      prepare: (context, input, previous) => ({ ...input, number: previous?.number ?? nextNumber(context, 'N-') }),
      // Sends first and refuses afterwards, on purpose: by then the record, its number and the
      // message all exist, and the refusal has to undo all three.
      afterSave(context, note) {
        context.outbox.send({ channel: 'sms', to: context.tenantId, text: note.text });
        if (note.text === 'refused') refuse(409, 'not_wanted', ['Not wanted.', 'Haitakiwi.']);
      },
    }),
    serve('POST /trial/imports', { body: v.object({ texts: v.array(v.string()) }) }, (context) =>
      fewAtATime(context.body.texts, (few, start) => {
        // The rows go in before the failure is thrown, so a broken step has something to roll
        // back.
        for (const text of few) notes.insert(context, { text, number: '', status: 'open' });
        // The first step starts at 0 and is spared, which leaves one finished step behind whenever
        // an import breaks off.
        const failure = start > 0 && failures.pop();
        if (failure) throw failure;
        // The steps' replies are joined into one: the counts add up and the lists are strung
        // together. For 50 texts that gives `imported: 50` and `places: [0, 20, 40]`.
        return { imported: few.length, places: [start] };
      }),
    ),
    serve('POST /trial/pictures', upload, (context) => storePicture(context, context.body.file)),
    serve('POST /trial/files', upload, (context) => storeFile(context, context.body.file)),
    serve('GET /trial/files/:name', (context) => fileReply(context, context.params.name)),
  ],
});

const NOTES = '/api/trial/notes';

/**
 * Claims `image/png` whatever the bytes are, so that a test can tell whether the claim or the
 * content decides.
 */
function formWith(bytes: number[], name: string): FormData {
  const form = new FormData();
  form.set('file', new File([new Uint8Array(bytes)], name, { type: 'image/png' }));
  return form;
}

describe('a collection', () => {
  it('is created, merged, filtered and deleted, with an audit trail', async () => {
    const { api, context, tenantId } = await testCompany();
    // The foreign `tenantId` is not part of the body's schema and has no effect; the merged record
    // below still carries the company's own.
    const { noteId } = await api.post<Note>(NOTES, { text: 'Call Juma', tenantId: 'tenant-other' });
    const merged = await api.patch(`${NOTES}/${noteId}`, { status: 'done', number: 'forged' });
    expect(merged).toMatchObject({ text: 'Call Juma', status: 'done', number: 'N-0001', tenantId });
    // The note is `done` by now, so the filter for `open` leaves nothing.
    expect(await api.get(`${NOTES}?status=open`)).toEqual({ notes: [] });

    await api.delete(`${NOTES}/${noteId}`);
    await expect(api.get(`${NOTES}/${noteId}`)).rejects.toMatchObject({ status: 404, error: 'comment_not_found' });

    // The trail outlives the record it tells of, and is listed in the order in which it was
    // written.
    const trail = auditRecords.list(context, { entityId: noteId });
    expect(trail.map(({ action }) => action)).toEqual(['created', 'updated', 'deleted']);
  });

  it('keeps nothing of a refused write: no record, no number, no message', async () => {
    const { api, context, tenantId } = await testCompany();
    // Fails in validation, before `prepare` has drawn a number. The next request gets as far as
    // `afterSave`.
    await expect(api.post(NOTES, { text: 5 })).rejects.toMatchObject({ status: 400, details: { field: 'text' } });
    await expect(api.post(NOTES, { text: 'refused' })).rejects.toMatchObject({ status: 409 });
    await api.post(NOTES, { text: 'kept' });

    // The refused note had taken N-0001 already. That the kept one bears it shows that the counter
    // was rolled back too.
    expect(notes.list(context)).toMatchObject([{ number: 'N-0001' }]);
    expect(context.outbox.messages().filter(({ to }) => to === tenantId)).toMatchObject([{ text: 'kept' }]);
  });

  it('does a repeated write once', async () => {
    const { api, context } = await testCompany();
    const keyed = api.withHeaders({ 'idempotency-key': 'one' });
    expect(await keyed.post(NOTES, { text: 'Pay' })).toEqual(await keyed.post(NOTES, { text: 'Pay' }));
    expect(notes.count(context)).toBe(1);
  });

  it('does each step of a long import once, though it breaks off or arrives twice, and lets others in between', async () => {
    const { api, context } = await testCompany();
    const texts = Array.from({ length: 50 }, (_, place) => `Note ${place}`);
    const send = (key: string) =>
      api.withHeaders({ 'idempotency-key': key }).post<{ places: number[] }>('/api/trial/imports', { texts });
    // Swallows the one error log that the 500 below is expected to cause.
    vi.spyOn(console, 'error').mockReturnValueOnce();
    failures.push(new Error('The power went.'));
    await expect(send('broken')).rejects.toMatchObject({ status: 500 });
    // The steps start at 0, 20 and 40. The second one fails, and its 20 rows are undone, so the
    // first 20 remain.
    expect(notes.count(context)).toBe(20);
    // The same key resumes at 20. The reply still covers place 0, whose step ran in the earlier
    // request.
    expect(await send('broken')).toEqual({ imported: 50, places: [0, 20, 40] });

    const [first, second, between] = await Promise.all([
      send('twice'),
      send('twice'),
      api.get<{ notes: Note[] }>(NOTES),
    ]);
    expect(second).toEqual(first);
    // 50 from `broken` and 50 from `twice`; the doubled request adds none of its own.
    expect(notes.count(context)).toBe(100);
    // The read was answered before the import had finished.
    expect(between.notes.length).toBeLessThan(100);
  });

  it('gives a write up for good, unless it is done or has begun', async () => {
    const { api, context } = await testCompany();
    const send = (key: string, text: string, more = {}) =>
      api.withHeaders({ 'idempotency-key': key, ...more }).post(NOTES, { text });
    const GIVE_UP = { 'x-give-up': '1' };
    const late = { status: 409, error: 'given_up' };
    // Giving up comes first here, for a key that has done nothing yet. The key is then spent, so
    // the write itself is refused when it arrives late.
    await expect(send('lost', 'Old', GIVE_UP)).rejects.toMatchObject(late);
    await expect(send('lost', 'Old')).rejects.toMatchObject(late);
    // This write was done before it was given up, so giving up answers with the reply of the first
    // request.
    expect(await send('done', 'Kept')).toEqual(await send('done', 'Kept', GIVE_UP));

    const texts = Array.from({ length: 50 }, () => 'Row');
    const load = (key: string, more = {}) =>
      api.withHeaders({ 'idempotency-key': key, ...more }).post('/api/trial/imports', { texts });
    await expect(load('idle', GIVE_UP)).rejects.toMatchObject(late);
    vi.spyOn(console, 'error').mockReturnValueOnce();
    failures.push(new Error('The power went.'));
    await expect(load('begun')).rejects.toMatchObject({ status: 500 });
    // One step of 20 is already stored, so giving up carries the import through to its end instead
    // of leaving a part.
    expect(await load('begun', GIVE_UP)).toMatchObject({ imported: 50 });
    // 50 rows of `begun` and the one note `Kept`; `lost` and `idle` left nothing.
    expect(notes.count(context)).toBe(51);
  });

  it('lets others read while somebody works alone, and keeps what they saved meanwhile when that fails', async () => {
    const { api, context } = await testCompany();
    let saving: Promise<unknown> | undefined;
    const work = context.db.alone(async () => {
      notes.insert(context, { text: 'half of a restore', number: '', status: 'open' });
      // Started but not awaited, so that the work goes on to fail while this write is under way.
      // It is awaited once the work has been rejected, before the store is checked.
      saving = api.post(NOTES, { text: 'kept' });
      expect((await api.get<{ notes: Note[] }>(NOTES)).notes).toHaveLength(1);
      throw new Error('The disk is full.');
    });
    await expect(work).rejects.toThrow('The disk is full.');
    await saving;
    expect(notes.list(context)).toMatchObject([{ text: 'kept' }]);
  });

  // The version is the record's `updatedAt`. The first put matches it and changes it, so the
  // second, sent with the same version, rests on a state that is gone.
  it('refuses a write that rests on an older state of its record', async () => {
    const { api } = await testCompany();
    const { noteId, updatedAt } = await api.post<Stored<Note>>(NOTES, { text: 'Call Juma' });
    const sent = api.withHeaders({ 'x-record-version': updatedAt });
    await sent.put(`${NOTES}/${noteId}`, { status: 'done' });
    const late = sent.put(`${NOTES}/${noteId}`, { text: 'Call Asha' });
    await expect(late).rejects.toMatchObject({ status: 409, error: 'outdated' });
  });
});

describe('access', () => {
  it('holds a member to their branches', async () => {
    const owner = await testCompany();
    const { branchId } = addBranch(owner.context, { name: 'Mwanza' });
    const { noteId } = await owner.api.post<Note>(NOTES, { text: 'Head office' });
    const { api } = owner.addMember({ moduleAccess: ['crm'], accessAllBranches: false, branchIds: [branchId] });

    // The member names no branch and has one, so the note lands there.
    expect(await api.post(NOTES, { text: 'Mine' })).toMatchObject({ branchId });
    // Asking for the owner's branch does not widen the view: the head office note stays out.
    expect(await api.inBranch(owner.branchId).get(NOTES)).toMatchObject({ notes: [{ text: 'Mine' }] });
    // A record outside the member's branches is answered as missing, whereas naming a closed
    // branch in the body, as below, is forbidden outright.
    await expect(api.put(`${NOTES}/${noteId}`, {})).rejects.toMatchObject({ status: 404 });
    await expect(api.post(NOTES, { text: 'x', branchId: owner.branchId })).rejects.toMatchObject({ status: 403 });
  });

  // Each row gives a member and the statuses expected for reading and for writing. The last one
  // has a wide role, but `moduleAccess` holds them to `hotel`, which may read and not write.
  it.each([
    [{ roles: ['accountant'] }, 403, 403],
    [{ roles: ['sales_ops'] }, 200, 201],
    [{ roles: ['company_admin'], moduleAccess: ['hotel'] }, 200, 403],
  ])('checks the modules of %o', async (member, read, write) => {
    const { api } = (await testCompany()).addMember(member);
    expect((await api.send('GET', NOTES)).status).toBe(read);
    expect((await api.send('POST', NOTES, { text: 'x' })).status).toBe(write);
  });

  // The first three tokens are accepted but do not cover this write, hence 403. A token of another
  // kind, or one that has run out, does not count as a session at all, hence 401.
  it.each([
    [{ readOnly: true }, 403],
    [{ paths: ['/api/elsewhere'] }, 403],
    [{ routes: [`GET ${NOTES}`] }, 403],
    [{ kind: 'portal' }, 401],
    [{ lifetimeMs: -1 }, 401],
  ])('refuses a write with a token of %o', async (limits, status) => {
    const { api, context } = await testCompany();
    const { token } = issueToken(context, context.userId, limits);
    const limited = api.withHeaders({ authorization: `Bearer ${token}` });
    await expect(limited.post(NOTES, { text: 'x' })).rejects.toMatchObject({ status });
  });
});

describe('uploads', () => {
  it('publishes only real pictures, under a generated name', async () => {
    const { api } = await testCompany();
    // The bytes are the start of a JPEG, while the name says HTML and the type says PNG. The
    // `.jpg` in the address shows that the content decides and that the sent name is not used.
    const { url } = await api.post<{ url: string }>('/api/trial/pictures', formWith([0xff, 0xd8, 0xff], '../a.html'));
    expect(url).toMatch(/^\/api\/media\/[0-9a-f]{32}\.jpg$/);
    expect((await (await testVisitor()).send('GET', url)).headers.get('content-type')).toBe('image/jpeg');
    // A picture's name and type do not help when the bytes are plain text.
    await expect(api.post('/api/trial/pictures', formWith([60, 115], 'a.png'))).rejects.toMatchObject({ status: 415 });
  });

  it('hands a private file only to its company, as a download', async () => {
    const [own, other] = [await testCompany(), await testCompany()];
    const { fileName } = await own.api.post<{ fileName: string }>('/api/trial/files', formWith([60], 'a.html'));
    const response = await own.api.send('GET', `/api/trial/files/${fileName}`);
    // As an attachment, an uploaded HTML page is saved by the browser instead of being shown as a
    // page of this site.
    expect(response.headers.get('content-disposition')).toMatch(/^attachment/);
    expect((await other.api.send('GET', `/api/trial/files/${fileName}`)).status).toBe(404);
    // The address for published pictures does not hand out the private file either.
    expect((await other.api.send('GET', `/api/media/${fileName}`)).status).toBe(404);
  });
});
