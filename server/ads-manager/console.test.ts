/*
 * Plays the ads manager through its HTTP routes, from sign-in to launch, results, rules, client
 * bills and funnels. Each test makes a company of its own, and the sandbox stands in for the ad
 * platforms: playDay produces a day of results and the sync route brings them in. Drafts and
 * clients are put straight into the stores, and some outcomes are read from there. Many expected
 * sums rest on a draft with a budget of 50,000, which a played day spends in full for 10,000
 * impressions and 200 clicks.
 */
import { afterEach, expect, it, vi } from 'vitest';
import type { Recommendation } from '#contract/ads-manager/automation.ts';
import type { InsightRow } from '#contract/ads-manager/insight.ts';
import { asOf } from '#contract/clock.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import type { SignedIn } from '#server/platform/signed-in.ts';
import { decideInSandbox } from '#server/platform/testing/sandbox-decision.ts';
import { testCompany } from '#server/platform/testing/test-company.ts';
import { playDay } from './insights.ts';
import { accounts, agency, campaigns, funnels } from './records.ts';
import { sampleAccount, sampleCampaign } from './sample-campaign.ts';
import { agreeToSignIn, signIns } from './sign-ins.ts';

const API = '/api/ads-manager';

// The budget ceiling and the dry-run switch are set through the environment; left in place, they
// would change the launches of later tests.
afterEach(() => vi.unstubAllEnvs());

/**
 * The result holds the company twice: spread, so a test can take api and context directly, and
 * whole, as playAndSync expects it.
 */
async function withDraft(budgetTzs = 50_000, platform = 'meta') {
  const company = await testCompany();
  const account = sampleAccount(company.context, platform);
  const { campaignId } = sampleCampaign(company.context, account, { name: 'Ofa', budgetTzs }).campaign;
  return { ...company, company, account, campaignId, path: `${API}/campaigns/${campaignId}` };
}

/**
 * The order counts: the sync can only bring in a day that has been played.
 */
async function playAndSync({ api, context }: SignedIn) {
  playDay(context);
  await api.post(`${API}/insights/sync`, {});
}

it('a desktop code works once, for 15 minutes, for its starter', async () => {
  const company = await testCompany();
  const { api, context } = company;
  const start = () =>
    api.post<{ authorizationUrl: string }>(`${API}/connection-intents`, { platform: 'x', client: 'desktop' });
  // The base address is there so that a relative address can be parsed too; the test needs only
  // the code in its query.
  const back = new URL((await decideInSandbox((await start()).authorizationUrl, 'allow')) ?? '', 'http://localhost');
  const proof = { code: back.searchParams.get('code') };
  const invalid = { error: 'ads_code_invalid' };
  const colleague = company.addMember({ roles: ['company_admin'] });
  // The colleague tries before the starter does, so the success on the next line also shows that a
  // refused attempt does not use up the code.
  await expect(colleague.api.post(`${API}/connections/confirm`, proof)).rejects.toMatchObject(invalid);
  const connection = await api.post(`${API}/connections/confirm`, proof);
  await expect(api.post(`${API}/connections/confirm`, proof)).rejects.toMatchObject(invalid);
  // The first sign-in at X gives a connection without access to its ads, so a sync of accounts has
  // to be refused.
  await expect(api.post(`${API}/accounts/sync`, connection)).rejects.toMatchObject({
    status: 409,
    error: 'x_ads_needs_authorization',
  });

  await start();
  // Agreeing happens under a clock set 16 minutes back, so the code is one minute past its 15 when
  // it is confirmed in the present.
  const late = signIns
    .list(context)
    .map((signIn) => asOf(new Date(Date.now() - 16 * 60_000), () => agreeToSignIn(context, signIn)));
  await expect(api.post(`${API}/connections/confirm`, late[0])).rejects.toMatchObject(invalid);
});

it('a day is counted once at every level, and an unpaid account spends nothing', async () => {
  const { api, company, account, path } = await withDraft();
  await api.post(`${path}/launch`, {});
  await playAndSync(company);
  await decideInSandbox(`${API}/sandbox/platform/${account.connectionId}`, 'unpaid');
  // This second day is played while the account is unpaid, so it must leave the figures of the
  // first day as they are.
  await playAndSync(company);
  const { insights } = await api.get<{ insights: InsightRow[] }>(`${API}/insights`);
  // Each level reports the same money seen from another height. Adding up the four rows would give
  // 200,000 for a day that cost 50,000.
  expect(insights.map((row) => [row.scope?.level, row.spendTzs, row.impressions, row.clicks])).toEqual(
    ['account', 'campaign', 'adset', 'ad'].map((level) => [level, 50_000, 10_000, 200]),
  );
});

