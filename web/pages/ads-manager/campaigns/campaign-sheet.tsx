/*
 * Shows one campaign in a dialog that can go down to its ad sets and from there to their ads. The
 * campaign is looked up by id in the shared campaign tree on every render, and a separate dialog
 * reads the tree again when it isn't there. Once found, a path of ids picks the level, and each
 * level has a builder that returns the same page shape, so one frame draws the title, badge,
 * switch, figures, facts and footer for all three. Changes go out through the entity controls and
 * the campaign actions.
 */
import { useSignal } from '@preact/signals';
import { ArrowLeft, Plus, Rocket } from 'lucide-preact';
import type { ComponentChildren } from 'preact';
import { accountName } from '#contract/ads-manager/account.ts';
import { type Ad, type AdSet, type CampaignNode, platformOf, statusKey } from '#contract/ads-manager/campaign.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { useResource } from '#core/requests/resource.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Badge } from '#ui/display/badge.tsx';
import { Card } from '#ui/display/card.tsx';
import { type Fact, Facts } from '#ui/display/facts.tsx';
import { Item, ShortList } from '#ui/display/item-list.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog, useCloseGuard, forDialog } from '#ui/overlay/open-dialog.tsx';
import { Row, Stack } from '#ui/screen/layout.tsx';
import { clientNameOf } from '../frame/account-options.ts';
import { ADS_WORDS } from '../frame/ads-words.ts';
import { SwipeHandle } from '../frame/swipe-handle.tsx';
import { AdPreview } from './ad-preview.tsx';
import { type EntityKind, publishCampaign } from './campaign-actions.ts';
import { accountOf, budgetsOf, campaignBadge, currencyIn, kindText } from './campaign-columns.tsx';
import { deliveryIssue, whereText, whoText } from './campaign-rules.ts';
import { campaignTree } from './campaign-tree.ts';
import { BudgetRow, DeleteButton, StateBadge, StatusSwitch } from './entity-controls.tsx';
import { EntityFigures } from './entity-figures.tsx';

/**
 * In milliseconds, so 30 seconds: the age handed to the tree's renew when a sheet opens.
 */
const FRESH_MS = 30_000;

/**
 * What the three page builders have in common. The sheet also spreads a whole page into
 * DeleteButton and StatusSwitch, so kind, id and record must keep the names those two expect.
 */
interface SheetPage {
  kind: EntityKind;
  id: string;
  record: { name: string; status: string; externalId?: string };
  eyebrow: string;
  badge: ComponentChildren;
  /**
   * A builder writes a fact as a condition joined to its row, so one that does not apply stays in
   * the list as false.
   */
  facts: (Fact | false)[];
  body: ComponentChildren;
}

/**
 * Adds an id to the sheet's path, which opens the page one level down.
 */
type GoDown = (id: string) => void;

const budgetWord = () => lang('Budget', 'Bajeti');

/**
 * The create flow is imported on the press, so the sheet does not pull it in beforehand. If
 * forDialog gives nothing back, nothing opens.
 */
async function addTo(start: { mode: 'adset' | 'ad'; campaignId: string; adSetId?: string }) {
  return (await forDialog(import('../create/create-flow.tsx')))?.openCreateFlow(start);
}

/**
 * The card that lists what lies one level down, with its add button. The list has no upper limit,
 * because these rows are the way to the lower pages.
 */
function Parts({
  title,
  add,
  children,
}: {
  title: string;
  add: { label: string; run: () => unknown };
  children: ComponentChildren[];
}) {
  return (
    <Card
      title={title}
      actions={
        <Button size="small" icon={Plus} onClick={add.run}>
          {add.label}
        </Button>
      }
    >
      <ShortList most={Infinity} empty={lang('Nothing here yet.', 'Bado hakuna kitu hapa.')}>
        {children}
      </ShortList>
    </Card>
  );
}

/**
 * One ad set or ad as a row that opens its own page. Parents go nearest first, because the badge
 * takes the first one that is not live: a live ad under a paused ad set reads as paused, whatever
 * the campaign's state is.
 */
function partItem(
  kind: EntityKind,
  id: string,
  record: AdSet | Ad,
  detail: string | undefined,
  parents: string[],
  goDown: GoDown,
) {
  // The switch draws nothing for a record that is neither live nor paused, so a draft shows its
  // badge alone.
  const controls = (
    <Row wrap={false}>
      <StateBadge status={record.status} parents={parents} />
      <StatusSwitch kind={kind} id={id} record={record} />
    </Row>
  );
  return <Item key={id} title={record.name} detail={detail} trailing={controls} onClick={() => goDown(id)} />;
}

