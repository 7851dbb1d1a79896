/*
 * Fills a demo company with the cases of DEMO_CASES, mostly through the same routes that the
 * firm's own requests use, so that numbers, timeline entries and checks come about in the ordinary
 * way. For each case the opening yields the matterId that the later steps need; its file, its
 * billed work and its conversation follow. Shifting the dates comes last, because it rewrites just
 * those timeline items and activities that exist by then. The steps are awaited one after another,
 * and the order in which they write is the order that the timeline later shows.
 */
import type { Activity } from '#contract/attorneys/case-records.ts';
import type { Matter } from '#contract/attorneys/matter.ts';
import { addDays, instantOf, today } from '#contract/calendar-day.ts';
import { defineDemo, type DemoCompany } from '#server/platform/demo.ts';
import { clientsDemo } from '../clients/clients-demo.ts';
import { activities, clients, matters, parties, serviceTypes } from '../firm-records.ts';
import { threadComments } from './activities-area.ts';
import { timeline } from './case-file-records.ts';
import { DEMO_CASES, type DemoCase } from './demo-cases.ts';

const AT = '/api/attorneys';

/**
 * Counts in days from today, so the demo stays current whenever it is filled: `inDays(-40)` is
 * nine o'clock forty days ago, `inDays(8)` nine o'clock in eight days.
 */
export const inDays = (days: number, time = '09:00') => instantOf(`${addDays(today(), days)}T${time}`);

/**
 * Opens the case, then brings it to the state that the demo case asks for. A case posted without a
 * conflict check starts in intake, so its status has to be set by a second request.
 */
async function openCase(
  { api, context }: DemoCompany,
  { title, client, service, status = 'open', stepsDone = 0 }: DemoCase,
) {
  // Client and service are looked up by name, since the ids are given out anew in each company.
  // They must be stored before this runs.
  const clientId = clients.findBy(context, { displayName: client })?.clientId;
  const serviceTypeId = serviceTypes.findBy(context, { name: service })?.serviceTypeId;
  const { matterId } = await api.post<Matter>(`${AT}/matters`, { title, clientId, serviceTypeId });
  const path = `${AT}/matters/${matterId}`;
  // These are the steps that the new case got from its service's template. A case without any goes
  // on with an empty list.
  const steps = matters.get(context, matterId).milestones ?? [];
  // The client is sent again although it does not change: this route takes a missing client for an
  // error and an empty one for the wish to have none.
  await api.patch(path, { clientId, status });
  // The route replaces the whole list, so the steps that are not done must be sent too. With
  // `stepsDone` 3 the steps at index 0, 1 and 2 become done and the rest go back as they were.
  await api.put(`${path}/milestones`, {
    milestones: steps.map((step, index) => (index < stepsDone ? { ...step, status: 'done' } : step)),
  });
  // Only an open case gets a lead. That is the member in whose name the demo is filled.
  if (status === 'open') await api.post(`${path}/assignments`, { userId: context.userId, role: 'lead' });
  return matterId;
}

/**
 * Adds what the demo case says of parties, court, proceedings and renewal. Each part is optional,
 * and a missing one sends no request.
 */
async function fillFile({ api, context }: DemoCompany, matterId: string, demo: DemoCase) {
  const path = `${AT}/matters/${matterId}`;
  const { court, renewal } = demo;
  for (const [name, role] of demo.parties ?? [])
    await api.post(`${path}/parties`, { partyId: parties.findBy(context, { name })?.partyId, role });
  // The court's name also serves as the venue of the proceedings below; without a court they have
  // none.
  if (court) await api.put(`${path}/litigation`, court);
  for (const [kind, days] of demo.proceedings ?? [])
    await api.post(`${path}/hearings`, { kind, scheduledAt: inDays(days), venue: court?.courtName });
  if (renewal) {
    // `days` is taken out because the profile stores a date: 18 becomes a `renewalAt` eighteen
    // days from today.
    const { days, ...profile } = renewal;
    await api.put(`${path}/compliance`, { ...profile, renewalAt: inDays(days), renewalFrequency: 'annual' });
  }
}

/**
 * Gives a case fees, filings, a paper, an invoice and a deposit. The order matters around the
 * invoice: what is entered before the draft is there to be billed, and what is entered after it
 * cannot be on it, which leaves the case with newer work as well.
 */
