import { expect, test, vi } from 'vitest';
import { openFakePage } from '../session/testing/fake-page.ts';
import { VexlaBlobSync } from './blob-sync.ts';

function syncUnits() {
  const applyRemote = vi.fn();
  return { ...VexlaBlobSync('units', { loadLocal: () => ['bag'], applyRemote }), applyRemote };
}

test("a burst of changes is one write, and only another device's version is handed back", async () => {
  const sent = openFakePage();
  const sync = syncUnits();
  sync.push();
  sync.push();
  await vi.advanceTimersByTimeAsync(350);
  expect(sent.map(({ body }) => body)).toEqual([{ data: { _value: ['bag'] } }]);
  await sent[0]?.answer({ updatedAt: 'v1' });

  for (const [updatedAt, data] of [
    ['v1', { _value: ['bag'] }],
    ['v2', { _value: ['tin'] }],
    ['v3', { _value: 1, more: 2 }],
  ]) {
    void sync.pull();
    await sent.at(-1)?.answer({ updatedAt, data });
  }
  expect(sync.applyRemote.mock.calls).toEqual([[['tin']], [{ _value: 1, more: 2 }]]);
});

test('a change whose push failed is pushed again by the next page, before any pull', async () => {
  const sent = openFakePage();
  const firstPage = syncUnits();
  firstPage.push();
  window.dispatchEvent(new Event('pagehide'));
  expect(sent[0]?.keepalive).toBe(true);
  await sent[0]?.answer({}, 503);
  firstPage.destroy();

  const nextPage = syncUnits();
  void nextPage.pull();
  await sent[1]?.answer({ updatedAt: 'v2' });
  void nextPage.pull();
  expect(sent.map(({ method }) => method)).toEqual(['PUT', 'PUT', 'GET']);
});

test('a pull that was on its way when the data changed is dropped', async () => {
  const sent = openFakePage();
  const sync = syncUnits();
  void sync.pull();
  sync.push();
  await vi.advanceTimersByTimeAsync(350);
  await sent[1]?.answer({ updatedAt: 'v2' });
  await sent[0]?.answer({ updatedAt: 'v1', data: { _value: ['old'] } });
  expect(sync.applyRemote).not.toHaveBeenCalled();
});
