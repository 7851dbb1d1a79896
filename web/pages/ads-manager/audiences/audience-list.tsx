/*
 * Draws the audiences screen. Loaded rows are grouped by platform, ordered within a group by
 * funnel stage and shown as cards, and a card's name opens a drawer with the details. The largest
 * size in a platform's group is worked out once and handed down to its cards, so the bars compare
 * audiences of one platform, not of the whole list. The AI research run writes into a signal made
 * in the view, and whatever that signal holds is drawn above the list. Dialog code for a new
 * audience or for members is imported when the user asks for it.
 */
import { signal } from '@preact/signals';
import { Plus, RefreshCw, Sparkles, UserPlus, Users } from 'lucide-preact';
import { useMemo } from 'preact/hooks';
import { accountName, type AdAccount, platformLabel } from '#contract/ads-manager/account.ts';
import type { Audience } from '#contract/ads-manager/audience.ts';
import { counted } from '#contract/wording.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatNumber } from '#core/money.ts';
import { useFresh } from '#core/requests/resource.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { Button } from '#ui/actions/button.tsx';
import { Badge } from '#ui/display/badge.tsx';
import { Card } from '#ui/display/card.tsx';
import { Text } from '#ui/display/text.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { dataOf, Loaded } from '#ui/feedback/loaded.tsx';
import { Progress } from '#ui/feedback/progress.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { Grid, Row, Stack } from '#ui/screen/layout.tsx';
import { MainButton } from '#ui/screen/screen-actions.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { accounts, activeClientId, adsData } from '../ads-data.ts';
import { clientNameOf } from '../frame/account-options.ts';
import { ADS_WORDS } from '../frame/ads-words.ts';
import type { AiOutput } from '../frame/ai-output.tsx';
import { answerOf } from '../frame/failures.ts';
import { openInfoDrawer, stampText } from '../frame/info-drawer.tsx';
import { PlatformMark } from '../frame/marks.tsx';
import { audiences, kindLabel, stages } from './audience-data.ts';
import { researchAudiences } from './audience-research.tsx';
import { shareOfLargest } from './audience-rules.ts';

const newAudience = async () => (await import('./audience-form.tsx')).openAudienceForm();
/**
 * The `?.` covers an import that yields no module: then no form opens and nothing is thrown here.
 */
const addMembers = async (audience: Audience) =>
  (await forDialog(import('./members-form.tsx')))?.openMembersForm(audience);
/**
 * `funnelStage` wins, and `stage` is read only when it is null or undefined. The drawer, the badge
 * and the sort order go through here, so they agree on an audience's stage.
 */
const stageOf = ({ funnelStage, stage }: Audience) => funnelStage ?? stage;

async function syncLiveAudiences() {
  const reply = await answerOf(adsData.call('POST /ads-manager/audiences/sync', { body: {} }));
  // Without a reply there are no counts to tell, so the success path ends here.
  if (!reply) return;
  // A count the reply leaves out reads as 0, and a missing `errors` as none, so the sentence below
  // never shows "undefined".
  const { fetched = 0, created = 0, updated = 0, errors = [] } = reply;
  const line = lang(
    `Synced ${counted(fetched, 'live audience')}. Added ${created}, updated ${updated}.`,
    `Hadhira ${fetched} zimesawazishwa. Mpya ${created}, zilizosasishwa ${updated}.`,
  );
  // The counts are shown even when part of the sync failed; a single entry in `errors` is enough
  // to turn the toast to the error tone.
  toast(line, errors.length > 0 ? 'error' : 'success');
}

function openAudienceDrawer(audience: Audience, account: string) {
  const stage = stageOf(audience);
  // The drawer's content is built by a function that is handed `close`, which is how the footer
  // button can shut the drawer it sits in. The footer is `false` for kinds other than
  // `custom_crm`, as only those take uploaded members here.
  return openInfoDrawer((close) => ({
    kind: lang('Audience', 'Hadhira'),
    title: audience.name,
    rows: [
      [ADS_WORDS.platform(), platformLabel(audience.platform)],
      [ADS_WORDS.account(), account],
      [lang('Kind', 'Aina'), kindLabel(audience.kind)],
      [lang('Funnel stage', 'Hatua ya mauzo'), stage ? stages.label(stage) : lang('Unstaged', 'Bila hatua')],
      [lang('Members', 'Watu'), formatNumber(audience.size ?? 0)],
      [lang('Live external id', 'Kitambulisho cha jukwaa'), audience.externalId ?? lang('Local only', 'Hapa tu')],
      [lang('Updated', 'Ilisasishwa'), stampText(audience.updatedAt ?? audience.createdAt)],
    ],
    raw: audience.spec,
    rawLabel: lang('Audience spec', 'Kanuni za hadhira'),
    footer: audience.kind === 'custom_crm' && (
      <Button
        variant="primary"
        onClick={() => {
          // The drawer goes first, so the members form doesn't open on top of it.
          close();
          void addMembers(audience);
        }}
      >
        {lang('Add members', 'Ongeza watu')}
      </Button>
    ),
  }));
}