/**
 * The top page, with the ad sets as its parts. The budget can be edited here when the campaign
 * holds an amount and its budget level is not the ad set; otherwise the row shows what budgetsOf
 * makes of the whole node.
 */
function campaignPage(node: CampaignNode, goDown: GoDown): SheetPage {
  const { campaign, adsets, ads } = node;
  const { campaignId, endAt } = campaign;
  const account = accountOf(campaign);
  const { label, tone } = campaignBadge(campaign, ads);
  return {
    kind: 'campaigns',
    id: campaignId,
    record: campaign,
    eyebrow: dotted(ADS_WORDS.campaign(), clientNameOf(accountOf(campaign)), kindText(campaign)),
    badge: <Badge tone={tone}>{label}</Badge>,
    facts: [
      {
        label: budgetWord(),
        value:
          campaign.budgetTzs && campaign.budgetLevel !== 'adset' ? (
            <BudgetRow kind="campaigns" id={campaignId} record={campaign} currency={currencyIn(campaign)} />
          ) : (
            budgetsOf(node)
          ),
      },
      !!account && { label: ADS_WORDS.account(), value: accountName(account) },
      !!endAt && { label: lang('Ends', 'Inaisha'), value: formatCalendarDate(endAt) },
    ],
    body: (
      <Parts
        title={lang('Ad sets', 'Seti za matangazo')}
        add={{ label: lang('Add ad set', 'Ongeza seti'), run: () => addTo({ mode: 'adset', campaignId }) }}
      >
        {adsets.map((adSet) =>
          partItem(
            'adsets',
            adSet.adSetId,
            adSet,
            dotted(whereText(adSet.targeting), whoText(adSet.targeting)),
            [campaign.status],
            goDown,
          ),
        )}
      </Parts>
    ),
  };
}

/**
 * The middle page, with the set's own ads as its parts. The budget row appears if the set has an
 * amount or if budgets belong to the ad sets, so a set without one starts at 0 and can be given
 * one. Under a campaign-level budget, a set without an amount has no such row.
 */
function adSetPage({ campaign, ads }: CampaignNode, adSet: AdSet, goDown: GoDown): SheetPage {
  const { adSetId, targeting } = adSet;
  // The node keeps the ads of all its ad sets in one flat list, so they are matched by id here.
  const own = ads.filter((ad) => ad.adSetId === adSetId);
  return {
    kind: 'adsets',
    id: adSetId,
    record: adSet,
    eyebrow: dotted(lang('Ad set', 'Seti ya matangazo'), campaign.name),
    badge: <StateBadge status={adSet.status} parents={[campaign.status]} />,
    facts: [
      (!!adSet.budgetTzs || campaign.budgetLevel === 'adset') && {
        label: budgetWord(),
        value: <BudgetRow kind="adsets" id={adSetId} record={adSet} currency={currencyIn(campaign)} />,
      },
      { label: lang('Where', 'Wapi'), value: whereText(targeting) },
      { label: lang('Who', 'Nani'), value: whoText(targeting) },
    ],
    body: (
      <Parts
        title={lang('Ads', 'Matangazo')}
        add={{
          label: lang('Add ad', 'Ongeza tangazo'),
          run: () => addTo({ mode: 'ad', campaignId: campaign.campaignId, adSetId }),
        }}
      >
        {own.map((ad) =>
          partItem('ads', ad.adId, ad, ad.creative?.primaryText, [adSet.status, campaign.status], goDown),
        )}
      </Parts>
    ),
  };
}

/**
 * The lowest page. It takes no goDown, which is why the path never needs more than two ids, and it
 * shows a preview where the others list their parts.
 */
function adPage({ campaign }: CampaignNode, adSet: AdSet, ad: Ad): SheetPage {
  const link = ad.creative?.destinationUrl;
  return {
    kind: 'ads',
    id: ad.adId,
    record: ad,
    eyebrow: dotted(lang('Ad', 'Tangazo'), adSet.name),
    badge: <StateBadge status={ad.status} parents={[adSet.status, campaign.status]} />,
    facts: [!!link && { label: lang('Link', 'Kiungo'), value: link }],
    body: <AdPreview ad={ad} campaign={campaign} />,
  };
}

/**
 * Draws the page that the path points to. The node comes in anew with each render, so the path
 * holds ids and not records, and a page shows the latest reading of its ad set or ad.
 */
