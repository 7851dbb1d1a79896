/*
 * Turns campaign records into what tables show: names, budgets, status badges and figure columns.
 * The column builders take a function that finds the campaign or the figures in a row, so lists
 * with different row types can share them. Account details are looked up in the shared accounts
 * resource, so names and currencies fill in once it has loaded.
 */
import type { Ad, Campaign, CampaignNode } from '#contract/ads-manager/campaign.ts';
import { currencyCode, sumBy } from '#contract/money.ts';
import { capitalise, inWords } from '#contract/wording.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import type { BadgeLook } from '#ui/display/badge.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { Row } from '#ui/screen/layout.tsx';
import type { Column } from '#ui/table/columns.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { accounts } from '../ads-data.ts';
import { networks } from '../create/draft/goals.ts';
import { metricCatalogue, scopeCurrency } from '../figures/figure-scope.ts';
import { clickRate, type Figures, percentText, soleSpend } from '../figures/figures.ts';
import { resultCount, resultsText, resultsWord } from '../figures/results.ts';
import { clientNameOf } from '../frame/account-options.ts';
import { budgetText, formatCompact, formatSpends } from '../frame/ads-money.ts';
import { ADS_WORDS } from '../frame/ads-words.ts';
import { PlatformMark, statuses } from '../frame/marks.tsx';
import { budgetGroups, deliveryIssue } from './campaign-rules.ts';

const goals = vocabulary({
  traffic: ['Visit my site', 'Tembelea tovuti yangu'],
  messages: ['Talk to me', 'Ongea nami'],
  leads: ['Get contacts', 'Pata mawasiliano'],
  sales: ['Buy online', 'Nunua mtandaoni'],
  awareness: ['Be seen', 'Onekana'],
  video_views: ['Watch my video', 'Tazama video yangu'],
});

export const deliveryStates = vocabulary({
  live: ['Running', 'Inaendelea', 'success'],
  paused: ['Paused', 'Imesitishwa', 'warning'],
  draft: ['Draft', 'Rasimu'],
  archived: ['Ended', 'Imeisha'],
});

export const openCampaign = async (id: string) =>
  (await forDialog(import('./campaign-sheet.tsx')))?.openCampaignSheet(id);

/**
 * Undefined until the accounts are read, and for an account that isn't among them.
 */
export const accountOf = (record: { adAccountId: string }) =>
  accounts().data?.find(({ adAccountId }) => adAccountId === record.adAccountId);

/** Empty until the accounts have been read: dollars must not pass for shillings. */
export function currencyIn(record: { adAccountId: string }): string {
  const account = accountOf(record);
  return account ? currencyCode(account.currency) : '';
}

function budgetOf({ campaign, adsets }: CampaignNode): string {
  // Stands in for a campaign without a budget of its own: sets of 10,000 and 5,000 add up to
  // 15,000. The type is taken from the first set, so the sum only makes sense for sets that share
  // one.
  const ofSets = { budgetTzs: sumBy(adsets, ({ budgetTzs }) => budgetTzs), budgetType: adsets[0]?.budgetType };
  // The campaign's own budget is used unless it is 0 or missing, or `budgetLevel` says the ad sets
  // hold the money.
  return budgetText(campaign.budgetTzs && campaign.budgetLevel !== 'adset' ? campaign : ofSets, currencyIn(campaign));
}

/** The campaign's own budget is one text, however its ad sets are grouped. */
export function budgetsOf(node: CampaignNode): string {
  // Each group is priced as if its sets were the campaign's only ones, so differing groups come
  // out as separate texts joined by " + ".
  const texts = budgetGroups(node.adsets).map((adsets) => budgetOf({ ...node, adsets }));
  // With no groups the joined text is empty, and the campaign is then worded with no sets at all,
  // so its own budget still shows.
  return [...new Set(texts)].join(' + ') || budgetOf({ ...node, adsets: [] });
}

