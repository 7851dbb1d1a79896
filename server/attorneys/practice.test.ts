/*
 * Tests the attorneys area end to end: client reports, work in progress, the document shop and the
 * public website. Most tests start a company of their own, act through its HTTP API and then check
 * replies, stored records or sent mail. Visitors stand for the public side, and runDueWork is
 * given a time so that scheduled work runs without waiting. Within a test the steps build on each
 * other, so their order matters.
 */
import { expect, test } from 'vitest';
import type { EngagementReport } from '#contract/attorneys/client-reports/engagement-report.ts';
import { rangePeriod } from '#contract/attorneys/client-reports/engagement-report.ts';
import { normalizePhoneDigits, type PublicJob } from '#contract/attorneys/shop/shop.ts';
import type { PublicSite } from '#contract/attorneys/website/site.ts';
import { wholeWebsite } from '#contract/attorneys/website/themes.ts';
import { now } from '#contract/clock.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import { companies, members } from '#server/platform/company/members.ts';
import { testCompany, testVisitor } from '#server/platform/testing/test-company.ts';
import { engagementReports } from './client-reports/report-records.ts';

const AT = '/api/attorneys';
/**
 * Passes only if the request rejects with this status; a request that succeeds fails the test.
 */
const refused = (request: Promise<unknown>, status: number) => expect(request).rejects.toMatchObject({ status });

/**
 * Gives back everything testCompany returns, plus the ids of a new client and of a matter for that
 * client.
 */
async function firmWithCase() {
  const firm = await testCompany();
  const client = { displayName: 'Asha Mrisho', clientKind: 'person' };
  const { clientId } = await firm.api.post<{ clientId: string }>(`${AT}/clients`, client);
  const { matterId } = await firm.api.post<{ matterId: string }>(`${AT}/matters`, {
    title: 'Mrisho v Bahari',
    clientId,
  });
  return { ...firm, clientId, matterId };
}

// The first row crosses a year: the month before January 2027 ends in December 2026. The others
// ask in the middle of a quarter and of a half-year, and get the end of the one before.
test.each([
  ['last_month', '2027-01-15', '2026-12-31'],
  ['last_quarter', '2027-05-02', '2027-03-31'],
  ['last_half', '2027-08-09', '2027-06-30'],
])('%s asked on %s ends on %s', (range, day, end) => {
  expect(rangePeriod(range, day)?.asOf).toBe(`${end}T12:00:00.000Z`);
});

test('a mobile number is read for the country of the document', () => {
  // The first four are one number: with a leading zero, with both country code and zero, with 00
  // in front, and bare. The last two, with another country code and with an 08 prefix, are refused
  // as an empty text.
  const typed = ['0712 345 678', '+255 0712345678', '00255712345678', '712345678', '254712345678', '0812345678'];
  expect(typed.map((number) => normalizePhoneDigits(number))).toEqual([...Array(4).fill('255712345678'), '', '']);
});

test('a client report counts internal work without telling it, repeats once a period and is sent by hand', async () => {
  const { api, context, clientId, matterId, runDueWork } = await firmWithCase();
  // Dated now, so that both calls fall within the monthly period asked for below.
  const entry = { matterId, kind: 'call', billable: false, occurredAt: now().toISOString() };
  await api.post(`${AT}/activities`, { ...entry, purpose: 'Weighed a settlement', publishToClient: false });
  await api.post(`${AT}/activities`, { ...entry, purpose: 'Filed the plaint', publishToClient: true });
  const order = { period: { preset: 'monthly' }, language: 'en', polish: false, includeInternal: false };
  const generate = (more = {}) =>
    api.post<EngagementReport>(`${AT}/clients/${clientId}/engagement-reports`, { ...order, ...more });

  const { reportId, sections, v2 } = await generate();
  // Both calls are counted, yet the text leaves out the one not published to the client.
  expect([v2?.eventCount, sections?.developments?.includes('settlement')]).toEqual([2, false]);
  expect((await generate({ includeInternal: true })).sections?.developments).toContain('settlement');
  const path = `${AT}/engagement-reports/${reportId}`;
  // Sends one section only; the comparison below proves that the others keep their text.
  const saved = await api.patch<EngagementReport>(path, { sections: { nextSteps: 'Wait' } });
  expect(saved.sections).toEqual({ ...sections, nextSteps: 'Wait' });
  // The words are looked for in the raw bytes, so this works only while the PDF holds its text
  // uncompressed.
  expect(await (await api.send('GET', `${path}/export.pdf`)).text()).toContain('Filed the plaint');
  // A docx file is a zip archive, and those begin with the letters PK.
  expect(await (await api.send('GET', `${path}/export.docx`)).text()).toMatch(/^PK/u);

  await api.post(`${AT}/engagement-reports/schedules`, { ...order, clientId, frequency: 'monthly' });
  const { schedules } = await api.get<{ schedules: { nextRunAt: string }[] }>(`${AT}/engagement-reports/schedules`);
  // The list was read once, so the same due time runs twice. Two reports made by hand and one from
  // the schedule give three; a repeat in the same period would make four.
  for (const { nextRunAt } of [...schedules, ...schedules]) runDueWork(nextRunAt);
  // Shows the deliveries if a report has any, so three times "draft" also proves that the schedule
  // sent nothing.
  expect(engagementReports.list(context).map(({ status, deliveries }) => deliveries ?? status)).toEqual([
    'draft',
    'draft',
    'draft',
  ]);

  await api.post(`${path}/send`, { channels: ['email'], toEmails: ['asha@report.test'], recipientPhone: '' });
  const sent = context.outbox.messages().find(({ to }) => to === 'asha@report.test');
  // The mail carries the report as a PDF, named after its number.
  expect(sent?.attachments).toEqual(['legal-service-report-LSR-0001.pdf']);
});

