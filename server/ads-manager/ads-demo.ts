/*
 * Fills a demo company with ads-manager data: accounts with launched campaigns and a history of
 * daily results, leads, a funnel, a rule, and an agency client who is billed. The order in fill
 * matters. The accounts come first, since campaigns, leads and automation hang on them, and the
 * results are recorded before the funnel and the rule run. The agency part stands apart, with an
 * account and a campaign of its own.
 */
import { addDays, today, weekday } from '#contract/calendar-day.ts';
import { roundMoney } from '#contract/money.ts';
import { invoicesDemo } from '#server/accounting/documents/invoices-demo.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { defineDemo, type DemoCompany } from '#server/platform/demo.ts';
import { launchCampaign } from './delivery.ts';
import { runFunnel } from './funnel-runs.ts';
import { recordDay } from './insights.ts';
import { pullLeads, sendLeadForm } from './leads.ts';
import { type Account, accounts, agency, brandBriefs, campaigns, connections, funnels, rules } from './records.ts';
import { runRule } from './rule-runs.ts';
import { sampleAccount, sampleCampaign } from './sample-campaign.ts';

/**
 * The budget is in shillings for one day, because runFor takes each day's spend as a share of it.
 * The days count back from today and include it.
 */
type Sample = [name: string, objective: string, budget: number, days: number, headline: string, primaryText: string];

const ON_META: Sample[] = [
  [
    'Mabati before the rains',
    'sales',
    45_000,
    90,
    'Mabati geji 28',
    'Tunakata kwa urefu wako ukisubiri. Usafiri bure ndani ya Dar.',
  ],
  [
    'Contractor accounts',
    'leads',
    25_000,
    62,
    'Bei ya jumla kwa wakandarasi',
    'Fungua akaunti upate siku 30 za kulipa.',
  ],
  [
    'Arusha branch opening',
    'awareness',
    15_000,
    24,
    'Now on Sokoine Road',
    'Everything for your building, open on Sundays too.',
  ],
];
const ON_GOOGLE: Sample[] = [
  ['Cement price searches', 'traffic', 30_000, 90, 'Saruji TSh 18,500', 'Order today, delivered tomorrow.'],
];
const LEADS = [
  ['Juma Mwakalinga', '0754310221'],
  ['Neema Lyimo', '0713552890'],
  ['Hassan Kombo', '0784119037'],
] as const;

/**
 * Launches one campaign and then records its days from the oldest to today. A sample of 90 days
 * starts 89 days ago and ends at 0.
 */
function runFor(
  context: TenantContext,
  account: Account,
  [name, objective, budgetTzs, days, headline, primaryText]: Sample,
) {
  const channel = account.platform === 'google' ? 'search' : undefined;
  const creative = { headline, primaryText, destinationUrl: 'https://example.co.tz/ofa' };
  const { campaign, ads } = sampleCampaign(context, account, { name, objective, budgetTzs, channel }, creative);
  launchCampaign(context, campaign);
  for (let ago = days - 1; ago >= 0; ago--) {
    const date = addDays(today(), -ago);
    // The share of the budget that a day spends: lower on weekday 0, rising slowly toward today,
    // with a small wave so that neighbouring days differ. Today, if not weekday 0, gets 0.95, so a
    // budget of 45,000 spends 42,750; 89 days ago the base is 0.7275, give or take 0.05. The share
    // can't pass 1, so no day spends more than the budget.
    const share = (weekday(date) === 0 ? 0.78 : 0.95) - ago / 400 + 0.05 * Math.sin(ago * 1.7);
    recordDay(context, campaign, account, {
      date,
      ads,
      spend: roundMoney(Math.round(budgetTzs * share)),
      isSynced: true,
    });
  }
  return campaign;
}

/**
 * Inserts a funnel and a rule and runs each of them once, so that the demo shows results and not
 * just settings. Each run takes the row that its insert returned.
 */
