/*
 * Checks the event module through its HTTP routes, against a test company and, where needed, a
 * visitor without an account. Most tests plan a wedding, change guests, payments or claims, and
 * read the guests again to see the result, because sums and statuses are worked out on reading.
 * Scheduled work is driven by runDueWork with a fixed moment in the far future, so those results
 * do not depend on the day the tests run.
 */
import { setTimeout } from 'node:timers/promises';
import { expect, test } from 'vitest';
import { asOf } from '#contract/clock.ts';
import { HOUR_MS } from '#contract/durations.ts';
import type { ActivityEntry, Claim } from '#contract/solvane/event.ts';
import type { CommitteeMember } from '#contract/solvane/organisers.ts';
import { smsMessages } from '#server/messaging/text-messages.ts';
import { members } from '#server/platform/company/members.ts';
import { signIn } from '#server/platform/signed-in.ts';
import { testBackend, testCompany, testVisitor } from '#server/platform/testing/test-company.ts';
import { claims, guests } from './records.ts';
import { EVENTS, planWedding } from './testing/wedding.ts';

test('a status follows every payment, edit and deletion, and the trail tells who and why', async () => {
  const company = await testCompany();
  const { api } = company;
  const wedding = await planWedding(company);
  const guest = await wedding.invite({ fullName: 'Asha', pledgeAmountTzs: 100_000 });
  // Reads the guests afresh on each call and reduces the only one to a pair of sum and status.
  const standing = async () =>
    (await wedding.guests()).map(({ amountPaidTzs, paymentStatus }) => [amountPaidTzs, paymentStatus])[0];

  const { id } = await wedding.pay(guest, 100_000, { markPaidFull: true });
  // Saves the guest as the form does, with the mark sent back. The mark has to stay tied to its
  // payment: if it came loose, isMarkedPaid would return it without looking at any payment, and
  // the correction to 40,000 below would leave it standing.
  await api.put(`${wedding.path}/guests/${guest.id}`, {
    fullName: 'Asha',
    pledgeAmountTzs: 100_000,
    markedPaidFull: true,
  });
  expect(await standing()).toEqual([100_000, 'paid']);
  // The correction carries a false actorDisplayName. The trail must still show the signed-in
  // member's name, which is compared further down.
  await api.patch(`${wedding.path}/payments/${id}`, {
    guestId: guest.id,
    amountTzs: 40_000,
    reason: 'Typo',
    actorDisplayName: 'Forged',
  });
  expect(await standing()).toEqual([40_000, 'partPaid']);

  const { entries } = await api.get<{ entries: ActivityEntry[] }>(`${wedding.path}/activity`);
  const actorName = members.list(company.context)[0]?.fullName;
  expect(entries[0]?.detail).toMatchObject({
    actorName,
    reason: 'Typo',
    changes: { amountTzs: { from: 100_000, to: 40_000 } },
  });

  // 40,000 and 10,000 make only half of the pledge, so it is the mark on this last payment that
  // makes the guest paid.
  const last = await wedding.pay(guest, 10_000, { markPaidFull: true });
  expect(await standing()).toEqual([50_000, 'paid']);
  const retype = (amountTzs: number) =>
    api.patch(`${wedding.path}/payments/${last.id}`, { guestId: guest.id, amountTzs, reason: 'Typo' });
  // With the marking payment cut to 1,000 the mark no longer holds, and 41,000 of 100,000 is a
  // part payment. Putting 10,000 back restores the mark, because it is judged by the payment's
  // present sum and not erased when it fails.
  await retype(1000);
  expect(await standing()).toEqual([41_000, 'partPaid']);
  await retype(10_000);
  expect(await standing()).toEqual([50_000, 'paid']);
  await api.send('DELETE', `${wedding.path}/payments/${last.id}`, { reason: 'Bounced' });
  expect(await standing()).toEqual([40_000, 'partPaid']);
  // The first payment of 40,000 is still there, and a guest with a payment cannot be deleted.
  await expect(api.delete(`${wedding.path}/guests/${guest.id}`)).rejects.toMatchObject({ status: 409 });
});