test('a client report names court dates in its own language, whoever writes and reads it', async () => {
  const { api, clientId, matterId } = await firmWithCase();
  await api.post(`${AT}/matters/${matterId}/hearings`, {
    kind: 'mention',
    venue: 'Kisutu',
    scheduledAt: now().toISOString(),
  });
  // Report language and reader's language differ in both rows, so a mix-up of the two would show
  // in the name of the court date.
  for (const [language, reader, name] of [
    ['sw', 'en', 'Kutajwa, Kisutu'],
    ['en', 'sw', 'Mention at Kisutu'],
  ]) {
    const asReader = api.withHeaders({ 'accept-language': reader ?? '' });
    const { reportId, sections } = await asReader.post<EngagementReport>(
      `${AT}/clients/${clientId}/engagement-reports`,
      { period: { preset: 'monthly' }, language, polish: false, includeInternal: false },
    );
    expect(sections?.nextSteps).toContain(name);
    // The PDF is fetched by the same reader, to prove that drawing it does not slip into the
    // reader's language either.
    const pdf = await (await asReader.send('GET', `${AT}/engagement-reports/${reportId}/export.pdf`)).text();
    expect(pdf).toContain(name);
    expect(pdf).not.toContain('?');
  }
});

test('work in progress falls to nothing once invoiced, and is refused to a role without billing', async () => {
  const { api, context, matterId, member } = await firmWithCase();
  const [when, work] = [now().toISOString(), { matterId, billable: true }];
  await api.post(`${AT}/time-entries`, {
    ...work,
    userId: member.userId,
    narrative: 'Drafting',
    minutes: 90,
    rateSnapshot: 150_000,
    startedAt: when,
  });
  await api.post(`${AT}/expenses`, { ...work, description: 'Court fee', amountTzs: 40_000, incurredAt: when });
  // 90 minutes at 150,000 an hour is 225,000, and the court fee of 40,000 makes 265,000.
  expect(await api.get(`${AT}/reports/wip`)).toMatchObject({ totals: { totalWipTzs: 265_000 } });
  // A draft invoice is enough to take the work out of the total; it need not be issued.
  await api.post(`${AT}/matters/${matterId}/invoices/draft`, {});
  expect(await api.get(`${AT}/reports/wip`)).toMatchObject({ totals: { totalWipTzs: 0 } });
  await api.post(`${AT}/matters/${matterId}/trust-intents`, { kind: 'deposit', amountTzs: 70_000 });
  // The trust figure and the one held in accounting must agree after the deposit.
  expect(await api.get(`${AT}/reports/trust-summary`)).toMatchObject({
    totalAvailableTzs: 70_000,
    accountingHeldTzs: 70_000,
  });

  // The role may read reports but has no billing permission, so the refusal below cannot come from
  // a lack of access to reports.
  await api.patch(`${AT}/settings`, {
    customRoles: [{ key: 'att_role_a1', label: 'Pupil', permissions: ['reports.read'] }],
  });
  members.update(context, member.userId, { roles: ['att_role_a1'] });
  // Must succeed: the role can still read time entries, which shows that the 403 concerns this
  // report and not the whole area.
  await api.get(`${AT}/time-entries`);
  await refused(api.get(`${AT}/reports/wip`), 403);
});