export const kindText = ({ objective, channel }: Campaign) =>
  dotted(objective && capitalise(inWords(goals.label(objective))), channel && inWords(networks.label(channel)));

export function campaignBadge(campaign: Campaign, ads?: Ad[]): BadgeLook {
  // The order is the priority: a delivery problem hides the approval state, and a pending or
  // rejected approval hides the plain status. A campaign that is switched on but not delivering
  // therefore never looks healthy.
  if (deliveryIssue(campaign, accountOf(campaign), ads))
    return { label: lang('Not delivering', 'Haionyeshwi'), tone: 'danger' };
  if (campaign.approvalStatus === 'pending')
    return { label: lang('Awaiting approval', 'Inasubiri idhini'), tone: 'warning' };
  if (campaign.approvalStatus === 'rejected') return { label: lang('Rejected', 'Imekataliwa'), tone: 'danger' };
  return statuses.look(campaign.status);
}

/** `besideClient` is for a list with a column that names the client. */
export function nameColumn<Row>(campaignOf: (row: Row) => Campaign, { besideClient = false } = {}): Column<Row> {
  return {
    header: ADS_WORDS.campaign(),
    isStateless: true,
    // Search and sorting work from this plain name, while the cell draws the mark and the second
    // line.
    value: (row) => campaignOf(row).name,
    cell(row) {
      const campaign = campaignOf(row);
      const account = accountOf(campaign);
      // False when the client has its own column, which leaves the name out of the second line.
      const client = !besideClient && clientNameOf(account);
      // A delivery issue takes the place of the objective and channel, so the reason stands right
      // under the name.
      return (
        <Row wrap={false}>
          <PlatformMark platform={campaign.platform} />
          <div class="ads-name">
            <strong>{campaign.name}</strong>
            <div class="muted">{dotted(client, deliveryIssue(campaign, account) || kindText(campaign))}</div>
          </div>
        </Row>
      );
    },
  };
}

export function figureColumns<Row>(figuresOf: (row: Row) => Figures | undefined): Column<Row>[] {
  // Builds one right-aligned column from two readers: `text` for what is shown and `order` for the
  // raw number behind it. Sorting on the text would go wrong, as a compact number or a formatted
  // sum doesn't sort by value.
  function column(
    header: string,
    text: (figures: Figures) => string,
    order: (figures: Figures) => number | undefined,
  ): Column<Row> {
    // Gives undefined for a row without figures, so neither reader has to handle that case.
    const read = <Value,>(row: Row, of: (figures: Figures) => Value) => {
      const figures = figuresOf(row);
      return figures && of(figures);
    };
    return {
      header,
      align: 'end',
      nowrap: true,
      // The dash means no figures at all; a real zero still goes through `text`.
      cell: (row) => read(row, text) ?? '—',
      value: (row) => read(row, order),
    };
  }
  // The order of the spreads matters: `column` sets `nowrap: true`, and the results column must
  // put `nowrap: false` after it to let longer wording wrap. Sums in several currencies can't be
  // ranked by one number, so spend sorts on what `soleSpend` gives, and on nothing if it gives
  // none.
  return [
    column(
      ADS_WORDS.spend(),
      ({ spends }) => formatSpends(spends, scopeCurrency()),
      (figures) => soleSpend(figures)?.amount,
    ),
    {
      phone: 'hidden',
      ...column(
        lang('Impr.', 'Maonyesho'),
        ({ impressions }) => formatCompact(impressions),
        ({ impressions }) => impressions,
      ),
    },
    {
      ...column(
        ADS_WORDS.clicks(),
        ({ clicks }) => formatCompact(clicks),
        ({ clicks }) => clicks,
      ),
      phone: 'hidden',
    },
    { ...column('CTR', (figures) => percentText(clickRate(figures)), clickRate), phone: 'hidden' },
    {
      ...column(resultsWord(), (figures) => resultsText(metricCatalogue.data, figures), resultCount),
      nowrap: false,
    },
  ];
}
