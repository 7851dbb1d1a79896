/*
 * Tests the sync against a page whose requests gather in `sent` in the order they leave and are
 * answered by hand, so each test decides what the server says and when. A change starts a read at
 * once and a write after 350 ms, which is why `sent[0]` can be answered before any time has
 * passed. The last test does the same for a list changed without a sync.
 */
import { expect, test, vi } from 'vitest';
import { openFakePage, type SentRequest, signInTo } from '../session/testing/fake-page.ts';
import { VexlaBlobSync } from './blob-sync.ts';
import { writeStored } from './storage.ts';
import { changeTenantBlob } from './tenant-blob.ts';

interface Plot {
  id: string;
  name: string;
}

const plot = (id: string, name = id): Plot => ({ id, name });
const replyOf = (version: string, ...plots: Plot[]) => ({ updatedAt: version, data: { plots } });

function syncPlots(...plots: Plot[]) {
  const local = { plots };
  const source = {
    // Copies only the outer object. The sync finds changes by comparing with data it noted
    // earlier, which may hold the same list, so `add` replaces the list instead of adding to it in
    // place.
    loadLocal: () => ({ ...local }),
    applyRemote: vi.fn((data: object) => void Object.assign(local, data)),
    onRefused: vi.fn(),
  };
  const sync = VexlaBlobSync('plots', source);
  function add(id: string) {
    local.plots = [...local.plots, plot(id)];
    sync.push();
  }
  return { ...sync, local, add, shown: source.applyRemote, refused: source.onRefused };
}

const methodsOf = (sent: SentRequest[]) => sent.map(({ method }) => method);

test("a burst of changes is one write, put on the server's copy and naming its version", async () => {
  const sent = openFakePage();
  const sync = syncPlots();
  // The second push takes up the read that the first one started and begins the 350 ms anew, hence
  // a single GET and a single PUT.
  for (const id of ['a', 'b']) sync.add(id);
  await sent[0]?.answer(replyOf('v1', plot('office')));
  await vi.advanceTimersByTimeAsync(350);
  expect(methodsOf(sent)).toEqual(['GET', 'PUT']);
  expect(sent[1]?.body).toMatchObject({ data: { plots: [plot('office'), plot('a'), plot('b')] } });
  expect(sent[1]?.headers.get('x-record-version')).toBe('v1');

  await sent[1]?.answer({ updatedAt: 'v2' });
  expect(sync.shown).toHaveBeenLastCalledWith({ plots: [plot('office'), plot('a'), plot('b')] });
  // The write has already shown v2, so the empty list in this reply must not be applied.
  void sync.pull();
  await sent[2]?.answer(replyOf('v2'));
  expect(sync.shown).toHaveBeenCalledTimes(1);
});

test('what somebody stored in between is read before the next try', async () => {
  const sent = openFakePage();
  const sync = syncPlots();
  sync.add('a');
  await sent[0]?.answer(replyOf('v1'));
  await vi.advanceTimersByTimeAsync(350);
  // A 409 starts the next round without another delay: a new read, then a write on what it
  // brought.
  await sent[1]?.answer({ error: 'outdated' }, 409);
  await sent[2]?.answer(replyOf('v2', plot('office')));
  expect(sent[3]?.body).toMatchObject({ data: { plots: [plot('office'), plot('a')] } });
});

test("a value that the module keeps against a colleague's is told as having replaced it", async () => {
  const sent = openFakePage();
  const local = { plots: [plot('a', 'Paid')] };
  const onClash = vi.fn();
  const sync = VexlaBlobSync<typeof local>('plots', {
    loadLocal: () => ({ ...local }),
    applyRemote: vi.fn(),
    // Puts 'Paid' back although only b was changed here. The joined document has the colleague's
    // 'Changed', the permitted one does not, and that difference is what gets told.
    permitted: (_stored, { plots }) => ({ plots: plots.map((own) => (own.id === 'a' ? plot('a', 'Paid') : own)) }),
    onClash,
  });
  local.plots = [...local.plots, plot('b')];
  sync.push();
  await sent[0]?.answer(replyOf('v1', plot('a', 'Changed')));
  await vi.advanceTimersByTimeAsync(350);
  // Clashes are told only after the write has succeeded.
  await sent[1]?.answer({ updatedAt: 'v2' });
  expect(onClash.mock.lastCall).toMatchObject([[{ own: 'Paid', theirs: 'Changed', hasReplaced: true }]]);
});

test('a change made while the network was gone for a moment leaves as soon as it is back', async () => {
  const sent = openFakePage();
  const sync = syncPlots();
  sync.add('a');
  // A failed read is not taken up by the push, which reads again when its delay is over.
  await sent[0]?.answer({ error: 'unavailable' }, 503);
  await vi.advanceTimersByTimeAsync(350);
  await sent[1]?.answer(replyOf('v1'));
  expect(methodsOf(sent)).toEqual(['GET', 'GET', 'PUT']);
});

