/*
 * Lists the open recommendations as cards, each of which can be approved or dismissed there or in
 * a drawer with more detail. A recommendation is first turned into a proposed change, which
 * decides whether budget amounts are drawn and which campaign they belong to. Approving a budget
 * change rereads the campaign tree and stops if the amounts differ from those held before. After a
 * successful decision the row is taken out of the shared list, which removes its card.
 */
import { ShieldCheck, Users, Wallet } from 'lucide-preact';
import type { Recommendation } from '#contract/ads-manager/automation.ts';
import { budgetHoldersOf, changedBudget, type ProposedChange } from '#contract/ads-manager/budget-change.ts';
import type { CampaignNode } from '#contract/ads-manager/campaign.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { failureText } from '#core/requests/request.ts';
import { useFresh } from '#core/requests/resource.ts';
import { Button } from '#ui/actions/button.tsx';
import { useSingleRun } from '#ui/actions/use-single-run.ts';
import { WORDS } from '#ui/common-words.ts';
import { Badge } from '#ui/display/badge.tsx';
import { Card } from '#ui/display/card.tsx';
import { Facts } from '#ui/display/facts.tsx';
import { IconBox } from '#ui/display/icon-box.tsx';
import { Item, ItemList } from '#ui/display/item-list.tsx';
import { Text } from '#ui/display/text.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { dataOf, Loaded } from '#ui/feedback/loaded.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { Row, Stack } from '#ui/screen/layout.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { accounts, adsData, campaigns, openRecommendations } from '../ads-data.ts';
import { currencyIn } from '../campaigns/campaign-columns.tsx';
import { campaignTree } from '../campaigns/campaign-tree.ts';
import { clientNameOf } from '../frame/account-options.ts';
import { budgetText } from '../frame/ads-money.ts';
import { ADS_WORDS } from '../frame/ads-words.ts';
import { runAds } from '../frame/failures.ts';
import { DrawerSection, openInfoDrawer, stampText } from '../frame/info-drawer.tsx';
import { scopeText } from '../rules/rule-words.ts';

const kinds = vocabulary({
  'budget change': ['Budget change', 'Badiliko la bajeti'],
  pause: ['Pause', 'Kusitisha'],
  alert: ['Alert', 'Tahadhari'],
});

const proposalStatuses = vocabulary({ open: ['Waiting', 'Inasubiri'] });

const priorities = vocabulary({
  low: ['Low', 'Chini'],
  normal: ['Normal', 'Kawaida'],
  high: ['High', 'Juu'],
  urgent: ['Urgent', 'Dharura'],
});

/**
 * Matches part of the text in any letter case, and budget is tested first, so a kind naming both
 * budget and audience gets the wallet. 'budget change' gives Wallet; 'pause' or a missing kind
 * gives ShieldCheck.
 */
function iconOf(kind = '') {
  if (/budget/i.test(kind)) return Wallet;
  return /audience/i.test(kind) ? Users : ShieldCheck;
}

/**
 * The payload is spread last, so a campaignId inside it wins over the scope's id. Without one the
 * scope's id stands in, even where the scope is not a campaign; clientOf relies on that. A missing
 * payload spreads to nothing.
 */
const changeOf = ({ payload, scope }: Recommendation): ProposedChange => ({ campaignId: scope?.entityId, ...payload });

/**
 * Tried against an empty holder, since the question is only whether the change touches a budget at
 * all, not what the amount becomes. An outcome of undefined means that it does not.
 */
const changesBudget = (change: ProposedChange) => changedBudget(change, {}) !== undefined;

/**
 * The empty default lets callers pass a tree that has not loaded; the answer is then undefined, as
 * for an unknown campaign.
 */
const nodeOf = ({ campaignId }: ProposedChange, tree: readonly CampaignNode[] = []) =>
  tree.find(({ campaign }) => campaign.campaignId === campaignId);

/** Two clients may each have a campaign of the same name. */
function clientOf(waiting: Recommendation): string | undefined {
  // The id may name a campaign or an ad account. If a campaign matches, its account is used;
  // otherwise the id itself is tried as an account id. If neither matches, clientNameOf is given
  // undefined.
  const id = changeOf(waiting).campaignId;
  const campaign = dataOf(campaigns())?.find(({ campaignId }) => campaignId === id);
  return clientNameOf(dataOf(accounts())?.find(({ adAccountId }) => adAccountId === (campaign?.adAccountId ?? id)));
}