test('people who share a phone or a name stay apart, in a file and in claims', async () => {
  const company = await testCompany();
  const visitor = await testVisitor();
  const { event, path, ...wedding } = await planWedding(company);
  // Shares a phone with the first row but has another name, so neither the phone nor the name
  // alone may decide who a row means.
  const mama = { fullName: 'Mama Mrema', phone: '0754999111', pledgeAmountTzs: 100_000 };
  const rows = [
    { fullName: 'Mzee Mrema', phone: '0754999111', pledgeAmountTzs: 500_000, amountPaidTzs: 200_000 },
    mama,
    { fullName: 'Asha Juma' },
    { fullName: 'Asha Juma', phone: '0713000222/0654000222' },
  ];
  const importRows = (file: object[]) => company.api.post(`${path}/guests/import`, { rows: file });
  // Five rows are sent, but the last repeats one from the same file: four guests are created and
  // the repeat counts as an update.
  expect(await importRows([...rows, mama])).toMatchObject({ created: 4, updated: 1 });
  // The same file in reverse order finds the same four guests, so matching must not depend on
  // which of the two people with one phone, or with one name, comes first.
  expect(await importRows(rows.toReversed())).toMatchObject({ created: 0, updated: 4 });
  // Of two numbers in one cell, the first becomes the phone in its international form and the
  // second is kept in the notes.
  expect(await wedding.guests()).toContainEqual(
    expect.objectContaining({ fullName: 'Asha Juma', phone: '255713000222', notes: '0654000222' }),
  );

  const mzee = (await wedding.guests()).find(({ fullName }) => fullName === 'Mzee Mrema');
  // The number is corrected by hand while the file still has the old one. The next import must
  // find the guest all the same, keep the corrected number, and leave the paid sum at 200,000
  // instead of adding it again.
  await company.api.put(`${path}/guests/${mzee?.id}`, { ...mzee, phone: '0754999333' });
  expect(await importRows(rows)).toMatchObject({ created: 0, updated: 4 });
  expect(await wedding.guests()).toContainEqual(
    expect.objectContaining({ fullName: 'Mzee Mrema', phone: '255754999333', amountPaidTzs: 200_000 }),
  );

  const claim = { kind: 'pledge', phone: mama.phone, claimedAmountTzs: 150_000 };
  // The first name differs from the guest's only in case and spacing, so the claim belongs to that
  // guest and raises the pledge to 150,000. The second has the same phone but another name and
  // becomes a new guest.
  for (const claimantName of ['mama  mrema', 'Baba Witness'])
    await visitor.post(`/api/solvane/public/${event.publicToken}/claims`, { ...claim, claimantName });
  const { claims } = await company.api.get<{ claims: Claim[] }>(`${path}/claims`);
  for (const { id } of claims) await company.api.post(`${path}/claims/${id}/review`, { decision: 'approved' });
  const pledges = (await wedding.guests()).map((guest) => [guest.fullName, guest.pledgeAmountTzs]);
  // The two guests called Asha Juma fall under one key here, so five guests give four entries.
  expect(Object.fromEntries(pledges)).toEqual({
    'Mzee Mrema': 500_000,
    'Mama Mrema': 150_000,
    'Asha Juma': undefined,
    'Baba Witness': 150_000,
  });
});

test('somebody who was typed over a guest by a slip is not that guest in a later list', async () => {
  const company = await testCompany();
  const { path, invite } = await planWedding(company);
  const asha = { fullName: 'Asha', phone: '0712000111', pledgeAmountTzs: 300_000 };
  const baraka = { fullName: 'Baraka', phone: '0713000222', pledgeAmountTzs: 50_000 };
  const { id } = await invite(asha);
  // The guest is overwritten with someone else's details and then put back. The import after this
  // must create that other person, not update the guest who carried those details for a moment.
  // This is the counterpart of the corrected number in the test above, where the earlier details
  // do still lead to the guest.
  for (const typed of [baraka, asha]) await company.api.put(`${path}/guests/${id}`, typed);
  expect(await company.api.post(`${path}/guests/import`, { rows: [baraka] })).toMatchObject({ created: 1, updated: 0 });
});

