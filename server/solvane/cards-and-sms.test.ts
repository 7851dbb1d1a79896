/*
 * Plays through event cards, automatic texts and bulk campaigns by way of the HTTP API, with a
 * fresh test company for each test. `runDueWork` stands in for the clock: it is given a moment and
 * does what is due then, so the order of these calls is part of each scenario. Results are read
 * from the outbox, the stored messages, the reports and the credit balance. Dates lie far ahead,
 * and times ending in +03:00 are three hours ahead of the UTC times in the requests.
 */
import { expect, test } from 'vitest';
import { AUTO_RULE_LABELS, type AutomationRun } from '#contract/solvane/automation.ts';
import type { PublicInvitation } from '#contract/solvane/card-requests.ts';
import type { Card } from '#contract/solvane/card.ts';
import type { Claim } from '#contract/solvane/event.ts';
import { smsMessages } from '#server/messaging/text-messages.ts';
import { testCompany, testVisitor } from '#server/platform/testing/test-company.ts';
import { smsAccount } from '#server/sms-credits/sms-account.ts';
import { SANDBOX_FAILING_NUMBER } from './sms/sms-link.ts';
import { admission, planCardHolders } from './testing/card-holders.ts';
import { planWedding } from './testing/wedding.ts';

const BULK = '/api/solvane/bulk';

test('an SMS beyond the credits reaches nobody, now or later, and a couple with one phone gets a text each', async () => {
  const company = await testCompany();
  const { api, context } = company;
  const { path, invite } = await planWedding(company);
  // Two guests on one phone: the preview below must count 2 texts and 2 credits, not one per
  // number.
  for (const fullName of ['Mzee Mrema', 'Mama Mrema']) await invite({ fullName, phone: '0754999111' });
  const text = 'Habari {jina}';
  const job = { audience: 'all', bodySw: text, bodyEn: text, locale: 'sw', sendNow: true };
  // One credit for two texts. The job must fail whole, whether it is sent at once or later, and
  // not reach one of the two guests.
  smsAccount.merge(context, { balance: 1 });
  const preview = new URLSearchParams({ audience: 'all', text });
  expect(await api.get(`${path}/sms/audience-preview?${preview}`)).toMatchObject({ count: 2, credits: 2 });
  expect((await api.send('POST', `${path}/sms/jobs`, job)).status).toBe(402);
  await api.post(`${path}/sms/jobs`, { ...job, sendNow: false, scheduledAt: '2090-01-01T06:00:00Z' });
  // 09:00+03:00 is 06:00 UTC, exactly the scheduled time. Credits are checked again at this point,
  // and the unchanged balance of 1 shows that no text was paid for.
  company.runDueWork('2090-01-01T09:00+03:00');
  const failed = { status: 'failed', errorMessage: expect.stringContaining('2 are needed and 1 are left') };
  expect(await api.get(`${path}/sms`)).toMatchObject({ jobs: [failed] });
  expect(smsAccount.read(context).balance).toBe(1);

  // With exactly enough credits, the same job goes through.
  smsAccount.merge(context, { balance: 2 });
  expect(await api.post(`${path}/sms/jobs`, job)).toMatchObject({ job: { status: 'sent', sentCount: 2 } });
});

test('an admission counts once, overuse is refused or recorded, and a link needs its signature', async () => {
  const company = await testCompany();
  const { path, single } = await planCardHolders(company);
  // The second argument of `admission` tells attempts apart: `first` is sent again below as the
  // same admission, while `second` is a new use of the same card and is refused.
  await company.api.post(`${path}/cards/admit`, admission(single, 'first'));
  expect((await company.api.send('POST', `${path}/cards/admit`, admission(single, 'second'))).status).toBe(409);
  // Three cases for a synced list: a repeat of a known admission, a new overuse, and an overuse
  // with `override`. The conflict is reported for its own item and does not stop the one after it.
  const items = [
    admission(single, 'first'),
    admission(single, 'third'),
    { ...admission(single, 'fourth'), override: true },
  ];
  expect(await company.api.post(`${path}/cards/sync`, { items })).toMatchObject({
    results: [{ status: 'ok' }, { status: 'conflict' }, { status: 'ok' }],
  });
  // The 3 fits one person each for `first`, `third` and `fourth`: the synced conflict is recorded
  // too, while the repeated `first` and the refused `second` add nothing.
  expect(await company.api.get(`${path}/cards/attendance`)).toMatchObject({ totals: { attendedPersons: 3 } });
  // A real card number with an invented ending: the staff check calls it forged, and the public
  // page answers as if there were no such card.
  expect(await company.api.post(`${path}/cards/verify`, { code: `/kadi/${single.cardNumber}-AAAAAAAA` })).toMatchObject(
    { result: 'forged' },
  );
  expect(
    (await (await testVisitor()).send('GET', `/api/solvane/public/cards/${single.cardNumber}-AAAAAAAA`)).status,
  ).toBe(404);
});

