/*
 * Presses save repeatedly, through `createFormSave` or `saveOnce`, against a fake server that
 * loses, refuses or fails requests, and checks what ends up booked. `serverWith` replaces `fetch`
 * and books by idempotency key, so the number of bookings shows whether a repeat went out as the
 * same action or as a new one. `knowsGivingUp` and the clock are shared by the tests, and
 * `beforeEach` sets both before the server is made.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { createRequest, type Method, succeed } from '#core/requests/request.ts';
import { askWithin, saveOnce } from '#core/saves/save.ts';
import { createFormSave } from './form-save.ts';

/**
 * For a new key, `reply lost` books and then throws, while `never arrives` throws without booking.
 * `fails` is a 500 that books nothing; the numbers 500, 503 and 204 are replies sent after the
 * booking.
 */
type Mishap = 'reply lost' | 'never arrives' | 'fails' | 503 | 500 | 401 | 400 | 204 | undefined;

/**
 * Turned off by tests whose server ignores the `x-give-up` header and treats such a request like
 * any other.
 */
let knowsGivingUp = true;

/** A server that honours keys, and answers a refused one with its refusal. Each request meets the next of the mishaps. */
function serverWith(...mishaps: Mishap[]) {
  const booked = new Map<string | null, string>();
  const refused = new Set<string | null>();
  const givenUp = new Set<string | null>();
  const asked: string[] = [];
  vi.stubGlobal('fetch', async (address: string, { headers, body }: RequestInit & { body: string }) => {
    // Once the list is used up this is undefined, which means a plain 200.
    const mishap = mishaps.shift();
    const key = new Headers(headers).get('idempotency-key');
    asked.push(address);
    // Comes before the key is looked at, so a 401 leaves no booking and no refusal behind.
    if (mishap === 401) return Response.json({ message: 'Sign in again.' }, { status: 401 });
    // Giving up closes a key that has no booking yet. One that is booked stays booked and gets its
    // normal reply, and so the sender learns which of the two happened.
    if (mishap !== 'never arrives' && knowsGivingUp && new Headers(headers).has('x-give-up') && !booked.has(key))
      givenUp.add(key);
    // A closed key is answered with 409 and can't be booked later. With `reply lost` the request
    // goes on to the throw below, so the key is closed but the sender doesn't hear of it.
    if (givenUp.has(key) && mishap !== 'reply lost') return Response.json({ error: 'given_up' }, { status: 409 });
    // The refusal sticks to the key. Sending 30 again after a 400 can therefore succeed only under
    // a new key.
    if (mishap === 400) refused.add(key);
    if (refused.has(key)) return Response.json({ error: 'invalid' }, { status: 400 });
    if (mishap === 'fails') return Response.json({ error: 'server_error' }, { status: 500 });
    // A key books once, however often it is sent. The entry holds just the address and the amount,
    // so other members of the body don't show in the expected lists.
    if (mishap !== 'never arrives' && !booked.has(key) && !givenUp.has(key))
      booked.set(key, `${address} ${JSON.parse(body).amount}`);
    // Both lost cases reject with the same error, as a broken connection does, so the sender can't
    // tell whether anything was booked.
    if (typeof mishap === 'string') throw new TypeError('Failed to fetch');
    return mishap === 204 ? new Response(null, { status: 204 }) : Response.json({}, { status: mishap ?? 200 });
  });
  return { asked, booked: () => [...booked.values()] };
}

const request = createRequest();
const pay = (amount: number, path = '/pay') =>
  request('POST', path, { body: { amount, at: new Date().toISOString() } });

// Each test starts an hour on, when the failed saves of the last one are forgotten.
let clock = 1;
beforeEach(() => {
  // `clock` lives outside the tests and keeps rising. Within a test the time stands still until
  // `advanceTimersByTime` moves it.
  vi.useFakeTimers({ now: (clock += 3_600_000) });
  knowsGivingUp = true;
});
afterEach(() => void vi.unstubAllGlobals());