test('a server that refuses a push still shows what the others changed, and is asked without our own member', async () => {
  const sent = openFakePage();
  const sync = syncPlots();
  sync.add('a');
  await sent[0]?.answer(replyOf('v1', plot('office')));
  await vi.advanceTimersByTimeAsync(350);
  expect(sent[1]?.body).toHaveProperty('data.pushes');
  await sent[1]?.answer({ error: 'invalid' }, 400);
  // The second try uses the same stored copy without reading again, and differs only in lacking
  // `pushes`.
  expect(sent[2]?.body).toEqual({ data: { plots: [plot('office'), plot('a')] } });
  await sent[2]?.answer({ error: 'too_large' }, 413);
  expect(sync.shown).toHaveBeenLastCalledWith({ plots: [plot('office'), plot('a')] });

  // The change is still unsent, so this pull sends it. As the plain write failed too, `pushes` was
  // not to blame and is named again, which makes one read and two writes.
  void sync.pull();
  await sent[3]?.answer(replyOf('v2', plot('office', 'Renamed')));
  await sent[4]?.answer({ error: 'invalid' }, 400);
  await sent[5]?.answer({ error: 'too_large' }, 413);
  expect(sync.shown).toHaveBeenLastCalledWith({ plots: [plot('office', 'Renamed'), plot('a')] });
  expect(sync.refused).toHaveBeenCalledTimes(1);
});

test('a closing page writes what the server is known to hold, and leaves the rest to the next one', async () => {
  const sent = openFakePage();
  const sync = syncPlots();
  sync.add('a');
  await sent[0]?.answer(replyOf('v1', plot('office')));
  // The read has arrived and the push is still waiting for its delay, so the write can leave at
  // once.
  window.dispatchEvent(new Event('pagehide'));
  expect(sent[1]).toMatchObject({ keepalive: true, body: { data: { plots: [plot('office'), plot('a')] } } });
  await sent[1]?.answer({ updatedAt: 'v2' });
  // A read counts only if it began later than the last confirmed push, and the same millisecond is
  // not later.
  await vi.advanceTimersByTimeAsync(1);

  sync.add('b');
  // This time the read has no answer yet. Without the server's copy there is nothing to put b on,
  // so no PUT follows.
  window.dispatchEvent(new Event('pagehide'));
  expect(methodsOf(sent)).toEqual(['GET', 'PUT', 'GET']);
  sync.destroy();

  // The new sync starts with a under its old name, but only b is unsent. The colleague's 'Renamed'
  // therefore stands, and b is added to it.
  const nextPage = syncPlots(...sync.local.plots);
  void nextPage.pull();
  await sent[3]?.answer(replyOf('v3', plot('office'), plot('a', 'Renamed')));
  expect(sent[4]?.body).toMatchObject({ data: { plots: [plot('office'), plot('a', 'Renamed'), plot('b')] } });
});

test('nothing of a company reaches the one that the member switches to', async () => {
  const sent = openFakePage();
  const sync = syncPlots();
  sync.add('a');
  await sent[0]?.answer(replyOf('v1', plot('office')));
  await vi.advanceTimersByTimeAsync(350);
  signInTo('t-2');
  // With the same company still signed in, this would repeat the write that is on its way. The
  // reply to that write is not shown either.
  window.dispatchEvent(new Event('pagehide'));
  await sent[1]?.answer({ updatedAt: 'v2' });
  expect(methodsOf(sent)).toEqual(['GET', 'PUT']);
  expect(sync.shown).not.toHaveBeenCalled();
});

test('an unsent copy from an older release keeps the records of both sides', async () => {
  const sent = openFakePage();
  // Has to be there before the sync is created, which is when it looks for the mark. The mark does
  // not tell what was changed, so every local record is taken as a change dated 0: a is added,
  // while for b the server's later name wins over 'Old name'.
  writeStored('vexla-blob-dirty:plots:t-1', 'some change');
  const sync = syncPlots(plot('a'), plot('b', 'Old name'));
  void sync.pull();
  await sent[0]?.answer(replyOf('2026-01-01T00:00:00Z', plot('b'), plot('office')));
  expect(sent[1]?.body).toMatchObject({ data: { plots: [plot('b'), plot('office'), plot('a')] } });
});

test('a list is changed on what stands, also when somebody else was faster', async () => {
  const sent = openFakePage();
  // Runs anew for each try, so it has to build on what it is given: null makes ['bag'], which is
  // turned away, and ['tin'] then makes ['tin', 'bag'].
  const changed = changeTenantBlob<string[]>('units', (stored) => [...(stored ?? []), 'bag']);
  await sent[0]?.answer({ updatedAt: 'v1', data: null });
  await sent[1]?.answer({ error: 'outdated' }, 409);
  await sent[2]?.answer({ updatedAt: 'v2', data: { _value: ['tin'] } });
  // A list travels as the `_value` member of an object, and the caller gets it back as a plain
  // list.
  expect(sent[3]?.body).toEqual({ data: { _value: ['tin', 'bag'] } });
  await sent[3]?.answer({ updatedAt: 'v3' });
  expect(await changed).toMatchObject({ data: ['tin', 'bag'] });
});