test('a rule sends once to each guest, and card days send and remind once', async () => {
  const company = await testCompany();
  const { path, double } = await planCardHolders(company);
  // The account starts with 100 credits, so this is the number of texts paid for so far.
  const spent = () => 100 - smsAccount.read(company.context).balance;
  await company.api.post(`${path}/automations/event_14d/switch`, { active: true });
  // 6 June is 14 days before the event on 20 June. The guest is then saved again, and the second
  // run on the same day must not text anyone twice: the count stays at 3.
  company.runDueWork('2099-06-06T09:00+03:00');
  await company.api.put(`${path}/guests/${double.guestId}`, { fullName: 'Asha Juma', phone: double.phone });
  company.runDueWork('2099-06-06T18:00+03:00');
  expect(spent()).toBe(3);
  expect(await company.api.get('/api/solvane/automation-sms-report')).toMatchObject({
    kpis: { total: 3, delivered: 3 },
  });

  await company.api.put(`${path}/cards/settings`, { auto: true, channels: ['sms'] });
  // Four runs over three days give four texts with a card link: two cards, each sent once and
  // reminded once. The runs beyond those must add nothing.
  for (const time of ['17T09:00', '18T09:00', '19T16:05', '19T17:00']) company.runDueWork(`2099-06-${time}+03:00`);
  expect(company.context.outbox.messages().filter(({ text }) => text.includes('/kadi/'))).toHaveLength(4);
});

test('the SMS to all skips a card that went out by hand meanwhile', async () => {
  const company = await testCompany();
  const { path, double, single } = await planCardHolders(company);
  // This queues both cards, and one of them is then sent by hand before the queue runs. The queue
  // must look again at that moment, or the guest would get the card twice.
  await company.api.post(`${path}/cards/sms-all`, { onlyUnsent: true });
  await company.api.post(`${path}/cards/send`, { guestId: double.guestId, channels: ['sms'] });
  company.runDueWork('2099-06-01T09:00+03:00');
  const textsTo = ({ cardNumber }: Card) =>
    company.context.outbox.messages().filter(({ text }) => text.includes(cardNumber)).length;
  expect([double, single].map(textsTo)).toEqual([1, 1]);
});

test('a card that went to a wrong number counts as unsent until the right one has it', async () => {
  const company = await testCompany();
  const { path, single } = await planCardHolders(company);
  const card = async () =>
    (await company.api.get<{ cards: Card[] }>(`${path}/cards`)).cards.find(({ guestId }) => guestId === single.guestId);
  await company.api.post(`${path}/cards/send`, { guestId: single.guestId, channels: ['sms'] });
  // The new phone number makes the earlier sending void, so `sentAt` is gone and `onlyUnsent`
  // picks the card up again.
  await company.api.put(`${path}/guests/${single.guestId}`, { fullName: single.displayName, phone: '0754000099' });
  expect((await card())?.sentAt).toBeUndefined();
  await company.api.post(`${path}/cards/sms-all`, { onlyUnsent: true });
  company.runDueWork('2099-06-01T09:00+03:00');
  const texts = company.context.outbox.messages().filter(({ text }) => text.includes(single.cardNumber));
  // The last two digits are enough to tell the numbers apart, whatever form they are stored in: 02
  // is the old number and 99 the new one.
  expect(texts.map(({ to }) => to.slice(-2))).toEqual(['02', '99']);
  expect(await card()).toMatchObject({ sentChannel: 'sms', sentAt: expect.any(String) });
});

test('an invitation for two is for one once the card is', async () => {
  const company = await testCompany();
  const { path, invite } = await planCardHolders(company);
  const { id } = await invite({ fullName: 'Elias', phone: '0754000004', ticketType: 'double' });
  // Follows the link of the card as a visitor would and reads the ticket type from the public
  // answer, so the change is checked where the guest sees it. A missing link makes `new URL` throw
  // and fails the test.
  const ticket = async () => {
    const { card } = await company.api.get<{ card: Card }>(`${path}/cards/guest/${id}`);
    const { pathname } = new URL(card.invitationLink ?? '');
    return (await (await testVisitor()).get<PublicInvitation>(`/api${pathname}`)).guest.ticketType;
  };
  expect(await ticket()).toBe('double');
  await company.api.put(`${path}/cards/guest/${id}`, {
    typeChoice: 'single',
    shortNo: null,
    companionName: '',
    companionPhone: '',
  });
  expect(await ticket()).toBe('single');
});

