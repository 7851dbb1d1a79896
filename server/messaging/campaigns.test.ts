/*
 * Tests campaigns, single messages, email sequences and templates through the API of a fresh
 * company in each test. Time is steered in three ways: runDueWork runs the scheduled work as of a
 * given moment, asOf runs one call at another time, and fake system time moves the clock for email
 * sequences. Results are read from the stores as well as from the answers, to show what was sent
 * and not just what was reported. Many dates lie in 2099 with a +03:00 offset, so due times do not
 * depend on the day or time zone of the run.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { asOf } from '#contract/clock.ts';
import { DAY_MS } from '#contract/durations.ts';
import { DEFAULT_TEMPLATES } from '#contract/messaging/templates.ts';
import { contacts } from '#server/crm/contacts.ts';
import { testCompany } from '#server/platform/testing/test-company.ts';
import { smsAccount } from '#server/sms-credits/sms-account.ts';
import { connections } from '#server/social-media/connections.ts';
import { receiveMessage } from '#server/social-media/whatsapp-messages.ts';
import { deliveries } from './deliveries.ts';
import { smsCampaigns } from './sms-campaigns.ts';
import { addGroup, connectLine, LINE } from './testing/audience.ts';
import { smsMessages } from './text-messages.ts';
import { startCampaign, whatsAppCampaigns } from './whatsapp-campaigns.ts';

/**
 * Distinct ten-digit numbers counted from zero: the first is 0712000000 and the 253rd is
 * 0712000252, which lets a test name one person by position.
 */
const numbers = (count: number) => Array.from({ length: count }, (_, index) => `0712${String(index).padStart(6, '0')}`);
/**
 * The text holds one placeholder that is filled in and one, {other}, that stands for nothing
 * known.
 */
const SMS = {
  name: 'Ofa',
  audienceSegment: '',
  estimatedRecipients: 0,
  senderId: '',
  body: 'Habari {first_name} {other}',
};
const LEAD = { fullName: 'Asha', emailAddress: 'asha@duka.test' };
const WHATSAPP = {
  name: 'Ofa',
  phoneNumberId: LINE,
  templateName: 'weekly_offer',
  templateLanguage: 'en',
  templateCategory: 'MARKETING',
  headerFormat: 'NONE',
  bodyParams: ['{first_name}', 'paint'],
  requireOptIn: false,
  sendWindowStartHour: 9,
  sendWindowEndHour: 18,
};

// Puts the real clock back after the tests that move it; otherwise the next test would start on a
// shifted day.
afterEach(() => void vi.useRealTimers());

test('an SMS campaign is refused whole when credits are short, and never runs twice', async () => {
  const company = await testCompany();
  const { api, context } = company;
  const groupKeys = [await addGroup(company, 'Wote', numbers(3))];
  const { campaignId } = await api.post<{ campaignId: string }>('/api/bulk-sms/campaigns', { ...SMS, groupKeys });
  const execute = () => api.post(`/api/bulk-sms/campaigns/${campaignId}/execute`, {});

  // Two credits for three recipients: sending to the first two would be possible, but the campaign
  // must be refused as a whole.
  smsAccount.merge(context, { balance: 2 });
  await expect(execute()).rejects.toMatchObject({ error: 'out_of_sms_credits' });
  // Nothing was sent and no credit was taken, so the refusal comes before the first message.
  expect([smsMessages.count(context), smsAccount.read(context).balance]).toEqual([0, 2]);

  smsAccount.merge(context, { balance: 10 });
  expect(await execute()).toEqual({ dispatched: 3, skipped: 0, failed: 0 });
  // The name is filled in, while an unknown placeholder stays in the text as it was written.
  expect(smsMessages.list(context)[0]?.body).toBe('Habari Mtu {other}');
  await expect(execute()).rejects.toMatchObject({ error: 'already_sent' });
});