test('the pledge that was made last stands, in whatever order the claims are approved', async () => {
  const company = await testCompany();
  const visitor = await testVisitor();
  // Each order gets a wedding of its own, so the second round starts without the guest and pledge
  // of the first. Trying both orders also means that it does not matter which way the list is
  // sorted.
  for (const order of [
    [0, 1],
    [1, 0],
  ]) {
    const { event, path, ...wedding } = await planWedding(company);
    for (const claimedAmountTzs of [50_000, 150_000]) {
      const pledge = { kind: 'pledge', claimantName: 'Mzee Chengula', phone: '0754900100', claimedAmountTzs };
      await visitor.post(`/api/solvane/public/${event.publicToken}/claims`, pledge);
      // Lets the clock move on between the two claims, so that it is clear which was made last.
      await setTimeout(5);
    }
    const { claims } = await company.api.get<{ claims: Claim[] }>(`${path}/claims`);
    for (const place of order)
      await company.api.post(`${path}/claims/${claims[place]?.id}/review`, { decision: 'approved' });
    expect(await wedding.guests()).toMatchObject([{ pledgeAmountTzs: 150_000 }]);
  }
});

test('a claim counts once, and a trashed event closes its links, sends nothing and keeps its records', async () => {
  const company = await testCompany();
  const { api, context } = company;
  const visitor = await testVisitor();
  const { event, path, ...wedding } = await planWedding(company);
  const link = `/api/solvane/public/${event.publicToken}`;
  const claim = { kind: 'payment', claimantName: 'Neema', phone: '0713440912', claimedAmountTzs: 20_000 };
  // Each of these differs from the basic claim in one field, and that is enough to make it a
  // separate claim.
  const others = [{ claimantName: 'Mama Neema' }, { notes: 'Ya pili' }, { method: 'cash' }];
  // Still waiting for the committee, and no reason to throw a second payment of this sum away.
  asOf(new Date(Date.now() - HOUR_MS), () =>
    claims.insert(context, { ...claim, kind: 'payment', eventId: event.id, status: 'pending' }),
  );
  // The two unchanged posts count as one. With the three variants and the older claim inserted
  // above, that makes the five expected below.
  for (const change of [{}, {}, ...others]) await visitor.post(`${link}/claims`, { ...claim, ...change });
  // Claims alone create no guests; that happens on approval.
  expect(await wedding.guests()).toEqual([]);

  const listed = (await api.get<{ claims: Claim[] }>(`${path}/claims`)).claims;
  expect(listed).toHaveLength(5);
  const approve = () => api.post(`${path}/claims/${listed.at(-1)?.id}/review`, { decision: 'approved' });
  expect(await approve()).toEqual({ notice: { sent: true } });
  // A claim that has been settled cannot be approved again, or its 20,000 would be counted twice.
  await expect(approve()).rejects.toMatchObject({ status: 409 });

  const job = { audience: 'all', bodySw: 'Habari {jina}', bodyEn: 'Hello', locale: 'sw', sendNow: false };
  await api.post(`${path}/sms/jobs`, { ...job, scheduledAt: '2090-01-01T06:00:00Z' });
  await api.post(`${path}/sms/jobs`, { ...job, scheduledAt: '2091-01-01T06:00:00Z' });
  // 09:00 at +03:00 is 06:00 UTC, exactly the time of the first job, so a job is due at its very
  // minute and not only after it. The second job falls due when the event is already in the trash,
  // and must not go out.
  company.runDueWork('2090-01-01T09:00+03:00');
  await api.delete(path);
  company.runDueWork('2091-01-01T09:00+03:00');
  // The first message is the notice sent on approval, so slicing it off leaves what the jobs sent.
  expect(
    smsMessages
      .list(context)
      .map(({ body }) => body)
      .slice(1),
  ).toEqual(['Habari Neema']);
  await expect(visitor.get(link)).rejects.toMatchObject({ status: 404 });

  // Restoring brings back the guest and the payment, so trashing had only hidden them. Emptying
  // the trash is what finally removes the guests.
  await api.post(`/api/solvane/trash/${event.id}/restore`);
  expect(await wedding.guests()).toMatchObject([{ fullName: 'Neema', amountPaidTzs: 20_000 }]);
  await api.delete(path);
  await api.post('/api/solvane/trash/empty');
  expect(guests.count(context)).toBe(0);
});