test('the cards of a postponed event tell its new day, and their sending waits for it', async () => {
  const company = await testCompany();
  const { path, single } = await planCardHolders(company);
  await company.api.put(`${path}/cards/settings`, {
    auto: true,
    channels: ['sms'],
    arrivalDate: '2099-06-20',
    arrivalTime: '18:00',
    startAt: '2099-06-10T06:00:00.000Z',
  });
  // The event moves 14 days, from 20 June to 4 July. The sending start moves along, from 10 June
  // to 24 June at 06:00 UTC, which is 09:00 in the second run. The run on 20 June falls after the
  // old start and must still send nothing.
  await company.api.put(path, { eventDate: '2099-07-04' });
  const texts = () => company.context.outbox.messages().filter(({ text }) => text.includes(single.cardNumber));
  company.runDueWork('2099-06-20T09:00+03:00');
  expect(texts()).toEqual([]);
  company.runDueWork('2099-06-24T09:00+03:00');
  expect(texts()).toMatchObject([{ text: expect.stringContaining('KUWASILI: 04/07/2099') }]);
  // The public page must tell the new day as well. Swahili time counts from six o'clock, so 18:00
  // is shown as 12:00 in the evening.
  expect(
    await (await testVisitor()).get(new URL(single.link).pathname.replace('/kadi', '/api/solvane/public/cards')),
  ).toMatchObject({
    card: { arrival: '04/07/2099, saa 12:00 jioni (18:00)' },
  });
});

test('each of the 27 rules finds its people on its day', async () => {
  const company = await testCompany();
  const { api } = company;
  const { path, event, invite, pay, formCommittee } = await planWedding(company);
  // Plenty of credits, so that a rule without a text is missing for want of a recipient or a day
  // and not of balance.
  smsAccount.merge(company.context, { balance: 1000 });
  for (const key of Object.keys(AUTO_RULE_LABELS))
    await api.post(`${path}/automations/${key}/switch`, { active: true });
  // Takes two digits, which makes a ten-digit number.
  const phone = (last: number) => `07540000${last}`;
  const committee = await formCommittee(phone(10));
  const leader = { fullName: 'Mwenyekiti', phone: phone(11), isEventLeader: true };
  await api.post(`${path}/committees/${committee.id}/members`, leader);

  const inCommittee = { guestGroup: 'wanakamati' };
  // The guests differ in what the rules can look at: a pledge, no pledge, a payment without a
  // pledge, a part payment of 20,000 on 50,000, and different guest groups.
  await invite({ fullName: 'Ameahidi', phone: phone(12), pledgeAmountTzs: 50_000, ...inCommittee });
  await invite({ fullName: 'Hajaahidi', phone: phone(13), ...inCommittee });
  await pay(await invite({ fullName: 'Ametoa', phone: phone(14), ...inCommittee }), 20_000);
  await invite({ fullName: 'Mgeni', phone: phone(15) });
  await pay(await invite({ fullName: 'Sehemu', phone: phone(16), pledgeAmountTzs: 50_000 }), 20_000);
  await invite({ fullName: 'Shangazi', phone: phone(17), guestGroup: 'familia' });

  const task = { status: 'todo', title: 'Chakula' };
  // One task belongs to an outside contact and the other to the phone of the committee member made
  // above. The pledge of 50,000 lies under the committee minimum of 100,000, and the meeting is on
  // 12 June.
  await api.put(path, {
    title: event.title,
    eventDate: '2099-06-20',
    settings: {
      committeeMinPledgeTzs: 100_000,
      maandalizi: {
        items: [
          { ...task, id: 'vendor', contactName: 'Mpishi', contactPhone: phone(18) },
          { ...task, id: 'owner', contactName: 'Mjumbe', contactPhone: phone(10) },
        ],
        meetings: [{ id: 'm', type: 'kamati', title: 'Pili cha Kamati', startsAt: '2099-06-12T12:00:00.000Z' }],
      },
    },
  });
  // Each claim is reviewed before the next is made, so there is one pending claim to find in each
  // round.
  for (const decision of ['approved', 'rejected']) {
    await (
      await testVisitor()
    ).post(`/api/solvane/public/${event.publicToken}/claims`, {
      kind: 'pledge',
      claimantName: 'Neema',
      phone: phone(19),
      claimedAmountTzs: 20_000,
    });
    const { claims } = await api.get<{ claims: Claim[] }>(`${path}/claims`);
    await api.post(`${path}/claims/${claims.find(({ status }) => status === 'pending')?.id}/review`, { decision });
  }
  // One run a day, from 14 days before the event until the day after it.
  for (let day = 6; day <= 21; day += 1) company.runDueWork(`2099-06-${String(day).padStart(2, '0')}T09:00+03:00`);

  const { rows } = await api.get<{ rows: AutomationRun[] }>('/api/solvane/automation-sms-report');
  const sent = new Set(rows.map(({ ruleLabelEn }) => ruleLabelEn));
  // Lists the labels of the rules that sent nothing, so a failure names them instead of giving a
  // bare count.
  expect(Object.values(AUTO_RULE_LABELS).filter(([label]) => !sent.has(label))).toEqual([]);
});