async function fillWork({ api, context }: DemoCompany, matterId: string) {
  const path = `${AT}/matters/${matterId}`;
  // The rate is the one that the engagement's notes name for an hour. At 150,000 an hour, 240
  // minutes are worth TSh 600,000 and 90 minutes TSh 225,000.
  const logTime = (narrative: string, minutes: number, days: number) =>
    api.post(`${AT}/time-entries`, {
      matterId,
      userId: context.userId,
      narrative,
      minutes,
      rateSnapshot: 150_000,
      billable: true,
      startedAt: inDays(days),
    });

  await api.post(`${path}/engagements`, {
    feeModel: 'hourly',
    status: 'active',
    notes: 'TSh 150,000 an hour, billed monthly.',
  });
  // Filed and served, so it has no deadline left. The next filing has only a due date, which gives
  // the case a deadline still ahead.
  await api.post(`${path}/filings`, { title: 'Plaint', type: 'pleading', filedAt: inDays(-40), servedAt: inDays(-35) });
  await api.post(`${path}/filings`, { title: 'Witness statements', type: 'affidavit', dueAt: inDays(8) });
  await api.post(`${path}/documents/upload`, {
    title: 'Plaint',
    category: 'pleading',
    clientVisible: true,
    fileName: 'plaint.txt',
    contentType: 'text/plain',
    fileData: Buffer.from('The plaintiff claims TSh 86,400,000 in unpaid haulage charges.').toString('base64'),
  });
  await logTime('Drafting the plaint', 240, -42);
  await logTime('Attending the first mention', 90, -14);
  await api.post(`${AT}/expenses`, {
    matterId,
    description: 'Court filing fees',
    amountTzs: 120_000,
    billable: true,
    incurredAt: inDays(-40),
  });
  // The draft must exist before it can be marked as sent, since its id is part of the next path.
  const { invoice } = await api.post<{ invoice: { invoiceId: string } }>(`${path}/invoices/draft`, {});
  await api.put(`/api/accounting/invoices/${invoice.invoiceId}`, { invoiceId: invoice.invoiceId, status: 'sent' });
  await api.post(`${path}/trust-intents`, { kind: 'deposit', amountTzs: 1_000_000, notes: 'On account of costs' });
  await logTime('Interviewing the warehouse clerk', 60, -2);
  await api.post(`${AT}/expenses`, {
    matterId,
    description: 'Copies of the delivery notes',
    amountTzs: 18_000,
    billable: true,
    incurredAt: inDays(0),
  });
}

/** Everything was entered just now. This tells it as having happened in turn since the case was opened. */
function spreadOverTime({ context }: DemoCompany, matterId: string, daysOpen: number): void {
  // The case opens on the day of its first timeline item. With `daysOpen` 50 and four items, the
  // items fall 50, 38, 25 and 13 days ago: index 1 gives 50 × 0.75 = 37.5, rounded up. Rounding up
  // also keeps the last item at least a day in the past.
  matters.update(context, matterId, { openedAt: inDays(-daysOpen) });
  const items = timeline.list(context, { matterId });
  for (const [index, { id }] of items.entries())
    timeline.update(context, id, { occurredAt: inDays(-Math.ceil(daysOpen * (1 - index / items.length))) });
  // Activities go to a tenth of the case's age, at half past eleven: 50 days give 5 days ago, 10
  // days give 1.
  for (const { activityId } of activities.list(context, { matterId }))
    activities.update(context, activityId, { occurredAt: inDays(-Math.ceil(daysOpen / 10), '11:30') });
}

/**
 * Needs an activity to hang the client's words on. It is published before the client's comment is
 * stored, as the client would have to see it before answering.
 */
async function fillConversation({ api, context }: DemoCompany, matterId: string, { client, activity }: DemoCase) {
  if (!activity) return;
  // `clientSays` is no part of the activity, so it is split off before the rest is posted.
  const { clientSays, ...done } = activity;
  const { activityId } = await api.post<Activity>(`${AT}/matters/${matterId}/activities`, { ...done, billable: false });
  if (!clientSays) return;
  await api.post(`${AT}/activities/${activityId}/publish`, {});
  // Clients write from their portal, so no route of the firm's stores their side.
  threadComments.insert(context, {
    activityId,
    matterId,
    authorKind: 'client',
    authorName: client,
    clientName: client,
    activityPurpose: done.purpose,
    addressedToUserId: context.userId,
    body: clientSays,
  });
}

export const casesDemo = defineDemo({
  name: 'attorneys-cases',
  needs: [clientsDemo],
  // The clients' demo has to run first, since `openCase` finds the clients by their names.
  async fill(company) {
    for (const [index, demo] of DEMO_CASES.entries()) {
      const matterId = await openCase(company, demo);
      await fillFile(company, matterId, demo);
      if (demo.isBilled) await fillWork(company, matterId);
      await fillConversation(company, matterId, demo);
      // The first case is 50 days old and each next one five days younger, down to 10 for the
      // ninth. A twelfth would get 50 - 55 = -5 and so be opened in the future; a longer list
      // needs another step.
      spreadOverTime(company, matterId, 50 - index * 5);
    }
  },
});
