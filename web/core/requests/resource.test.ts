/*
 * Checks what a resource shows and returns when reads overlap, fail, go stale or finish at
 * different times. The tests drive the server side themselves, releasing held resolvers in a
 * chosen order or handing out prepared answers one per read. The state is read directly, without a
 * component, and only the last test subscribes to it. Elsewhere a read therefore starts only when
 * the test itself calls `load` or `reload`.
 */
import { expect, test, vi } from 'vitest';
import { fail, type Result, succeed } from './request.ts';
import { createResource } from './resource.ts';

function resourceWithHeldReplies() {
  const replies: ((result: Result<string>) => void)[] = [];
  // The read runs synchronously inside `reload`, so its resolver is in the list, at the index of
  // that read, as soon as the call returns.
  const resource = createResource<string>(() => new Promise((resolve) => replies.push(resolve)));
  return { resource, replies };
}

test('a late reply never replaces a newer one', async () => {
  const { resource, replies } = resourceWithHeldReplies();
  const older = resource.reload();
  const newer = resource.reload();

  replies[1]?.(succeed('newer'));
  await newer;
  replies[0]?.(succeed('older'));

  // The older promise does not give its own reply: once `latest` has moved on, `reload` hands back
  // the newer promise.
  expect(await older).toMatchObject({ data: 'newer' });
  expect(resource.data).toBe('newer');
});

test('callers share one read, and a failed one is tried again when next wanted', async () => {
  const { resource, replies } = resourceWithHeldReplies();
  const loads = Promise.all([resource.load(), resource.load()]);
  replies[0]?.(fail('Refused.'));
  await loads;

  expect(replies).toHaveLength(1);
  expect(resource.state.value.status).toBe('failed');

  // With nothing in flight and no loaded state, `load` reads again. The `load` after it is
  // answered from the state, so the count stays at 2.
  const retry = resource.load();
  replies[1]?.(succeed('rows'));
  await retry;
  await resource.load();

  expect(replies).toHaveLength(2);
  expect(resource.data).toBe('rows');
});

test('a quiet reload keeps what is shown when the server is busy, but not when it refuses', async () => {
  const { resource, replies } = resourceWithHeldReplies();
  const answers: Result<string>[] = [succeed('rows'), { ...fail('Too many requests.'), status: 429 }, fail('Refused.')];
  for (const [index, answer] of answers.entries()) {
    const reload = resource.reload({ quietly: true });
    replies[index]?.(answer);
    await reload;
    expect(resource.state.value.status).toBe(index < 2 ? 'loaded' : 'failed');
  }
});

test('a list that tells why it is stale stays, until something else is asked for', async () => {
  const tellStale = vi.fn();
  const answers: Result<string>[] = [succeed('rows'), { ...fail('Busy.'), status: 503 }, succeed('newer')];
  const resource = createResource<string>(async () => answers.shift() ?? fail('Refused.'), { tellStale });
  await resource.load();
  await resource.reload();
  expect([resource.data, tellStale.mock.calls.length]).toEqual(['rows', 1]);
  // The 503 left the state loaded but cleared `latest`, so a plain `load` asks again instead of
  // answering 'rows'.
  expect(await resource.load()).toMatchObject({ data: 'newer' });
  resource.restart();
  expect(resource.data).toBeUndefined();
});

test("after the assistant's work what is shown stays while it is read again, but not in another branch", async () => {
  const page = new EventTarget();
  // The module adds its listener while it is evaluated, so the stub must be in place before a
  // fresh import.
  vi.stubGlobal('addEventListener', page.addEventListener.bind(page));
  vi.resetModules();
  const module = await import('./resource.ts');
  const read = vi.fn(async () => succeed('rows'));
  const resource = module.createResource(read);
  const statusAfter = async (detail: object) => {
    await resource.load();
    page.dispatchEvent(new CustomEvent('vexla:data-changed', { detail }));
    // Not awaited, because the status counts before the reply comes: `reload` sets it
    // synchronously.
    void resource.load();
    return resource.state.value.status;
  };
  expect([await statusAfter({ tool: 'items.create' }), await statusAfter({ branchId: 'arusha' })]).toEqual([
    'loaded',
    'loading',
  ]);
  // One first read and one after each event: the second `statusAfter` begins by joining the read
  // that the first left in flight.
  expect(read).toHaveBeenCalledTimes(3);
});

test('replies that came before the code are shown together', async () => {
  vi.stubGlobal('__vexlaEarlyReads', new Map());
  const tasks = createResource(async () => succeed('tasks'));
  const people = createResource(async () => {
    for (let step = 0; step < 10; step += 1) await Promise.resolve();
    return succeed('people');
  });
  const drawn: (string | undefined)[] = [];
  // Subscribing calls back at once, hence the first `undefined`. If tasks were shown alone, the
  // second entry would be `undefined` too, since people takes ten more turns.
  tasks.state.subscribe(() => queueMicrotask(() => drawn.push(tasks.data && people.data)));

  await Promise.all([tasks.load(), people.load()]);
  vi.unstubAllGlobals();

  expect(drawn).toEqual([undefined, 'people']);
});