test('what goes out by itself waits for credits, and says the same to one number once', async () => {
  const company = await testCompany();
  const { api, context } = company;
  const { path, event } = await planCardHolders(company);
  for (const key of ['meeting_announce', 'meeting_3d'])
    await api.post(`${path}/automations/${key}/switch`, { active: true });
  // The meeting is three days after the runs on 17 June, so the announcement and the three-day
  // reminder fall due together.
  const meeting = { id: 'm', type: 'kamati', title: 'cha Kamati', startsAt: '2099-06-20T12:00:00.000Z' };
  const settings = { cardSingleFromTzs: 30_000, maandalizi: { meetings: [meeting] } };
  await api.put(path, { title: event.title, settings });
  await api.put(`${path}/cards/settings`, { auto: true, channels: ['sms'] });
  await api.post(`${BULK}/contacts`, { name: 'Neema', phones: ['0754000009'], birthday: '06-17' });
  await api.put(`${BULK}/settings`, {
    birthdayEnabled: true,
    birthdayTemplate: 'Heri',
    birthdayHour: 8,
    optOutFooter: '',
  });

  // Sets the balance, does the due work and counts the stored texts so far by a word of each kind:
  // meeting, card and birthday. The counts are cumulative, so equal numbers in two calls mean that
  // nothing new went out.
  const textsAt = (time: string, balance: number) => {
    smsAccount.merge(context, { balance });
    company.runDueWork(`2099-06-17T${time}+03:00`);
    const texts = smsMessages.list(context).map(({ body }) => body);
    return ['Kikao', '/kadi/', 'Heri'].map((word) => texts.filter((text) => text.includes(word)).length);
  };
  // Without credits nothing goes out, but it is not lost: an hour later, with 100 credits, all
  // three kinds are sent. One minute after that there is nothing left to send.
  expect(textsAt('09:00', 0)).toEqual([0, 0, 0]);
  expect(textsAt('10:00', 100)).toEqual([3, 2, 1]);
  expect(textsAt('10:01', 100)).toEqual([3, 2, 1]);
  const { rows } = await api.get<{ rows: AutomationRun[] }>('/api/solvane/automation-sms-report');
  // Two meeting rules for three numbers make six runs: three texts were sent and three were
  // skipped as repeats.
  expect(rows.filter(({ runStatus }) => runStatus === 'skipped')).toHaveLength(3);
  // The meeting gives just a type, a title and a start, and the text must not show a gap for a
  // detail that it lacks.
  expect(smsMessages.list(context).find(({ body }) => body.includes('Kikao'))?.body).not.toContain(', .');
});

test('an SMS whose time passed while the server was off is not sent days later', async () => {
  const company = await testCompany();
  const { api, context } = company;
  const { path, invite } = await planWedding(company);
  await invite({ fullName: 'Asha', phone: '0754000001' });
  const words = { bodySw: 'Ni leo', bodyEn: 'Today', locale: 'sw', sendNow: false };
  const scheduledAt = '2099-01-01T06:00:00.000Z';
  await api.post(`${path}/sms/jobs`, { ...words, audience: 'all', scheduledAt });
  const audience = { phones: ['0754000001'] };
  const campaign = { body: 'Ni leo', audience, mode: 'schedule', scheduledFor: scheduledAt };
  const { id } = await api.post<{ id: string }>(`${BULK}/campaigns`, campaign);
  // The first run comes 61 hours after the scheduled time. The event job and the bulk campaign are
  // stored apart and must both fail rather than send "today" on the wrong day.
  company.runDueWork('2099-01-03T22:00+03:00');
  expect(smsMessages.count(context)).toBe(0);
  expect(await api.get(`${path}/sms`)).toMatchObject({
    jobs: [{ status: 'failed', errorMessage: expect.stringContaining('12 hours late') }],
  });
  expect(await api.get(`${BULK}/campaigns/${id}`)).toMatchObject({
    campaign: { status: 'failed', errorCode: 'too_late' },
  });
});