test('an added admin holds the events module alone, and opens only their own event', async () => {
  const company = await testCompany();
  // Two events in one company, so the company boundary alone would not keep them apart.
  const [own, other] = [await planWedding(company), await planWedding(company, 'Send-off')];
  const stranger = await other.invite({ fullName: 'Said' });
  await company.api.post(`${own.path}/admins`, { displayName: 'Frank', phone: '0765000111', role: 'admin' });
  const frank = members.findBy(company.context, { phone: '255765000111' });
  const { api } = signIn(await testBackend(), company.context.tenantId, frank?.userId ?? '');

  // An array in toMatchObject must also match in length, so the other event may not appear in the
  // list.
  expect(await api.get(EVENTS)).toMatchObject({ events: [{ id: own.event.id }] });
  await expect(api.get(`${other.path}/guests`)).rejects.toMatchObject({ status: 404 });
  // The path names the admin's own event but the guest belongs to the other one. The id must be
  // looked up inside the event; opening the event alone is not enough.
  await expect(api.delete(`${own.path}/guests/${stranger.id}`)).rejects.toMatchObject({ status: 404 });
  await expect(api.get('/api/hr-payroll/expense-claims')).rejects.toMatchObject({ status: 403 });
});

test('signing up with a known e-mail or phone opens nothing', async () => {
  const visitor = await testVisitor();
  // Asks for a new account with forceNew, which must not get round the check.
  const signUp = (email: string, phone: string) =>
    visitor.post('/api/auth/register-solvane', { name: 'Zuhura', email, phone, forceNew: true });
  expect(await signUp('zuhura@example.com', '0788111222')).toMatchObject({ tenant: { productLine: 'solvane' } });
  // Each refusal pairs one known identifier with one new one, so the email and the phone are
  // tested separately. The known ones are also written differently, in capitals and in
  // international form, and must still be recognised.
  await expect(signUp('ZUHURA@example.com', '0788111333')).rejects.toMatchObject({ status: 409 });
  await expect(signUp('other@example.com', '+255 788 111 222')).rejects.toMatchObject({ status: 409 });
});

test('a schedule makes each of its meetings once, at its cadence, up to its end', async () => {
  const company = await testCompany();
  const wedding = await planWedding(company);
  // 7 January 2090 is a Saturday.
  const series = {
    id: 's',
    type: 'kamati',
    weekday: 6,
    intervalWeeks: 2,
    timeOfDay: '15:00',
    startsOn: '2090-01-02',
    until: '2090-01-31',
    enabled: true,
    firstOrdinal: 2,
  };
  await company.api.put(wedding.path, { settings: { maandalizi: { meetingSeries: [series] } } });
  // The runs cover a meeting day, a repeat of the same day, a later meeting and a date past the
  // end. Every two weeks from 7 January gives 21 January and then 4 February, which lies after the
  // end on 31 January, so only two meetings are made.
  for (const day of ['01-07', '01-08', '01-08', '01-22', '02-10']) company.runDueWork(`2090-${day}T09:00+03:00`);
  // The numbering starts from firstOrdinal 2, hence second and third. 15:00 local time is 12:00
  // UTC.
  expect((await wedding.read()).event.settings?.maandalizi?.meetings).toMatchObject([
    { title: 'Pili cha Kamati', startsAt: '2090-01-07T12:00:00.000Z' },
    { title: 'Tatu cha Kamati', startsAt: '2090-01-21T12:00:00.000Z' },
  ]);
});

