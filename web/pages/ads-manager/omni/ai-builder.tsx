/*
 * Asks the server for keywords, ad copy or a whole campaign blueprint, and draws each answer into
 * the output that the caller passes in. The three exported functions start a request and hand its
 * reply to showAiAnswer, together with a render function that draws nothing when the expected
 * field is missing. Only a blueprint leads further: its card keeps the picked copy variant and the
 * id of the created campaign in signals. A launch needs that id, so the order is pick, create,
 * launch.
 */
import { useSignal } from '@preact/signals';
import type { ComponentChildren } from 'preact';
import type { Blueprint, CopyVariant, Keyword } from '#contract/ads-manager/ai-requests.ts';
import type { CreatorPayload } from '#contract/ads-manager/omni.ts';
import { counted } from '#contract/wording.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { saveOnce } from '#core/saves/save.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { Button } from '#ui/actions/button.tsx';
import { Badge } from '#ui/display/badge.tsx';
import { Card } from '#ui/display/card.tsx';
import { Facts } from '#ui/display/facts.tsx';
import { Item, ItemList } from '#ui/display/item-list.tsx';
import { Text } from '#ui/display/text.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { Row, Stack } from '#ui/screen/layout.tsx';
import { adsData } from '../ads-data.ts';
import { goals } from '../create/draft/goals.ts';
import { budgetText } from '../frame/ads-money.ts';
import { ADS_WORDS } from '../frame/ads-words.ts';
import { type AiOutput, showAiAnswer } from '../frame/ai-output.tsx';
import { answerOf } from '../frame/failures.ts';
import { callsToAction } from '../preview/ad-mock-up.tsx';
import { withVariant } from './blueprint.ts';
import { celebrate } from './confetti.ts';
import { nothingYet } from './omni-words.tsx';

/**
 * A keyword without a match type is shown as broad. Negative ones are struck through and also
 * carry the word, so the difference does not rest on the badge's colour alone.
 */
function Keywords({ keywords }: { keywords: Keyword[] }) {
  const count = <Badge>{lang(counted(keywords.length, 'suggestion'), `Mapendekezo ${keywords.length}`)}</Badge>;
  return (
    <Card title={lang('Google keyword research', 'Utafiti wa maneno makuu ya Google')} actions={count}>
      <Row gap="tight">
        {keywords.length === 0 && nothingYet()}
        {keywords.map(({ text, matchType = 'broad', isNegative }) => (
          <Badge key={text} tone={isNegative ? 'neutral' : 'accent'}>
            {isNegative ? <s>{dotted(text, matchType, lang('negative', 'hasi'))}</s> : dotted(text, matchType)}
          </Badge>
        ))}
      </Row>
    </Card>
  );
}

/**
 * Without `chosen` the list is read-only, because onClick is then undefined. With it, a click
 * writes the row's index into the signal. withVariant later uses that index on copyVariants, so
 * the rows must keep the order of that array.
 */
function Variants({ variants, chosen }: { variants: CopyVariant[]; chosen?: { value: number } }) {
  if (variants.length === 0) return <>{nothingYet()}</>;
  return (
    <ItemList>
      {variants.map(({ headline, primaryText, description, callToAction }, index) => (
        <Item
          key={index}
          title={headline}
          detail={`${primaryText ?? description ?? ''}${callToAction ? ` ▸ ${callsToAction.label(callToAction)}` : ''}`}
          selected={chosen?.value === index}
          onClick={chosen && (() => (chosen.value = index))}
        />
      ))}
    </ItemList>
  );
}

/**
 * Folding is left to the browser's details element and no signal tracks it. A tray without `open`
 * starts closed.
 */
function Tray({
  title,
  subtitle,
  open,
  children,
}: {
  title: string;
  subtitle?: string | undefined;
  open?: boolean;
  children: ComponentChildren;
}) {
  return (
    <details class="ads-panel" open={open}>
      <summary>
        <strong>{title}</strong> <Text tone="neutral">{subtitle}</Text>
      </summary>
      <Stack gap="small">{children}</Stack>
    </details>
  );
}

function AdTrays({ ads }: { ads: NonNullable<Blueprint['ads']> }) {
  if (ads.length === 0) return <>—</>;
  // Gives false instead of a row when the value is missing or empty, so an ad with only a headline
  // yields one real fact and three times false.
  const line = (label: string, value: string | undefined) => !!value && { label, value, wide: true };
  return ads.map(({ name, creative = {} }, index) => (
    <Tray
      key={index}
      title={name ?? lang('Ad', 'Tangazo')}
      subtitle={creative.callToAction && callsToAction.label(creative.callToAction)}
    >
      <Facts
        facts={[
          line(lang('Headline', 'Kichwa'), creative.headline),
          line(lang('Primary', 'Maandishi makuu'), creative.primaryText),
          line('CTA', creative.callToAction),
          line('URL', creative.destinationUrl),
        ]}
      />
    </Tray>
  ));
}

/**
 * Starts a campaign that already exists as a draft. Without a reply it stops before the confetti
 * and the toast.
 */
async function launch(id: string) {
  const reply = await answerOf(
    saveOnce(() => adsData.call('POST /ads-manager/campaigns/:id/launch', { params: { id }, body: {} })),
  );
  if (!reply) return;
  // A reply can tell of a dry run in four ways, and one of them is enough. `live` is compared with
  // false, not tested for being falsy, so a reply that leaves it out still counts as launched: {}
  // gives "Campaign launched", { live: false } gives the queued message.
  const isDryRun = reply.dryRun || reply.mode === 'dry_run' || reply.live === false || reply.status === 'scheduled';
  celebrate();
  toast(
    isDryRun
      ? lang('Queued: live publishing is switched off', 'Iko foleni: uchapishaji umezimwa')
      : lang('Campaign launched', 'Kampeni imeanza'),
  );
}