/** A colleague may have changed the budget since its amounts were drawn here. */
async function isAsShown(change: ProposedChange): Promise<boolean> {
  // A function and not a value, because it has to read the tree twice: before and after the
  // reload. It lists the amount of each budget holder, whether that is the campaign or its ad
  // sets.
  const budgets = () => {
    const node = nodeOf(change, campaignTree().data);
    return node && budgetHoldersOf(node.campaign, node.adsets).map(({ budgetTzs }) => budgetTzs);
  };
  // Must be taken before the reload, which replaces the data it reads.
  const shown = budgets();
  const read = await campaignTree().reload();
  // Two arrays are never equal by `===`, so their text is compared. Amounts 10000 and 5000 give
  // "10000,5000"; if the second is now 6000, the texts differ and the approval stops. If the tree
  // had not loaded before, "undefined" is compared with real amounts and stops it too, so the user
  // sees them first. A failed reload also refuses.
  if (read.ok && String(budgets()) === String(shown)) return true;
  const changed = lang(
    'The budget has changed meanwhile. Look at the new amounts, then approve.',
    'Bajeti imebadilika tangu ulipoifungua. Angalia kiasi kipya, kisha idhinisha.',
  );
  toast(read.ok ? changed : failureText(read), read.ok ? 'warning' : 'error');
  return false;
}

/**
 * Used on the card and in the drawer. `before` runs once the decision is about to be sent; the
 * drawer passes its own close function.
 */
function Decision({ waiting, before }: { waiting: Recommendation; before?: () => void }) {
  const { run } = useSingleRun();
  const { recId } = waiting;
  async function send(action: 'apply' | 'dismiss') {
    const change = changeOf(waiting);
    // Dismissing moves no money and skips the check. Returning here, ahead of `before`, leaves the
    // drawer open so the refreshed amounts can be looked at.
    if (action === 'apply' && changesBudget(change) && !(await isAsShown(change))) return;
    // Held from before the request, so the row is removed from the list the decision started from,
    // whatever the getter returns by the time the answer arrives.
    const listed = openRecommendations();
    before?.();
    const done = action === 'apply' ? lang('Approved ✓', 'Imeidhinishwa ✓') : lang('Dismissed', 'Imepuuzwa');
    const isDecided = await runAds(
      () => adsData.call(`POST /ads-manager/recommendations/:recId/${action}`, { params: { recId } }),
      done,
    );
    // Gone at once, so that it cannot be decided again while the list is being read.
    if (isDecided) listed.update((rows) => rows.filter((row) => row.recId !== recId));
  }
  const decide = (action: 'apply' | 'dismiss') => run(() => send(action));
  return (
    <Row>
      <Button onClick={() => decide('dismiss')}>{lang('Dismiss', 'Puuza')}</Button>
      <Button variant="primary" onClick={() => decide('apply')}>
        {WORDS.approve()}
      </Button>
    </Row>
  );
}

/** What approving does to the money: the budget now and afterwards. */
function BudgetChange({ change }: { change: ProposedChange }) {
  // Reading the state during render makes the amounts follow the reload done by isAsShown, so a
  // refused approval is followed by the new figures.
  const tree = campaignTree().state.value;
  if (tree.status === 'loading') return <Text tone="neutral">{WORDS.loading()}</Text>;
  if (tree.status === 'failed')
    return <Text tone="danger">{lang('Could not load the budget.', 'Imeshindwa kupakia bajeti.')}</Text>;
  const node = nodeOf(change, tree.data);
  // The tree has loaded but does not hold this campaign, so there are no amounts to compare.
  if (!node) return null;
  const currency = currencyIn(node.campaign);
  // Each holder gets its own row, with the current amount left and the amount after the change
  // right. The holder is copied with only budgetTzs replaced, so both sides are formatted from
  // otherwise identical data.
  return (
    <Facts
      layout="rows"
      facts={budgetHoldersOf(node.campaign, node.adsets).map((holder) => ({
        label: holder.name,
        value: (
          <>
            <span class="figure">{budgetText(holder, currency)}</span>
            {' → '}
            <span class="figure">
              {budgetText({ ...holder, budgetTzs: changedBudget(change, holder) ?? 0 }, currency)}
            </span>
          </>
        ),
        strong: true,
      }))}
    />
  );
}