it('the ceiling is in shillings, and a dry run publishes nothing', async () => {
  const { api, path } = await withDraft(100, 'linkedin');
  vi.stubEnv('ADS_MAX_DAILY_BUDGET_TZS', '100000');
  // 100 is far below 100,000, so the refusal shows that the budget is converted to shillings
  // before it is compared with the ceiling.
  await expect(api.post(`${path}/launch`, {})).rejects.toMatchObject({ error: 'ads_budget_ceiling' });
  await api.post(`${path}/budget`, { budgetTzs: 10 });
  // Turning live writes off is what makes this launch a dry run. It still answers with the status
  // the campaign would get.
  vi.stubEnv('ADS_LIVE_WRITES_ENABLED', 'false');
  expect(await api.post(`${path}/launch`, {})).toMatchObject({ dryRun: true, status: 'scheduled' });
});

it('a rule proposes once, and its approval applies once', async () => {
  const { api, company, context, campaignId, path } = await withDraft();
  await api.post(`${path}/launch`, {});
  await playAndSync(company);
  // 200 clicks on 10,000 impressions make a ctr of 2, which just meets the condition.
  const rule = {
    name: 'Grow',
    conditions: [{ metric: 'ctr', operator: '>=', value: 2 }],
    actions: [{ type: 'increase_budget', value: 10 }],
  };
  const { ruleId } = await api.post<{ ruleId: string }>(`${API}/rules`, rule);
  await api.post(`${API}/rules/${ruleId}/run`, {});
  // The second run finds the same condition met while the first proposal is still open, and must
  // not add another.
  await api.post(`${API}/rules/${ruleId}/run`, {});
  const { recommendations } = await api.get<{ recommendations: Recommendation[] }>(`${API}/recommendations`);
  expect(recommendations).toHaveLength(1);
  const apply = () => api.post(`${API}/recommendations/${recommendations[0]?.recId}/apply`, {});
  await apply();
  await expect(apply()).rejects.toMatchObject({ status: 409 });
  // 50,000 plus 10 percent. If the second apply had counted too, the budget would be 60,500.
  expect(campaigns.get(context, campaignId).budgetTzs).toBe(55_000);
});

it('a client’s campaign waits for approval, is hidden from other clients, and its spend is billed once', async () => {
  const { api, company, context, account, path } = await withDraft();
  const { clientId } = agency.saveClient(context, {
    name: 'Kilimo Ltd',
    billingModel: 'percent_of_spend',
    feePercent: 10,
  });
  const other = agency.saveClient(context, { name: 'Other' }).clientId;
  // From here on the campaign falls under a client, which is why the first launch below is refused
  // until the approve route has been called.
  accounts.update(context, account.adAccountId, { clientId });

  await expect(api.post(`${path}/launch`, { clientId })).rejects.toMatchObject({ status: 409 });
  // The campaign's account belongs to the first client, so a request made in the name of the other
  // one may not touch it.
  await expect(api.delete(path, { clientId: other })).rejects.toMatchObject({ error: 'ads_client_scope_mismatch' });
  await api.post(`${path}/approve`, {});
  await api.post(`${path}/launch`, { clientId });
  await playAndSync(company);
  // The day's spend is stored by now, so the empty answer comes from the scope and not from a lack
  // of results.
  expect(await api.get(`${API}/insights?clientId=${other}`)).toEqual({ insights: [], periods: [] });

  const bill = () => api.post<{ invoiceId: string }>(`${API}/clients/${clientId}/invoice`, {});
  const { invoiceId } = await bill();
  // 10 percent of the 50,000 spent in the one played day.
  expect(documents.get(context, invoiceId).outstandingAmount).toBe(5000);
  // That spend is on an invoice already, so there is nothing left to bill. Voiding the invoice
  // releases it, and the next bill comes to 5,000 again.
  await expect(bill()).rejects.toMatchObject({ error: 'ads_fee_zero' });
  await api.put(`/api/accounting/invoices/${invoiceId}`, { status: 'voided' });
  expect(documents.get(context, (await bill()).invoiceId).outstandingAmount).toBe(5000);
});