function fillAutomation(context: TenantContext, { adAccountId, platform }: Account, campaignId?: string): void {
  const stages = [
    ['Saw the offer', 'page_engagement', 300],
    ['Visited the site', 'website_visitors', 5000],
    ['Asked for a quote', 'lead_form', 50],
  ] as const;
  const funnel = funnels.insert(context, {
    name: 'Home builders',
    platform,
    adAccountId,
    campaignId,
    status: 'running',
    createdBy: 'user',
    loop: { enabled: true, maxFrequency: 3 },
    stages: stages.map(([name, poolSource, poolTarget], index) => ({
      stageId: `s${index + 1}`,
      index,
      name,
      poolSource,
      poolTarget,
      retentionDays: 30,
    })),
  });
  runFunnel(context, funnel);
  // Looks for a return above 3 over 168 hours, which is seven days, and answers with a budget
  // increase of 20.
  const rule = rules.insert(context, {
    name: 'Back what sells',
    status: 'active',
    mode: 'manual',
    schedule: 'daily',
    conditions: [{ metric: 'roas', operator: '>', value: 3, windowHours: 168 }],
    actions: [{ type: 'increase_budget', value: 20 }],
  });
  runRule(context, rule);
}

/**
 * Each step needs an id from the one before: the client names the package, the account names the
 * client, and the bill is raised on the client.
 */
async function fillAgency({ api, context }: DemoCompany): Promise<void> {
  const { packageId } = agency.packages.insert(context, {
    name: 'Starter',
    billingCycle: 'monthly',
    priceTzs: 250_000,
  });
  const { clientId } = agency.saveClient(context, {
    name: 'Pwani Paints',
    contactPerson: 'Zainab Msangi',
    phone: '0715420118',
    city: 'Dar es Salaam',
    country: 'Tanzania',
    billingModel: 'percent_of_spend',
    feePercent: 10,
    packageId,
  });
  const { adAccountId, connectionId } = sampleAccount(context, 'x');
  connections.update(context, connectionId, { hasAdsAccess: true });
  // The account is given to the client before the campaign is made, so that sampleCampaign gets
  // the row that already holds the clientId.
  const account = accounts.update(context, adAccountId, { clientId });
  const { campaign } = sampleCampaign(
    context,
    account,
    { name: 'Pwani weatherproof launch', budgetTzs: 20_000 },
    { headline: 'Rangi inayohimili mvua' },
  );
  // This campaign isn't launched like the others, so it stands as one that waits for approval.
  campaigns.update(context, campaign.campaignId, { approvalStatus: 'pending' });
  // The empty body names no package, so the client's own one counts. It has a price of 250,000, so
  // the charge comes from standingCharge and not from the 10% on spend.
  await api.post(`/api/ads-manager/clients/${clientId}/bill`, {});
}

export const adsDemo = defineDemo({
  name: 'ads-manager',
  needs: [invoicesDemo],
  async fill(company) {
    const { context } = company;
    const [meta, google] = [sampleAccount(context, 'meta'), sampleAccount(context, 'google')];
    // The results keep the order of ON_META, so the second is 'Contractor accounts', the sample
    // whose objective is leads. The funnel is tied to it below.
    const [, forLeads] = ON_META.map((sample) => runFor(context, meta, sample));
    for (const sample of ON_GOOGLE) runFor(context, google, sample);

    const connection = connections.get(context, meta.connectionId);
    // The forms are sent before the pull, so that it has something to fetch.
    for (const [name, phone] of LEADS) sendLeadForm(context, connection, name, phone);
    pullLeads(context, connection);
    fillAutomation(context, meta, forLeads?.campaignId);
    await fillAgency(company);
    brandBriefs.insert(context, {
      voice: 'Trustworthy, practical, value-first',
      dos: ['Name today’s price', 'Mention free delivery'],
      donts: ['No exaggerated claims'],
      valueProps: [],
      audience: 'Home builders and contractors',
    });
  },
});