function FoundSheet({ node, close }: { node: CampaignNode; close: () => void }) {
  // Empty for the campaign, then the ad set's id, then the ad's id. The array is replaced and
  // never changed in place, because a signal notices a new value and not a push.
  const path = useSignal<string[]>([]);
  const goDown = (id: string) => (path.value = [...path.value, id]);
  const goBack = () => (path.value = path.value.slice(0, -1));
  const { campaign, adsets, ads } = node;
  const adSet = adsets.find(({ adSetId }) => adSetId === path.value[0]);
  const ad = ads.find(({ adId }) => adId === path.value[1]);
  // An ad page needs its ad set as well, for the eyebrow and the parent states, so nothing is
  // built until the ad set is found.
  const innerPage = adSet && (ad ? adPage(node, adSet, ad) : adSetPage(node, adSet, goDown));
  const page = innerPage ?? campaignPage(node, goDown);
  const [platform, account] = [platformOf(campaign), accountOf(campaign)];
  // Worked out for the campaign with all its ads, so the same notice stands on every page of the
  // sheet.
  const issue = deliveryIssue(campaign, account, ads);
  // Looks through the whole node, since publishing takes the campaign's id: a live campaign with
  // one draft ad offers Publish on each of its pages.
  const hasDrafts = [campaign, ...adsets, ...ads].some(({ status }) => statusKey(status) === 'draft');

  // Escape and the phone's back button go up one page before they close the sheet.
  useCloseGuard(() => !adSet || !goBack());

  // Deleting an ad set or ad goes up one page, while deleting the campaign closes the sheet. The
  // key gives each page its own delete button, so one armed on an ad set is not still armed on the
  // next page.
  const footer = (
    <>
      <DeleteButton key={page.id} {...page} platform={platform} onDeleted={adSet ? goBack : close} />
      {adSet && (
        <Button icon={ArrowLeft} onClick={goBack}>
          {WORDS.back()}
        </Button>
      )}
      {adSet && <Button onClick={close}>{lang('Done', 'Maliza')}</Button>}
      {hasDrafts && (
        <Button
          variant="primary"
          icon={Rocket}
          busyLabel={lang('Publishing…', 'Inachapisha…')}
          onClick={() => publishCampaign(campaign.campaignId)}
        >
          {lang('Publish', 'Chapisha')}
        </Button>
      )}
    </>
  );
  return (
    <Dialog size="large" title={page.record.name} description={page.eyebrow} footer={footer}>
      <SwipeHandle close={close} />
      <Stack key={page.id}>
        <Row justify="between">
          {page.badge}
          <StatusSwitch {...page} />
        </Row>
        {issue && <Notice tone="danger">{issue}</Notice>}
        <EntityFigures id={page.id} platform={platform} currency={account?.currency} />
        <Facts layout="rows" facts={page.facts} />
        {page.body}
      </Stack>
    </Dialog>
  );
}

/** A campaign that was just made is not in the tree in hand, which is read again before it counts as missing. */
function MissingSheet() {
  const search = useResource(() => {
    const tree = campaignTree();
    if (tree.data) tree.invalidate();
    return tree.load();
  });
  // With data in hand and this dialog still standing, the campaign is missing from the new reading
  // too. Until then the title says that it is loading.
  return (
    <Dialog size="large" title={search.data ? lang('Campaign not found', 'Kampeni haikupatikana') : WORDS.loading()}>
      <Loaded resource={search}>
        {() =>
          lang(
            'It may have been removed. Refresh the list and try again.',
            'Huenda imefutwa. Sasisha orodha kisha ujaribu tena.',
          )
        }
      </Loaded>
    </Dialog>
  );
}

/**
 * Reads the tree while rendering, so the missing sheet gives way to the found one as soon as a
 * reading holds the id. A tree that has not loaded yet also counts as missing for the moment.
 */
function CampaignSheet({ campaignId, close }: { campaignId: string; close: () => void }) {
  const node = campaignTree().data?.find(({ campaign }) => campaign.campaignId === campaignId);
  return node ? <FoundSheet node={node} close={close} /> : <MissingSheet />;
}

/**
 * Opens the sheet at the campaign's own page. The tree is asked to renew first, and the dialog
 * opens without waiting for it.
 */
export function openCampaignSheet(campaignId: string) {
  campaignTree().renew(FRESH_MS);
  return openDialog((close) => <CampaignSheet campaignId={campaignId} close={() => close()} />);
}