function BlueprintCard({ blueprint, payload }: { blueprint: Blueprint; payload: CreatorPayload }) {
  // -1 stands for no choice: copyVariants[-1] is undefined, so withVariant hands the blueprint
  // back unchanged.
  const variant = useSignal(-1);
  // Empty until the draft exists. A filled id disables the create button and brings up the launch
  // button, so this card does not create a second draft once it knows the first.
  const campaignId = useSignal('');
  // The answer may lack any of these lists. Empty defaults let the card render and count them
  // without further checks.
  const { adSets = [], ads = [], copyVariants = [] } = blueprint;
  // Later spreads win. The form's payload fills what the blueprint leaves out, such as the budget,
  // while the blueprint's own values override it. The empty name hides the one from the form, so
  // the title is the blueprint's name or the general word for a campaign.
  const campaign = { ...payload, name: '', ...blueprint.campaign };
  const [objective, budget] = [goals.label(campaign.objective), budgetText(campaign)];

  async function apply() {
    const { adAccountId, platform } = payload;
    // The variant is folded in at the moment of the click, so the last pick counts. Account and
    // platform come from the payload, not from the blueprint.
    const body = { userId: actingUserId(), adAccountId, platform, blueprint: withVariant(blueprint, variant.value) };
    const reply = await answerOf(saveOnce(() => adsData.call('POST /ads-manager/campaigns/from-blueprint', { body })));
    if (!reply) return;
    toast(lang('Campaign created as a draft', 'Rasimu ya kampeni imeundwa'));
    // The id is taken from the top of the reply, else from the campaign inside it. With neither,
    // the signal stays empty and no launch button appears.
    campaignId.value = reply.campaignId ?? reply.campaign?.campaignId ?? '';
  }

  // Ads find their ad set by adSetIndex, the position of the set in adSets: with indexes 0, 0 and
  // 1, the first tray lists two ads and the second one. An ad whose index fits no set is not
  // drawn. Only the first ad set starts open, and missing age limits read as 18–65.
  return (
    <Card
      title={lang('Proposed campaign', 'Kampeni inayopendekezwa')}
      description={blueprint.summary}
      actions={<Badge>{dotted(objective, budget)}</Badge>}
    >
      <Stack>
        <Tray open title={campaign.name || ADS_WORDS.campaign()} subtitle={dotted(objective, budget)}>
          <Facts
            facts={[
              { label: lang('Objective', 'Lengo'), value: objective },
              { label: lang('Budget', 'Bajeti'), value: budget },
              { label: lang('Ad sets', 'Seti za matangazo'), value: adSets.length },
            ]}
          />
          {adSets.map(({ name, targeting = {} }, index) => (
            <Tray
              key={index}
              open={index === 0}
              title={name ?? `${lang('Ad set', 'Seti ya matangazo')} ${index + 1}`}
              subtitle={dotted(
                targeting.geoLocations?.join(', '),
                `${targeting.ageMin ?? 18}–${targeting.ageMax ?? 65}`,
              )}
            >
              <AdTrays ads={ads.filter(({ adSetIndex }) => adSetIndex === index)} />
            </Tray>
          ))}
        </Tray>
        {copyVariants.length > 0 && (
          <>
            <Text strong>
              {lang(
                'AI copy variants — pick one to fold into the first ad',
                'Matoleo ya maandishi ya AI — chagua moja kwa tangazo la kwanza',
              )}
            </Text>
            <Variants variants={copyVariants} chosen={variant} />
          </>
        )}
        <Row>
          <Button disabled={Boolean(campaignId.value)} onClick={apply}>
            {lang('Create this campaign', 'Unda kampeni hii')}
          </Button>
          {campaignId.value && (
            <Button variant="primary" onClick={() => launch(campaignId.value)}>
              {lang('Launch', 'Anzisha')}
            </Button>
          )}
        </Row>
      </Stack>
    </Card>
  );
}

/**
 * The endpoint takes the places as one string, so ['TZ', 'KE'] is sent as "TZ, KE".
 */
export function researchKeywords(output: AiOutput, { brief, geoLocations }: CreatorPayload) {
  const reply = adsData.call('POST /ads-manager/ai/research-keywords', {
    body: { brief, geo: geoLocations.join(', ') },
  });
  return showAiAnswer(
    output,
    lang('Researching keywords', 'Inatafiti maneno makuu'),
    reply,
    ({ keywords }) => keywords && <Keywords keywords={keywords} />,
  );
}

/**
 * Asks for three variants and shows them without a `chosen` signal, so they can be read but not
 * picked: there is no blueprint here to fold them into.
 */
export function writeCopy(output: AiOutput, { platform, objective, brief, language }: CreatorPayload) {
  const reply = adsData.call('POST /ads-manager/ai/write-copy', {
    body: { platform, objective, brief, language, count: 3 },
  });
  return showAiAnswer(
    output,
    lang('Writing', 'Inaandika'),
    reply,
    ({ variants }) =>
      variants && (
        <Card title={lang('AI copy variants', 'Matoleo ya maandishi ya AI')}>
          <Variants variants={variants} />
        </Card>
      ),
  );
}

/**
 * The card keeps the very payload that was sent. Form changes made after the request therefore do
 * not alter the account or platform under which the draft is created.
 */
export function buildBlueprint(output: AiOutput, payload: CreatorPayload) {
  const reply = adsData.call('POST /ads-manager/ai/blueprint', { body: payload });
  return showAiAnswer(
    output,
    lang('Thinking', 'Inafikiri'),
    reply,
    ({ blueprint }) => blueprint && <BlueprintCard blueprint={blueprint} payload={payload} />,
  );
}