test('a campaign is refused whole, repeats on its day, is resent once, and is free after a disconnect', async () => {
  const company = await testCompany();
  const { api } = company;
  const balance = () => smsAccount.read(company.context).balance;
  const create = (more: object) => ({ body: 'Habari', audience: { phones: ['0754000001'] }, mode: 'send', ...more });
  // 101 different numbers against 100 credits: one too many refuses the whole campaign.
  const phones = Array.from({ length: 101 }, (_, place) => `0754${100_000 + place}`);
  expect((await api.send('POST', `${BULK}/campaigns`, create({ audience: { phones } }))).status).toBe(402);

  const planned = await api.post<{ id: string }>(
    `${BULK}/campaigns`,
    create({ mode: 'schedule', scheduledFor: '2099-01-31T06:00:00.000Z', recurrence: 'monthly' }),
  );
  // The recipients can be exported before the first sending.
  const recipients = await api.send('GET', `${BULK}/campaigns/${planned.id}/export`);
  expect(await recipients.text()).toContain('754000001');
  // A monthly campaign that starts on the 31st goes out on 31 January and on 28 February, the last
  // day of that month. The second run on 31 January adds nothing, and 30 March is a day too early.
  // Two texts take the balance from 100 to 98.
  for (const day of ['01-31', '01-31', '02-28', '03-30']) company.runDueWork(`2099-${day}T10:00+03:00`);
  expect(balance()).toBe(98);

  const { id } = await api.post<{ id: string }>(
    `${BULK}/campaigns`,
    create({ audience: { phones: ['0754000001', SANDBOX_FAILING_NUMBER] } }),
  );
  // Just the failed number is tried again, and a second try of the same campaign is refused.
  expect(await api.post(`${BULK}/campaigns/${id}/resend-failed`, {})).toMatchObject({ recipientCount: 1 });
  expect((await api.send('POST', `${BULK}/campaigns/${id}/resend-failed`, {})).status).toBe(409);

  await api.delete('/api/solvane/settings/sms');
  // With the SMS settings deleted, the campaign is accepted but fails without a charge. The
  // balance of 97 is 98 less the one text that reached the good number.
  expect(await api.post(`${BULK}/campaigns`, create({}))).toMatchObject({ status: 'failed', sentCount: 0 });
  expect(balance()).toBe(97);
});

test('a number that opted out stays so when its contact is deleted and another takes it', async () => {
  const { api } = await testCompany();
  const add = (phone: string) => api.post<{ id: string }>(`${BULK}/contacts`, { phones: [phone] });
  const [gone, ...others] = [await add('0754000001'), await add('0754000002'), await add('0754000003')];
  // The opt-out is set first and the contact then deleted, so the number is blocked by a record in
  // the trash alone.
  await api.post(`${BULK}/contacts/bulk`, { action: 'opt_out', ids: [gone.id], groupIds: [] });
  await api.delete(`${BULK}/contacts/${gone.id}`);
  // The second contact takes over the blocked number. It never opted out itself, yet the preview
  // must leave it out and count the third contact as the sole recipient.
  await api.send('PATCH', `${BULK}/contacts/${others[0]?.id}`, { phones: ['0754000001'] });
  const audience = { contactIds: others.map(({ id }) => id) };
  expect(await api.post(`${BULK}/preview`, { body: 'Habari', audience })).toMatchObject({
    recipientCount: 1,
    optedOut: 1,
  });
});

test('an events-only member links WhatsApp and reaches the Google consent', async () => {
  // This member has access to one module, and the shared connection routes must still let them
  // through.
  const { api } = (await testCompany()).addMember({ moduleAccess: ['solvane'] });
  await api.post('/api/whatsapp/connections', {
    credentials: { accessToken: 'token', wabaId: '1', phoneNumberId: '2' },
  });
  expect(await api.post('/api/whatsapp/connections/verify', {})).toMatchObject({ healthy: true });
  expect(await api.post('/api/auth/google-contacts/start-url', { redirect: '/' })).toHaveProperty('redirectUrl');
});