// After the name come the mishaps in order, the amounts pressed, the bookings at the end, and
// whether the last press warns. With a lost reply and then [30, 40], 30 is already booked, so 40
// is not sent on top of it and the second press warns.
it.each<[string, Mishap[], number[], number[], boolean]>([
  ['a lost reply', ['reply lost'], [30, 30], [30], false],
  ['a server error after the commit', [500], [30, 30], [30], false],
  ['two saves that are both meant', [], [30, 30], [30, 30], false],
  ['a correction after a refusal', [400], [30, 40], [40], false],
  ['the same again after a refusal', [400], [30, 30], [30], false],
  ['a change after a lost reply', ['reply lost'], [30, 40], [30], true],
  ['a change while replies are still lost', ['reply lost', 'reply lost'], [30, 40, 50], [30], true],
  ['a change after a lost request', ['never arrives'], [30, 40], [40], false],
  ['a change that is taken back', ['never arrives', 'reply lost'], [30, 40, 30], [30], false],
  ['a change while the server is away', [503, 503], [30, 40, 50], [30], true],
  ['the same again when the session ended meanwhile', ['reply lost', 401], [30, 30, 30], [30], false],
  ['a change when the session ended meanwhile', ['reply lost', 401], [30, 40, 40], [30], true],
  ['a change after a refusal for want of a session', [401], [30, 40], [40], false],
])('books what was meant after %s', async (_name, mishaps, presses, expected, warns) => {
  const server = serverWith(...mishaps);
  // `madeUpId` differs on each run, so a repeat can't be recognised by comparing the bodies.
  const save = createFormSave((amount: number) =>
    request('POST', '/pay', { body: { amount, madeUpId: Math.random() } }),
  );
  const attempts = [];
  for (const amount of presses) attempts.push(await save(amount));

  expect(server.booked()).toEqual(expected.map((amount) => `/api/pay ${amount}`));
  // `sent` names what was really booked: 30 in the rows that warn, although the last press was 40
  // or 50.
  expect(attempts.at(-1)).toMatchObject({ outcome: { ok: true }, sent: expected.at(-1) });
  expect(Boolean(attempts.at(-1)?.warning)).toBe(warns);
});

// The second press repeats 30 first. If that gets through, 30 is booked and the press warns; if it
// is refused or fails again, 40 goes out as a third request and is the one booked.
it.each<[string, Mishap[], number, boolean]>([
  ['after a lost request', ['never arrives'], 30, true],
  ['after a lost request that is then refused', ['never arrives', 400], 40, false],
  ['of what the server fails over', ['fails', 'fails'], 40, false],
])('books one version of a change %s, where the server cannot give up', async (_name, mishaps, expected, warns) => {
  knowsGivingUp = false;
  const server = serverWith(...mishaps);
  const save = createFormSave((amount: number) => pay(amount));
  await save(30);
  expect(Boolean((await save(40)).warning)).toBe(warns);
  expect(server.booked()).toEqual([`/api/pay ${expected}`]);
});

// The second press can't settle what became of 30, so the 401 and its message are handed on as the
// outcome of 40.
it('says why the server does not tell what became of an earlier save', async () => {
  serverWith('reply lost', 401);
  const save = createFormSave((amount: number) => pay(amount));
  await save(30);
  expect(await save(40)).toMatchObject({ outcome: { data: { message: 'Sign in again.' } }, sent: 40 });
});

it('asks nothing about what was only sent without a network', async () => {
  knowsGivingUp = false;
  const server = serverWith('never arrives');
  vi.stubGlobal('location', { hostname: 'vexla.test' });
  // Being offline makes the difference. With the network on, the same lost request ends in the
  // first row of the table above, where 30 is booked instead of 40.
  const network = vi.stubGlobal('navigator', { onLine: false });
  const save = createFormSave((amount: number) => pay(amount));
  await save(30);
  network.stubGlobal('navigator', { onLine: true });
  await save(40);
  expect(server.booked()).toEqual(['/api/pay 40']);
});

it('finishes a save that is stored in part as it was begun', async () => {
  const server = serverWith(undefined, 'never arrives');
  const save = createFormSave(async (rows: number[]) => {
    await pay(rows[0] ?? 0);
    return pay(rows[1] ?? 0);
  });
  await save([1, 2]);
  // Row 1 is already booked when the correction to 3 comes, so the save is completed with its old
  // rows and `sent` says so.
  expect(await save([3, 2])).toMatchObject({ sent: [1, 2] });
  expect(server.booked()).toEqual(['/api/pay 1', '/api/pay 2']);
});