/** Nothing for a proposal that leaves the budget alone. */
function budgetChangeOf(waiting: Recommendation) {
  const change = changeOf(waiting);
  // The test is made here and not inside BudgetChange, so other proposals neither mount it nor
  // show its loading or failure text.
  return changesBudget(change) && <BudgetChange change={change} />;
}

function openRecommendationDrawer(waiting: Recommendation) {
  // The fields used by name are taken out; the remaining ones, such as createdBy, priority and
  // payload, are read through `rest`.
  const { title, kind = '', status, scope, rationale, ...rest } = waiting;
  // The content is built from `close`, which goes to Decision as `before`: the drawer shuts when a
  // decision is sent, not when the button is pressed.
  return openInfoDrawer((close) => ({
    kind: lang('Approval', 'Idhini'),
    title: title || kinds.label(kind),
    rows: [
      [lang('Kind', 'Aina'), kinds.label(kind)],
      [WORDS.status(), proposalStatuses.label(status || 'open')],
      [lang('Client', 'Mteja'), clientOf(waiting)],
      [ADS_WORDS.scope(), scope && scopeText(scope.level, scope.entityId)],
      [lang('Created by', 'Imeundwa na'), rest.createdBy || 'AI'],
      [ADS_WORDS.created(), stampText(rest.createdAt)],
      [lang('Priority', 'Kipaumbele'), rest.priority && priorities.label(rest.priority)],
    ],
    raw: rest.payload ?? rest.recommendation,
    lead: budgetChangeOf(waiting),
    children: (
      <DrawerSection title={lang('Rationale', 'Sababu')}>
        {rationale || lang('No rationale supplied.', 'Hakuna sababu iliyotolewa.')}
      </DrawerSection>
    ),
    footer: <Decision waiting={waiting} before={close} />,
  }));
}

/**
 * The title falls back to the kind's label when empty. Client and rationale share the detail line,
 * and the budget amounts appear on the card too, so approving from here shows the same figures as
 * the drawer.
 */
function RecommendationCard({ waiting }: { waiting: Recommendation }) {
  const { title, kind, rationale } = waiting;
  return (
    <Card>
      <Stack gap="small">
        <ItemList>
          <Item
            leading={<IconBox icon={iconOf(kind)} />}
            title={title || kinds.label(kind)}
            detail={dotted(clientOf(waiting), rationale)}
            onClick={() => openRecommendationDrawer(waiting)}
          />
        </ItemList>
        {budgetChangeOf(waiting)}
        <Row justify="between">
          <Row>
            <Badge tone="highlight">AI</Badge>
            <span class="muted">{kinds.label(kind)}</span>
          </Row>
          <Decision waiting={waiting} />
        </Row>
      </Stack>
    </Card>
  );
}

export function View() {
  // Refreshes the same resource that Loaded draws and Decision trims, so a removed row disappears
  // without further wiring.
  useFresh(openRecommendations());
  return (
    <Screen
      title={ADS_WORDS.approvals()}
      description={lang(
        'Every spend / launch / budget change is staged here for sign-off — the human-approval gate the AI Operator and rules respect.',
        'Kila badiliko la matumizi, uzinduzi au bajeti husubiri idhini hapa — AI na kanuni haziendelei bila mtu kuidhinisha.',
      )}
    >
      <Loaded resource={openRecommendations()}>
        {(rows) =>
          rows.length > 0 ? (
            rows.map((waiting) => <RecommendationCard key={waiting.recId} waiting={waiting} />)
          ) : (
            <EmptyState icon={ShieldCheck}>
              {lang('Nothing is waiting for approval.', 'Hakuna kinachosubiri idhini.')}
            </EmptyState>
          )
        }
      </Loaded>
    </Screen>
  );
}