test('a scheduled campaign goes once when due, and is reported on its East Africa day', async () => {
  const company = await testCompany();
  const { api, context } = company;
  // 01:00 in East Africa is 22:00 UTC on the day before, so a report that counted in UTC days
  // would put the messages on 1 March.
  const scheduledFor = '2099-03-02T01:00+03:00';
  const groupKeys = [await addGroup(company, 'Wote', numbers(2))];
  await api.post('/api/bulk-sms/campaigns', { ...SMS, scheduledFor, groupKeys });
  // Without any group there is nobody to send to; this campaign is the second one, expected to end
  // as failed.
  await api.post('/api/bulk-sms/campaigns', { ...SMS, scheduledFor, groupKeys: [] });

  company.runDueWork('2099-03-02T00:59+03:00');
  expect(smsMessages.count(context)).toBe(0);
  company.runDueWork(scheduledFor);
  // A second run an hour later must find the finished campaign and leave it alone.
  company.runDueWork('2099-03-02T02:00+03:00');
  // Created after its time was handled and next looked at 13 hours late, at 14:00. It must fail
  // instead of going out then, so the count stays at 2.
  await api.post('/api/bulk-sms/campaigns', { ...SMS, scheduledFor, groupKeys });
  company.runDueWork('2099-03-02T14:00+03:00');
  expect(smsMessages.count(context)).toBe(2);
  expect(smsCampaigns.list(context).map(({ status }) => status)).toEqual(['completed', 'failed', 'failed']);

  const rowsOn = async (day: string) => {
    // The bounds are written in UTC, yet the expected rows are 0 and 1: they are read as East
    // Africa days, so the first message belongs to 2 March.
    const path = `/api/bulk-sms/reports/recipients/0712000000?format=json&from=${day}T00:00:00.000Z&to=${day}T23:59:59.999Z`;
    return (await api.get<{ report: { rows: unknown[] } }>(path)).report.rows.length;
  };
  expect([await rowsOn('2099-03-01'), await rowsOn('2099-03-02')]).toEqual([0, 1]);
});

test('a WhatsApp campaign keeps to its hours and 250 a day, and drops whoever opts out meanwhile', async () => {
  const company = await testCompany();
  const { api, context } = company;
  await connectLine(company);
  // Three more than the 250 allowed in a day, which makes it a campaign of two days.
  const groupKeys = [await addGroup(company, 'Wote', numbers(253))];
  const { campaignId } = await api.post<{ campaignId: string }>('/api/whatsapp/campaigns', { ...WHATSAPP, groupKeys });
  const { headroom } = await api.post(`/api/whatsapp/campaigns/${campaignId}/preview`, {});
  expect(headroom).toMatchObject({ remainingToday: 250, estimatedDays: 2 });
  // Counts all deliveries so far, not those of the one run, so the expected figures add up from
  // step to step.
  const sentBy = (moment: string) => {
    company.runDueWork(moment);
    return deliveries.count(context);
  };

  // Started at 08:00, before the window opens at 9. Nothing goes at 08:59, 250 go at 09:00, and
  // the run at 17:00 adds none although the window is still open.
  asOf(new Date('2099-03-02T08:00+03:00'), () => startCampaign(context, whatsAppCampaigns.get(context, campaignId)));
  expect(['2099-03-02T08:59+03:00', '2099-03-02T09:00+03:00', '2099-03-02T17:00+03:00'].map(sentBy)).toEqual([
    0, 250, 250,
  ]);
  // The last of the 253 numbers, which is still waiting on the second day.
  await api.post('/api/whatsapp/opt-outs', { phone: '0712000252' });
  // 250 from the first day and 2 of the remaining 3. The one who opted out does not keep the
  // campaign from being completed.
  expect(sentBy('2099-03-03T09:00+03:00')).toBe(252);
  expect(whatsAppCampaigns.get(context, campaignId).status).toBe('completed');
});

test('whoever waits for a WhatsApp campaign gets it as they are recorded by then, and nobody who has left', async () => {
  const company = await testCompany();
  const { api, context } = company;
  await connectLine(company);
  const groupKey = await addGroup(company, 'Wote', numbers(4));
  // The first three of four contacts are changed below, each in another way; the fourth,
  // 0712000003, stays as it is.
  const [trashed, corrected, removed] = contacts.list(context).map(({ contactId }) => contactId);
  const { leadId } = await api.post<{ leadId: string }>('/api/crm/leads', {
    fullName: 'Asha',
    phoneNumber: '0713000000',
  });
  const campaign = { ...WHATSAPP, groupKeys: [groupKey, 'leads:lead'] };
  const { campaignId } = await api.post<{ campaignId: string }>('/api/whatsapp/campaigns', campaign);
  // Starting before opening hours puts everybody in the queue, so the changes that follow meet
  // people who were chosen but not yet written to.
  asOf(new Date('2099-03-02T08:00+03:00'), () => startCampaign(context, whatsAppCampaigns.get(context, campaignId)));

  await api.delete(`/api/crm/contacts/${trashed}`);
  contacts.update(context, corrected ?? '', { phoneNumber: '0714000000' });
  contacts.update(context, removed ?? '', { groupIds: [] });
  await api.post(`/api/crm/leads/${leadId}/stage`, { status: 'qualified' });
  company.runDueWork('2099-03-02T09:00+03:00');
  const reached = deliveries.list(context).map(({ recipientPhone }) => recipientPhone);
  // The untouched contact, the lead that moved on a stage and the corrected number are reached.
  // The deleted contact and the one taken out of the group are not, nor is the old number of the
  // corrected one.
  expect(new Set(reached)).toEqual(new Set(['255712000003', '255713000000', '255714000000']));
});