it('finishes an earlier save with the button of that time', async () => {
  const server = serverWith(undefined, 'reply lost');
  const pressed = { current: 'draft' };
  const save = createFormSave(async (amount: number) => {
    await pay(amount);
    return pay(amount, `/${pressed.current}`);
  }, pressed);
  // Books /pay and also /draft, whose reply is lost.
  await save(30);
  pressed.current = 'submit';
  // The callback reads `pressed.current` for its address, so the old button has to be put back
  // before the callback runs again. Otherwise /submit would be booked beside /draft.
  expect(await save(30)).toMatchObject({ outcome: { ok: true }, warning: expect.any(String) });
  expect(server.booked()).toEqual(['/api/pay 30', '/api/draft 30']);
  expect(pressed.current).toBe('draft');
});

it('does not ask again what was answered before the earlier save went out', async () => {
  const server = serverWith('reply lost');
  const ask = vi.fn(async () => 'yes');
  const save = createFormSave(async (amount: number) => {
    await askWithin('Save anyway?', ask);
    return pay(amount);
  });
  for (const amount of [30, 40]) await save(amount);
  // The press of 40 repeats the save of 30 with the answer given then. That settles it, so 50 is a
  // new save and asks again.
  expect(ask).toHaveBeenCalledTimes(1);
  await save(50);
  expect(ask).toHaveBeenCalledTimes(2);
  expect(server.booked()).toEqual(['/api/pay 30', '/api/pay 50']);
});

it('sends a message once that is asked for again after its screen went on without the reply', async () => {
  const server = serverWith('reply lost');
  await createFormSave(async () => {
    await pay(5, '/notices');
    return succeed({});
  })({});
  // The form's callback reported success in spite of the lost reply. The same message must still
  // go out under its first key, or it would be booked twice.
  await saveOnce(() => pay(5, '/notices'));
  expect(server.booked()).toHaveLength(1);
});

it.each<Mishap>(['reply lost', 400])('skips the stored requests of a save whose last one failed: %s', async (last) => {
  const server = serverWith(204, undefined, last);
  const save = createFormSave(async () => {
    // Two equal payments within one save are both meant, so each needs a key of its own.
    await Promise.all([pay(5), pay(5)]);
    return pay(1, '/send');
  });
  await save({});
  await save({});
  // The repeat asks for /send alone; both payments were answered the first time, one of them with
  // an empty 204.
  expect(server.asked).toEqual(['/api/pay', '/api/pay', '/api/send', '/api/send']);
  expect(server.booked()).toEqual(['/api/pay 5', '/api/pay 5', '/api/send 1']);
});

it('sends every row once, whichever of them a repeat leaves out, and also when all are asked for again', async () => {
  const server = serverWith(undefined, 'never arrives', undefined, 'never arrives');
  // Paid rows are taken off the list, so a repeat begins at the row that failed. The first save
  // books 5 and loses 6, the second books 6 and loses 7.
  const payEach = (rows: number[]) => async () => {
    while (rows[0]) {
      const paid = await pay(rows[0]);
      if (!paid.ok) return paid;
      rows.shift();
    }
    return succeed({});
  };
  const save = createFormSave(payEach([5, 6, 7]));
  await save({});
  await save({});
  expect(server.booked()).toEqual(['/api/pay 5', '/api/pay 6']);
  // A new form with the full list again: 5 and 6 are recognised as booked and 7 is the one added.
  await createFormSave(payEach([5, 6, 7]))({});
  expect(server.booked()).toEqual(['/api/pay 5', '/api/pay 6', '/api/pay 7']);
});

type Asked = [path: string, named?: object, method?: Method, does?: { updates?: true; sends?: true }];

/**
 * `tenantId` is in each body, so sharing it must not make two requests count as being about the
 * same record. None has an amount, since these tests compare just the number of bookings.
 */
const ask = ([path, named, method = 'POST', does]: Asked) =>
  request(method, `/books${path}`, { body: { tenantId: '7', ...named }, ...does });