function AudienceCard({
  audience,
  largest,
  account,
}: {
  audience: Audience;
  /**
   * The size that counts as 100% for the bar: the greatest among the cards of the same platform.
   */
  largest: number;
  /**
   * Undefined while the accounts are still unread, or when none of them has the audience's account
   * id.
   */
  account: AdAccount | undefined;
}) {
  const { size = 0, externalId, kind } = audience;
  const stage = stageOf(audience);
  const share = shareOfLargest(size, largest);
  // Falls back to the bare account id, so the card and the drawer can name a holder before the
  // accounts arrive.
  const holder = account ? dotted(accountName(account), clientNameOf(account)) : audience.adAccountId;
  // A kind with "exclu" anywhere in it, in upper or lower case, gets the danger tone. Having an
  // `externalId` is what separates Live from Local. The last line cuts that id to 18 characters to
  // keep the card narrow; the drawer shows it whole.
  return (
    <Card>
      <Stack gap="small">
        <Row gap="tight">
          <Badge tone={/exclu/i.test(kind) ? 'danger' : 'neutral'}>{kindLabel(kind)}</Badge>
          {stage && <Badge tone={stages.look(stage).tone}>{stages.label(stage)}</Badge>}
          {externalId ? (
            <Badge tone="success" title={lang('Live on platform', 'Ipo hewani jukwaani')}>
              {lang('Live', 'Hewani')}
            </Badge>
          ) : (
            <Badge title={lang('Local only — not yet on platform', 'Hapa tu — bado haipo jukwaani')}>
              {lang('Local', 'Hapa tu')}
            </Badge>
          )}
        </Row>
        <Row class="ads-name">
          <Button variant="link" onClick={() => openAudienceDrawer(audience, holder)}>
            {audience.name}
          </Button>
        </Row>
        <Progress
          label={lang(`${formatNumber(size)} ${size === 1 ? 'member' : 'members'}`, `Watu ${formatNumber(size)}`)}
          value={share.bar}
          tone={stages.look(stage).tone}
          detail={share.text}
        />
        <Text size="small" tone="neutral">
          {dotted(holder, formatCalendarDate(audience.updatedAt ?? audience.createdAt), externalId?.slice(0, 18))}
        </Text>
        {kind === 'custom_crm' && (
          <Button size="small" icon={UserPlus} onClick={() => addMembers(audience)}>
            {lang('Add members', 'Ongeza watu')}
          </Button>
        )}
      </Stack>
    </Card>
  );
}

function PlatformAudiences({ platform, rows }: { platform: string; rows: Audience[] }) {
  // An empty list stands in until the accounts are read; the cards are drawn anyway and show
  // account ids.
  const known = dataOf(accounts()) ?? [];
  // Groups come from `Map.groupBy`, so there is at least one row and `Math.max` never runs without
  // arguments, which would give -Infinity. Sizes of 200 and 50 give 200, and the card of 50 then
  // shows 25%.
  const largest = Math.max(...rows.map(({ size = 0 }) => size));
  // The position in `stages.values` is the sort rank, so the order of that list sets the order of
  // the cards. An audience without a known stage gets -1 and comes before the staged ones.
  // `toSorted` works on a copy and leaves the loaded rows as they were.
  const warmth = (audience: Audience) => stages.values.findIndex((stage) => stage === stageOf(audience));
  return (
    <Stack gap="small">
      <Row>
        <PlatformMark platform={platform} />
        <h2>{platformLabel(platform)}</h2>
      </Row>
      <Grid columns={3}>
        {rows
          .toSorted((first, second) => warmth(first) - warmth(second))
          .map((audience) => (
            <AudienceCard
              key={audience.audienceId}
              audience={audience}
              largest={largest}
              account={known.find(({ adAccountId }) => adAccountId === audience.adAccountId)}
            />
          ))}
      </Grid>
    </Stack>
  );
}

export function View() {
  useFresh(audiences());
  // A new signal is made when the active client changes, so proposals researched for one client
  // vanish on switching to another. An answer that arrives late lands in the old signal, which the
  // screen no longer reads.
  const research = useMemo((): AiOutput => signal(), [activeClientId.value]);
  // Read now, so that a proposal can be saved while the list is still empty.
  dataOf(accounts());
  // Shared by the main action and the button of the empty state, so both open the same form.
  const add = { label: lang('New audience', 'Hadhira mpya'), icon: Plus, run: newAudience };
  // The platform sections follow the order in which each platform first turns up in the rows,
  // since `Map.groupBy` keeps insertion order.
  return (
    <Screen
      title={lang('Audiences', 'Hadhira')}
      description={lang(
        'Custom, lookalike, engagement & CRM-synced audiences — cold → warm → hot.',
        'Hadhira maalum, zinazofanana, za mwitikio na za CRM — baridi → vuguvugu → moto.',
      )}
      mainAction={add}
      moreActions={[
        { label: lang('Sync live audiences', 'Sawazisha hadhira'), icon: RefreshCw, run: syncLiveAudiences },
        { label: lang('Research with AI', 'Tafiti kwa AI'), icon: Sparkles, run: () => researchAudiences(research) },
      ]}
    >
      {research.value}
      <Loaded resource={audiences()}>
        {(rows) =>
          rows.length === 0 ? (
            <EmptyState icon={Users} action={<MainButton repeated action={add} />}>
              {lang(
                'No audiences yet. Sync those on your platforms, or make one.',
                'Bado hakuna hadhira. Sawazisha za majukwaa yako, au unda moja.',
              )}
            </EmptyState>
          ) : (
            [...Map.groupBy(rows, ({ platform }) => platform)].map(([platform, group]) => (
              <PlatformAudiences key={platform} platform={platform} rows={group} />
            ))
          )
        }
      </Loaded>
    </Screen>
  );
}