test("a guest's corrected number reaches the committee, but not one that was typed for it", async () => {
  const company = await testCompany();
  const { api } = company;
  const { path, invite, formCommittee } = await planWedding(company);
  const { id: guestId, fullName } = await invite({ fullName: 'Mzee Hassan', phone: '0754100003' });
  const { id: committeeId } = await formCommittee();
  // Both members are tied to the same guest, but only the first has the guest's own number; the
  // second was typed separately.
  for (const phone of ['0754100003', '0713100003'])
    await api.post(`${path}/committees/${committeeId}/members`, { fullName, phone, guestId });
  await api.put(`${path}/guests/${guestId}`, { fullName: 'Mzee Hassani', phone: '0754100033' });
  const committees = await api.get<{ members: CommitteeMember[] }>(`${path}/committees`);
  // The new name reaches both members, while the phone changes only where it equalled the guest's
  // old one. The last nine digits are compared so that the prefix does not matter.
  expect(committees.members.map(({ fullName, phone }) => [fullName, phone.slice(-9)])).toEqual([
    ['Mzee Hassani', '754100033'],
    ['Mzee Hassani', '713100003'],
  ]);
});

test('a pledge that comes after a finishing gift is owed as if it had come before', async () => {
  const company = await testCompany();
  const { api } = company;
  const wedding = await planWedding(company);
  const [joyce, anna, neema] = [
    await wedding.invite({ fullName: 'Joyce' }),
    await wedding.invite({ fullName: 'Anna' }),
    await wedding.invite({ fullName: 'Neema' }),
  ];
  const statuses = async () => (await wedding.guests()).map(({ paymentStatus }) => paymentStatus).toReversed();
  // The form sends back the mark that it shows.
  const saveForm = () =>
    api.put(`${wedding.path}/guests/${anna.id}`, {
      fullName: 'Anna',
      pledgeAmountTzs: 200_000,
      markedPaidFull: true,
    });
  await api.put(wedding.path, { settings: { committeeMinPledgeTzs: 200_000 } });
  // Both gifts are marked as finishing while the guests have no pledge yet.
  for (const guest of [joyce, anna]) await wedding.pay(guest, 50_000, { markPaidFull: true });
  // The pledge of 200,000 is new in this save, but the mark is only what the form already showed.
  // It must not count as a fresh decision, so 50,000 becomes a part payment.
  await saveForm();
  // One guest gets the minimum pledge after a marked gift, the other before an ordinary one. Both
  // then owe 200,000 with 50,000 paid, so their statuses must agree.
  await api.post(`${wedding.path}/guests/apply-min-pledge`, { guestIds: [joyce.id, neema.id] });
  await wedding.pay(neema, 50_000);
  expect(await statuses()).toEqual(['partPaid', 'partPaid', 'partPaid']);
  // The same request now means something else: the form shows no mark any more, so sending one is
  // a deliberate choice and the guest becomes paid.
  await saveForm();
  expect(await statuses()).toEqual(['partPaid', 'paid', 'partPaid']);
});

test('a gift without a pledge still finishes once its sum, its guest and a pledge typed by mistake are corrected', async () => {
  const company = await testCompany();
  const wedding = await planWedding(company);
  const [joyce, anna] = [await wedding.invite({ fullName: 'Joyce' }), await wedding.invite({ fullName: 'Anna' })];
  const { id } = await wedding.pay(joyce, 500_000, { markPaidFull: true });
  // Patches the one payment to 50,000 for the given guest. The result is sorted, so the expected
  // lists do not depend on the order of the guests.
  const correct = async (guestId: string) => {
    await company.api.patch(`${wedding.path}/payments/${id}`, { guestId, amountTzs: 50_000, reason: 'Typo' });
    return (await wedding.guests()).map(({ fullName, paymentStatus }) => `${fullName} ${paymentStatus}`).toSorted();
  };
  // Without a pledge the lowered sum still finishes the gift, and moving the payment to the other
  // guest takes the mark along.
  expect(await correct(joyce.id)).toEqual(['Anna unpaid', 'Joyce paid']);
  expect(await correct(anna.id)).toEqual(['Anna paid', 'Joyce unpaid']);
  // Enters a pledge by mistake and then takes it away. In the second save the false mark only
  // repeats what the form shows while the pledge is there, so it must not remove the mark for
  // good.
  for (const [pledgeAmountTzs, markedPaidFull] of [
    [300_000, true],
    [0, false],
  ])
    await company.api.put(`${wedding.path}/guests/${anna.id}`, { fullName: 'Anna', pledgeAmountTzs, markedPaidFull });
  expect(await correct(anna.id)).toEqual(['Anna paid', 'Joyce unpaid']);
});