test('a WhatsApp campaign whose number is gone for a day ends with what was sent', async () => {
  const company = await testCompany();
  const { api, context } = company;
  await connectLine(company);
  // One more than a day's 250, so that one person still waits when the line disappears.
  const groupKeys = [await addGroup(company, 'Wote', numbers(251))];
  const { campaignId } = await api.post<{ campaignId: string }>('/api/whatsapp/campaigns', { ...WHATSAPP, groupKeys });
  const campaign = () => whatsAppCampaigns.get(context, campaignId);
  // Started at the opening hour, so the first 250 go out at once, before the connection is
  // removed.
  asOf(new Date('2099-03-02T09:00+03:00'), () => startCampaign(context, campaign()));
  for (const { connectionId } of connections.list(context)) connections.remove(context, connectionId);
  // One minute short of a day after the last sending the campaign still waits for its line to come
  // back; two minutes later it is given up.
  company.runDueWork('2099-03-03T08:59+03:00');
  expect(campaign().status).toBe('sending');
  company.runDueWork('2099-03-03T09:01+03:00');
  // What was sent stays counted, and the waiting list is emptied so that nothing is left to
  // resume.
  expect(campaign()).toMatchObject({ status: 'failed', sentCount: 250, waiting: [] });
});

test('free text from a named number needs the 24-hour window; from none it does not', async () => {
  const company = await testCompany();
  // The first number has written in and so has an open window; 0712000002 has not.
  await connectLine(company, { '0712000001': 'Habari' });
  const send = (to: string, phoneNumberId?: string) =>
    company.api.post('/api/social-media/whatsapp/send', { type: 'text', text: 'Karibu', to, phoneNumberId });

  await expect(send('0712000002', LINE)).rejects.toMatchObject({ error: 'window_closed' });
  expect([await send('0712000001', LINE), await send('0712000002')]).toEqual([{ success: true }, { success: true }]);
});

test('whoever opted out is written to again only once they write again', async () => {
  const company = await testCompany();
  const to = '0712000001';
  // Their only message so far is STOP. It would open the reply window, but the opt-out has to
  // count for more.
  await connectLine(company, { [to]: 'STOP' });
  const send = (message: object) => company.api.post('/api/social-media/whatsapp/send', { to, ...message });
  const template = {
    type: 'template',
    phoneNumberId: LINE,
    templateName: 'weekly_offer',
    templateComponents: [{ type: 'body', parameters: [{ text: 'Asha' }, { text: 'paint' }] }],
  };
  const answer = { type: 'text', text: 'Karibu', phoneNumberId: LINE };

  // Neither a template, nor a reply on the same line, nor a text without a line gets through.
  for (const message of [template, answer, { type: 'text', text: 'Ofa' }])
    await expect(send(message)).rejects.toMatchObject({ error: 'opted_out' });
  // A second later, so that the new message clearly comes after the STOP.
  const later = new Date(Date.now() + 1000);
  asOf(later, () => receiveMessage(company.context, LINE, { phone: to, name: 'Asha', text: 'Mna saruji?' }));
  // Writing again allows an answer to that message but does not undo the opt-out, so the marketing
  // template is still refused.
  expect(await send(answer)).toEqual({ success: true });
  await expect(send(template)).rejects.toMatchObject({ error: 'opted_out' });
});

test('a sequence reaches an address once, however many leads have it', async () => {
  const { api } = await testCompany();
  // The addresses differ only in a capital letter, so they have to be compared without regard to
  // case to give one sending.
  const leads = ['asha@duka.test', 'Asha@duka.test'].map((emailAddress) => ({ fullName: 'Asha', emailAddress }));
  for (const lead of leads) await api.post('/api/crm/leads', lead);
  const steps = [{ delayDays: 0, subject: 'Karibu', body: 'Habari' }];
  const sequence = { name: 'Karibu', audienceStage: 'lead', steps };
  const { automationId } = await api.post<{ automationId: string }>('/api/email/automations', sequence);
  expect(await api.post(`/api/email/automations/${automationId}/run`, {})).toEqual({ sent: 1 });
});