it('the fee on ad spend is owed by whoever has the account, also when it was given late or to another first', async () => {
  const { api, company, context, account, path } = await withDraft();
  const percent = { billingModel: 'percent_of_spend', feePercent: 10 } as const;
  const [kilimo, other] = ['Kilimo Ltd', 'Other'].map(
    (name) => agency.saveClient(context, { name, ...percent }).clientId,
  );
  const give = (assignTo?: string) => api.post(`${API}/accounts/${account.adAccountId}/client`, { assignTo });
  const bill = (clientId?: string) => api.post<{ invoiceId: string }>(`${API}/clients/${clientId}/invoice`, {});
  // The campaign is launched and spends while its account has no client, so the spend is older
  // than either assignment.
  await api.post(`${path}/launch`, {});
  await playAndSync(company);
  await give(other);
  const { invoiceId } = await bill(other);
  await api.put(`/api/accounting/invoices/${invoiceId}`, { status: 'voided' });
  // The account moves on after the first client's invoice was voided. That client then owes
  // nothing, and the full 5,000 falls to the new holder, though the money was spent before the
  // move.
  await give(kilimo);
  await expect(bill(other)).rejects.toMatchObject({ error: 'ads_fee_zero' });
  expect(documents.get(context, (await bill(kilimo)).invoiceId).outstandingAmount).toBe(5000);
});

it('a flat fee is billed once a month by either button, and again once its invoice was credited', async () => {
  const { api, context } = await testCompany();
  const { clientId } = agency.saveClient(context, {
    name: 'Kilimo Ltd',
    billingModel: 'flat_fee',
    monthlyFeeTzs: 59_000,
  });
  // Two routes can bill the same client, and the test switches between them to show that they
  // share one record of the month.
  const bill = (button: 'invoice' | 'bill') =>
    api.post<{ invoiceId: string }>(`${API}/clients/${clientId}/${button}`, {});
  const { invoiceId } = await bill('bill');
  await expect(bill('invoice')).rejects.toMatchObject({ error: 'ads_fee_zero' });
  // The credit note covers the full 59,000 of the linked invoice. Its bill then counts as void,
  // which opens the month for one more bill, but not for two.
  await api.post('/api/accounting/invoices', {
    documentType: 'credit_note',
    linkedDocumentId: invoiceId,
    customerName: 'Kilimo Ltd',
    lines: [{ description: 'Monthly agency fee', quantity: 1, unitPrice: 59_000, taxRate: 0 }],
  });
  expect(await api.get(`${API}/clients/${clientId}/bills`)).toMatchObject({ bills: [{ status: 'void' }] });
  await bill('invoice');
  await expect(bill('bill')).rejects.toMatchObject({ error: 'ads_fee_zero' });
});

it('a funnel moves people on only from a full pool', async () => {
  const { api, company, context, account, path } = await withDraft();
  // Targets of 300 and 500 are chosen against pools that gain 200 on the first day: the first
  // stage fills on the second day, while the next one stays below its target.
  const stages = [300, 500].map((poolTarget, index) => ({
    stageId: `s${index + 1}`,
    index,
    name: 'Stage',
    poolSource: 'video_views',
    poolTarget,
  }));
  const funnel = {
    name: 'Builders',
    platform: 'meta',
    adAccountId: account.adAccountId,
    status: 'draft',
    createdBy: 'user',
    stages,
  };
  const { pipelineId } = await api.post<{ pipelineId: string }>(`${API}/pipelines`, funnel);
  await api.post(`${path}/launch`, {});
  // Results have to be synced before the pipeline runs, as the run works out the pools from what
  // has come in.
  async function poolsAfterADay() {
    await playAndSync(company);
    await api.post(`${API}/pipelines/${pipelineId}/run`, {});
    return funnels.get(context, pipelineId).stages?.map(({ poolSize }) => poolSize);
  }
  // 200 is short of the target of 300, so nobody moves on yet.
  expect(await poolsAfterADay()).toEqual([200, 0]);
  // Another such day brings the first pool to 400, past its target of 300, so it is emptied. The
  // next stage gets 133, a third of 400 in whole people.
  expect(await poolsAfterADay()).toEqual([0, 133]);
});