type Act = (asked: Asked) => Promise<unknown>;
const press: Act = (asked) => saveOnce(() => ask(asked));
/**
 * Makes a new form save each time, as when a form is opened again, so a repeat has to be
 * recognised across forms.
 */
const fillIn: Act = (asked) => createFormSave(() => ask(asked))({});

// Each row gives the first action, whose reply is lost, what is done meanwhile, and the bookings
// after the first action is done again. 2 means the repeat was taken for the lost one, 3 that it
// was booked anew. Pausing plan 1, letting it go and pausing it again gives 3, while paying run 1
// again after run 2 gives 2.
it.each<[string, Act, Asked, Act, Asked, number]>([
  ['another record was paid', press, ['/runs/1/pay'], press, ['/runs/2/pay'], 2],
  ['another record was edited', press, ['/runs/1/pay'], fillIn, ['/runs/2', {}, 'PUT'], 2],
  ['a record was made', press, ['/runs/1/pay'], fillIn, ['/runs'], 2],
  ['another client was reminded', press, ['/remind', { loanId: '1' }], press, ['/remind', { loanId: '2' }], 2],
  ['another message was sent', press, ['/send', { to: 'Asha' }], press, ['/send', { to: 'Juma' }], 2],
  ['a setting was put back', fillIn, ['/terms', { days: 7 }, 'PUT'], fillIn, ['/terms', { days: 9 }, 'PUT'], 3],
  ['its record was changed', press, ['/plans/1/pause'], press, ['/plans/1/go'], 3],
  ['a part of its record was changed', press, ['/runs/1/send'], press, ['/runs/1/slips/2'], 3],
  ['what it names was changed', press, ['/letters/send', { hearingId: '1' }], fillIn, ['/hearings/1', {}, 'PUT'], 3],
  [
    'whose card it is was corrected',
    fillIn,
    ['/events/1/send', { guestId: '2' }, 'POST', { sends: true }],
    fillIn,
    ['/events/1/guests/2', {}, 'PUT'],
    3,
  ],
  ['a switch was turned back', press, ['/clock/in'], press, ['/clock/out'], 3],
  [
    'the same customer was billed',
    fillIn,
    ['/bills', { customerId: '1' }],
    fillIn,
    ['/bills', { customerId: '1', days: 9 }],
    2,
  ],
  ['the customer was corrected', fillIn, ['/bills', { customerId: '1' }], fillIn, ['/customers/1', {}, 'PUT'], 2],
  ['the invoice that is paid was corrected', fillIn, ['/bills/1/pay'], fillIn, ['/bills/1', {}, 'PUT'], 2],
  ['the guest who pays was corrected', fillIn, ['/events/1/payments'], fillIn, ['/events/1/guests/2', {}, 'PUT'], 2],
  ['the guest whose deposit it is has arrived', fillIn, ['/stays/1/deposits'], press, ['/stays/1/check-in'], 2],
  ['another invoice was paid', fillIn, ['/bills'], fillIn, ['/bills/8/pay'], 2],
  ['what seemed lost was deleted', fillIn, ['/bills'], press, ['/bills/8', {}, 'DELETE'], 3],
  [
    'what seemed lost was reversed',
    fillIn,
    ['/plans/1/payments'],
    fillIn,
    ['/payments/8/reverse', {}, 'POST', { updates: true }],
    3,
  ],
  [
    'the payments were deleted',
    fillIn,
    ['/bills/1/pay'],
    press,
    ['/bills/1/delete-payments', {}, 'POST', { updates: true }],
    3,
  ],
])('does the same once more only where it means something else by now: %s', async (...story) => {
  const [, act, asked, actMeanwhile, meanwhile, done] = story;
  const server = serverWith('reply lost');
  await act(asked);
  await actMeanwhile(meanwhile);
  vi.advanceTimersByTime(2000);
  await act(asked);
  expect(server.booked()).toHaveLength(done);
});

it('books an action once whose reply was lost before the language was changed', async () => {
  const server = serverWith('reply lost');
  // Just the language header differs between the two, and that must not make them two actions.
  for (const language of ['en', 'sw'])
    await saveOnce(() => request('POST', '/pay', { body: { amount: 1 }, headers: { 'Accept-Language': language } }));
  expect(server.booked()).toHaveLength(1);
});