test('a bought document is withheld until it is paid, and is sold once', async () => {
  const [{ api, context }, visitor] = await Promise.all([testCompany(), testVisitor()]);
  // With a VAT number the sale carries tax, which the amount checked further down relies on.
  companies.update(context, context.tenantId, { vrn: '40-031245-K' });
  const credentials = { appName: 'Firm', clientId: 'sandbox-client', clientSecret: 'sandbox-secret' };
  // The gateway is set up and verified before anything is sold, since the checkout below goes
  // through it.
  await api.post('/api/payments/gateways/credentials', { provider: 'azampay', mode: 'sandbox', credentials });
  await api.post('/api/payments/gateways/credentials/verify', { provider: 'azampay' });
  const template = {
    title: 'Lease',
    priceTzs: 50_000,
    bodyTemplate: 'Let to {{name}} from {{start}}',
    interviewSchema: { fields: [{ key: 'name' }, { key: 'start', type: 'date' }] },
  };
  const { templateId } = await api.post<{ templateId: string }>(`${AT}/doc-templates`, template);
  const buyer = { tenantId: context.tenantId, email: 'juma@example.com' };
  // The public site must not give away the wording of a template that is for sale.
  expect(JSON.stringify(await visitor.get(`${AT}/public/site?tenantId=${buyer.tenantId}`))).not.toContain('Let to');

  const submitter = { submitterName: 'Juma', submitterEmail: buyer.email, submitterPhone: '0712345678' };
  const order = {
    ...buyer,
    ...submitter,
    templateId,
    mode: 'diy_download',
    answers: { name: 'Zuhura', start: '2027-02-01' },
    disclaimerAck: true,
  };
  const job = await visitor.post<PublicJob>(`${AT}/public/doc-jobs`, order);
  const path = `${AT}/public/doc-jobs/${job.jobId}`;
  const download = (email: string) =>
    visitor.send('GET', `${path}/download?${new URLSearchParams({ ...buyer, email })}`);
  // Before payment the reply does not repeat the buyer's answers, and the download is refused with
  // 402, payment required.
  expect([JSON.stringify(job).includes('Zuhura'), (await download(buyer.email)).status]).toEqual([false, 402]);

  await refused(visitor.post(`${path}/checkout`, { ...buyer, redirectUrl: 'https://other.test/steal' }), 400);
  // Same host as the refused address, but with the shop's path. Only the path and query come back
  // in the redirect below, so the foreign host is dropped.
  const redirectUrl = 'https://other.test/attorneys/public/?job=1';
  const { checkoutUrl } = await visitor.post<{ checkoutUrl: string }>(`${path}/checkout`, { ...buyer, redirectUrl });
  // The firm gave the request up while its buyer was paying.
  await api.post(`${AT}/doc-jobs/${job.jobId}/transition`, { move: 'cancel' });
  await visitor.send('POST', checkoutUrl, { decision: 'pay' });
  // Paying again must lead to the same page and add no second sale.
  const repeated = await visitor.send('POST', checkoutUrl, { decision: 'pay' });
  expect(repeated.headers.get('location')).toBe('/attorneys/public/?job=1');
  // Matching an array also checks its length, so exactly one sale exists. The price includes 18%
  // tax: 50,000 × 18 / 118 = 7,627.12.
  expect(documents.list(context)).toMatchObject([{ status: 'paid', totalAmount: 50_000, taxAmount: 7627.12 }]);
  // The document is handed over although the request was cancelled, because it was paid for. The
  // date answer is written day first.
  expect(await (await download(buyer.email)).text()).toContain('Let to Zuhura from 01/02/2027');
  // A wrong email gets 404 rather than 402, so the reply does not reveal that the request exists.
  expect((await download('other@example.com')).status).toBe(404);

  const walkIn = { templateId, mode: 'firm_review', submitterName: 'Asha', answers: {}, disclaimerAck: true };
  const { jobId } = await api.post<PublicJob>(`${AT}/doc-jobs`, walkIn);
  const move = (name: string) => api.post(`${AT}/doc-jobs/${jobId}/transition`, { move: name });
  await move('review');
  // Payment leaves the review where it was: the status stays in_review.
  expect(await move('pay')).toMatchObject({ status: 'in_review' });
  // Already paid, so a second payment conflicts and no further sale is made.
  await refused(move('pay'), 409);
  const sale = documents.list(context).find(({ customerName }) => customerName === 'Asha');
  // It was somebody else who paid; then Asha pays too.
  await api.post(`/api/accounting/invoices/${sale?.invoiceId}/delete-payments`, {});
  // With its payments deleted the request counts as unpaid again, so this succeeds where the move
  // before was refused.
  await move('pay');
  expect(documents.list(context, { status: 'paid' })).toHaveLength(2);
  await api.delete(`/api/accounting/invoices/${sale?.invoiceId}`);
  // The invoice is gone, so paying makes a new one. Restoring the old one would then leave two
  // sales for one request, hence the 409.
  await move('pay');
  await refused(api.post(`/api/accounting/invoices/${sale?.invoiceId}/restore`), 409);
  // The deleted invoice is no longer listed, so the second entry is the new one.
  const [, again] = documents.list(context);
  await api.post(`/api/accounting/invoices/${again?.invoiceId}/delete-payments`, {});
  await api.put(`/api/accounting/invoices/${again?.invoiceId}`, { status: 'voided' });
  // Cancelling works once the payment is deleted and the invoice voided. The voided invoice stays
  // listed, so two documents remain.
  expect(await move('cancel')).toMatchObject({ status: 'cancelled' });
  expect(documents.list(context)).toHaveLength(2);
});