test.each(['POST', 'PUT'])("a sequence's days count from when the lead reached its stage, by %s", async (way) => {
  const { api } = await testCompany();
  const { leadId } = await api.post<{ leadId: string }>('/api/crm/leads', LEAD);
  const steps = [0, 3, 7].map((delayDays) => ({ delayDays, subject: 'Karibu', body: 'Habari' }));
  const sequence = { name: 'Karibu', audienceStage: 'qualified', steps };
  const { automationId } = await api.post<{ automationId: string }>('/api/email/automations', sequence);
  const runAfter = async (days: number) => {
    // Moves the clock on from where it stands, so the days of successive calls add up.
    vi.setSystemTime(Date.now() + days * DAY_MS);
    return (await api.post<{ sent: number }>(`/api/email/automations/${automationId}/run`, {})).sent;
  };

  // Lets the lead grow 7 days old before it reaches the stage. If days were counted from its
  // creation, all three steps would be due at once.
  vi.setSystemTime(Date.now() + 7 * DAY_MS);
  if (way === 'PUT') await api.put(`/api/crm/leads/${leadId}`, { ...LEAD, status: 'qualified' });
  else await api.post(`/api/crm/leads/${leadId}/stage`, { status: 'qualified' });
  expect([await runAfter(0), await runAfter(2)]).toEqual([1, 0]);
  // Saves the lead with the stage it already has. This must not start the count again.
  await api.put(`/api/crm/leads/${leadId}`, { ...LEAD, status: 'qualified', city: 'Moshi' });
  // 0 + 2 + 1 makes day 3, when the second step is due. Had the save above restarted the count, it
  // would be day 1 and nothing would be sent.
  expect(await runAfter(1)).toBe(1);
});

test('a built-in template reads in the language of whoever uses it, until it is reworded', async () => {
  const { api } = await testCompany();
  const [preset] = DEFAULT_TEMPLATES;
  const bodyIn = async (language: string) => {
    const reader = api.withHeaders({ 'accept-language': language });
    return (await reader.get<{ templates: { body: string }[] }>('/api/notifications/templates')).templates[0]?.body;
  };
  await api.post('/api/notifications/templates', preset);
  expect([await bodyIn('en'), await bodyIn('sw')]).toEqual([preset?.bodyTemplate, preset?.swahiliBody]);
  await api.put('/api/notifications/templates', { ...preset, bodyTemplate: 'Msimbo: {{otpCode}}' });
  // After the change both languages give the new text, so the built-in Swahili wording no longer
  // stands in for it.
  expect([await bodyIn('en'), await bodyIn('sw')]).toEqual(['Msimbo: {{otpCode}}', 'Msimbo: {{otpCode}}']);
});

test('a template is created once, and its SMS is listed once, without its words', async () => {
  const { api } = await testCompany();
  // Names one variable twice and has another placeholder with spaces inside. The variables found
  // are just otpCode, listed once.
  const template = {
    key: 'otp_verification',
    name: 'Code',
    bodyTemplate: '{{otpCode}} {{ x }} {{otpCode}}',
    channels: ['sms'],
  };
  // The category was not sent, so it is derived on creation.
  expect(await api.post('/api/notifications/templates', template)).toMatchObject({
    category: 'Authentication',
    variables: ['otpCode'],
  });
  await expect(api.post('/api/notifications/templates', template)).rejects.toMatchObject({ status: 409 });

  await api.post('/api/notifications/send', {
    templateKey: template.key,
    channel: 'sms',
    recipientPhone: '0712000001',
    variables: { otpCode: 'SIRI' },
  });
  const listed = await api.get('/api/notifications');
  expect(listed.deliveries).toMatchObject([{ templateKey: template.key }]);
  // The delivery is listed by its template, but the code that was filled in must not be readable
  // anywhere in the answer.
  expect(JSON.stringify(listed)).not.toContain('SIRI');
  // The same SMS is not listed a second time among the bulk messages.
  expect(await api.get('/api/bulk-sms/messages')).toEqual({ messages: [] });
});