// The two times are far from the fake clock's present, so they count as a choice and the later one
// is not a repeat of the first.
it('books the time that was chosen, not the one that never arrived', async () => {
  const server = serverWith('never arrives');
  for (const amount of ['2027-01-05T06:00:00.000Z', '2027-01-05T12:00:00.000Z'])
    await saveOnce(() => request('POST', '/plan', { body: { amount } }));
  expect(server.booked()).toEqual(['/api/plan 2027-01-05T12:00:00.000Z']);
});

it('books once what a form, opened again after a lost reply, proposes for a later minute', async () => {
  const server = serverWith('reply lost');
  for (const _press of [1, 2]) {
    // The present minute, such as 1970-01-01T05:00:00.000Z. Two minutes later the body differs,
    // yet it has to count as the same action.
    const amount = `${new Date().toISOString().slice(0, 16)}:00.000Z`;
    await saveOnce(() => request('POST', '/plan', { body: { amount } }));
    vi.advanceTimersByTime(120_000);
  }
  expect(server.booked()).toHaveLength(1);
});

it('asks anew when the screen turned down a reply that did arrive', async () => {
  const server = serverWith();
  // Returning a text in place of the reply turns the save down. The server did answer, so the next
  // press is a new request with a new key.
  const save = createFormSave(() => pay(1, '/check').then(() => 'Not paid yet.'));
  await save({});
  await save({});
  expect(server.booked()).toHaveLength(2);
});

it('skips what is stored also when only a read failed after it', async () => {
  // Both reads are lost, and the repeat goes straight to the read because the payment before it
  // was answered.
  const server = serverWith(undefined, 'never arrives', 'never arrives');
  const save = createFormSave(async () => {
    await pay(5);
    return request('GET', '/balance');
  });
  await save({});
  await save({});
  expect(server.asked).toEqual(['/api/pay', '/api/balance', '/api/balance']);
});

it('sends an edited update at once after a lost reply, where the record was read again', async () => {
  const server = serverWith('reply lost');
  const save = createFormSave((amount: number) => request('PUT', '/terms', { body: { amount } }));
  await save(30, {});
  // Unlike a payment, the update of 40 doesn't wait for the lost 30 to be settled: it replaces
  // what 30 wrote, so both may be booked in turn.
  expect(await save(40, {})).toMatchObject({ sent: 40, outcome: { ok: true } });
  expect(server.booked()).toEqual(['/api/terms 30', '/api/terms 40']);
});

it('repeats an update that adds to its record, as photos do, with its key', async () => {
  const server = serverWith('reply lost');
  // `updates: false` takes the PUT out of that rule. It is repeated under its first key, or the
  // addition would be made twice.
  const save = createFormSave(() => request('PUT', '/diary', { body: { amount: 1 }, updates: false }));
  await save({}, {});
  await save({}, {});
  expect(server.booked()).toEqual(['/api/diary 1']);
});

it('leaves alone what an earlier save has updated, when only the rest of that save is completed', async () => {
  const server = serverWith(undefined, 'reply lost');
  const save = createFormSave(async (amount: number) => {
    await request('PUT', '/terms', { body: { amount } });
    return pay(5);
  });
  await save(30, {});
  expect(await save(40, {})).toMatchObject({ sent: 30, outcome: { ok: true } });
  // /terms is not sent again, neither with 30 nor with 40; the second save just finishes the
  // payment that was left open.
  expect(server.asked).toEqual(['/api/terms', '/api/pay', '/api/pay']);
});

// Where an empty reply is allowed, the first message counts as sent and the second gets its own
// key. Where it isn't, the first counts as unanswered and its key is used again.
it.each([
  [true, 2],
  [false, 1],
])('with `mayBeEmpty` %s, two equal messages whose replies are empty are %s', async (mayBeEmpty, messages) => {
  const keys = new Set<string | null>();
  vi.stubGlobal('fetch', async (_address: string, { headers }: RequestInit) => {
    keys.add(new Headers(headers).get('idempotency-key'));
    return new Response('');
  });
  const remind = createFormSave(() => request('POST', '/messages', { body: { text: 'Sawa' }, mayBeEmpty }));
  await remind({});
  await remind({});
  expect(keys.size).toBe(messages);
});