test('the site shows only what is published, runs nothing, and keeps its pages and revisions', async () => {
  const [{ api, runDueWork }, other, visitor] = await Promise.all([testCompany(), testCompany(), testVisitor()]);
  // Three shapes of page: raw HTML with a script and a click handler, a section without fields,
  // and a section with texts of its own but no title.
  const pages = [
    { pageId: 'home', title: 'Home', contentHtml: '<p onclick="x()">Karibu</p><script>x()</script>' },
    { pageId: 'fees', title: 'Fees', sections: [{ type: 'services', enabled: true }] },
    {
      pageId: 'old',
      sections: [{ type: 'hero', enabled: true, fields: { subheading: 'Since 1998', cta: 'Call us' } }],
    },
  ];
  const address = { slug: 'kilele', status: 'draft', customDomain: '', branding: {} };
  await api.patch(`${AT}/public-sites`, { ...address, website: wholeWebsite({ pages }, 'Kilele') });
  // Another company cannot take a slug in use, even while the site that holds it is a draft.
  await refused(other.api.patch(`${AT}/public-sites`, address), 409);
  // Gives the page's text whatever the status, so a page that is not found can be checked by its
  // wording.
  const read = async (path: string) => (await visitor.send('GET', `${AT}/firm-site/kilele/${path}`)).text();
  const { site } = await api.get<{ site: PublicSite }>(`${AT}/public-sites`);
  // The colour tries to close the style element and open a script, to prove that preview settings
  // cannot add markup.
  const preview = new URLSearchParams({
    preview: '1',
    previewToken: site.previewToken ?? '',
    primaryColor: '</style><script>',
  });
  // A draft stays hidden both without the preview flag and with the flag but no token.
  for (const path of ['', '?preview=1']) expect(await read(path)).not.toContain('Karibu');
  // The paragraph survives without its click handler, and the next check finds no script.
  expect(await read(`?${preview}`)).toContain('<p>Karibu</p>');
  expect(await read(`?${preview}`)).not.toContain('<script');

  // Sent without a website, so the pages found below prove that this save keeps them.
  await api.patch(`${AT}/public-sites`, { ...address, status: 'live' });
  expect(await read('')).toMatch(/attorneys\/public\/\?tenantId=.*Karibu/su);
  expect(await read('fees')).toMatch(/<h2>Fees.*Get help now/su);
  expect(await read('old')).toMatch(/Since 1998.*Call us/su);
  // Two saves leave one copy, labelled as the state before a save.
  expect(await api.get(`${AT}/firm-site-copies`)).toMatchObject({ copies: [{ label: 'Before save' }] });
  // One draft and one post scheduled far ahead; neither may be listed in the blog yet.
  await api.post(`${AT}/blog-posts`, { title: 'Unfinished', status: 'draft' });
  const swahiliOnly = { title: 'Later', bodyHtmlSw: '<p>Haki zako</p>' };
  await api.post(`${AT}/blog-posts`, {
    ...swahiliOnly,
    status: 'scheduled',
    scheduledAt: '2099-01-01T06:00:00.000Z',
  });
  expect(await read('blog')).not.toMatch(/Unfinished|Later/u);
  // Knowing a draft's address does not help: the page reads as not found.
  expect(await read('blog/unfinished')).toContain('Page not found');
  // 10:00 at +03:00 is 07:00 UTC, an hour after the post was due at 06:00 UTC.
  runDueWork('2099-01-01T10:00+03:00');
  expect(await read('blog')).toContain('Later');
  // The post has a Swahili body only, and that text is shown rather than an empty page.
  expect(await read('blog/later')).toContain('Haki zako');
});
