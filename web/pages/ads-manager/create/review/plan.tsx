/*
 * Lays out what a submit would create, one block per target, in a short form beside the steps or
 * in full with goal, end date, link and estimates. `LivePlan` wraps the short form and redraws it
 * after a pause in changes. `Plan` picks the targets, `TargetBlock` gathers their facts from the
 * draft rules, and `Estimate` multiplies fetched delivery rates by the day's money. The draft is
 * only read here.
 */
import { useEffect, useState } from 'preact/hooks';
import { accountName, type AdAccount, platformLabel } from '#contract/ads-manager/account.ts';
import type { DeliveryRates } from '#contract/ads-manager/creation.ts';
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { Badge } from '#ui/display/badge.tsx';
import { Facts } from '#ui/display/facts.tsx';
import { Text } from '#ui/display/text.tsx';
import { dataOf } from '#ui/feedback/loaded.tsx';
import { Row, Stack } from '#ui/screen/layout.tsx';
import { adsData } from '../../ads-data.ts';
import { whoText } from '../../campaigns/campaign-rules.ts';
import { budgetText } from '../../frame/ads-money.ts';
import { PlatformMark } from '../../frame/marks.tsx';
import { FormPart } from '../../frame/tick-chips.tsx';
import { creativeFor } from '../draft/creative.ts';
import type { LoadedDraft } from '../draft/draft.ts';
import { objectiveLine } from '../draft/goals.ts';
import { shortLink } from '../draft/links.ts';
import { placesFor, targetingFor } from '../draft/targeting.ts';
import { currencyOf, fundedTargets, goalOf, type Target, targetsOf } from '../draft/targets.ts';
import type { OfFlow } from '../flow.ts';
import { budgetOf, estimateBand, moneyPerDay, placesOf, targetName } from './plan-rules.ts';

const PLAN_PAUSE_MS = 180;

interface OfTarget {
  draft: LoadedDraft;
  target: Target;
}

/**
 * Says where the rates come from, so the reader can weigh them: this ad account, the user's other
 * ads on the same platform, or nothing yet. The last case is tested first because it has no day
 * count to mention.
 */
function basisLine({ basis, days }: DeliveryRates, platform: string): string {
  if (basis === 'none') {
    return lang(
      'No estimate yet: nothing has run here to go by. The platform shows real numbers within a day.',
      'Bado hakuna makadirio: hakuna tangazo lililoendeshwa hapa. Jukwaa litaonyesha namba halisi ndani ya siku moja.',
    );
  }
  return basis === 'account'
    ? lang(
        `From this ad account's last ${days} days of ads`,
        `Kutokana na matangazo ya siku ${days} zilizopita ya akaunti hii`,
      )
    : lang(
        `From your other ${platform} ads in the last ${days} days (this account has none yet)`,
        `Kutokana na matangazo yako mengine ya ${platform} ya siku ${days} zilizopita (akaunti hii bado haina)`,
      );
}

/**
 * Shows the expected daily delivery for one account. The rates are multiplied by money, so they
 * are amounts per unit of the currency sent in the query.
 */
function Estimate({ draft, target, account }: OfTarget & { account: AdAccount }) {
  const query = { adAccountId: account.adAccountId, objective: goalOf(draft), currency: currencyOf(draft) };
  const rates = dataOf(adsData.useResource('GET /ads-manager/budget/rates', { query }));
  const money = moneyPerDay(draft, target);
  // The hook above must run on every render, so this exit comes after it. A day's money of 0 also
  // covers a lifetime budget whose days can't be counted, where an estimate would mean nothing.
  if (!rates || money === 0) return null;
  // A missing or zero rate gives `false` rather than a fact. A rate of 0.5 on 10,000 a day is
  // 5,000, shown as "≈ 4,000–6,000". The results row depends on this too: when it is false, clicks
  // take its place.
  const row = (label: string, rate = 0) => rate > 0 && { label, value: estimateBand(rate * money) };
  return (
    <>
      {rates.basis !== 'none' && (
        <Facts
          facts={[
            row(lang('People reached a day', 'Watu wanaofikiwa kwa siku'), rates.reach),
            row(lang('Times shown a day', 'Kuonekana kwa siku'), rates.impressions),
            row(lang('Results a day', 'Matokeo kwa siku'), rates.results) ||
              row(lang('Clicks a day', 'Mibofyo kwa siku'), rates.clicks),
          ]}
        />
      )}
      <Text size="small" tone="neutral">
        {basisLine(rates, platformLabel(target.platform))}
      </Text>
    </>
  );
}

/**
 * Facts that don't apply are passed as `false`: the audience and end date are left out when just
 * an ad is added, as the ad set already exists. Estimates need both the full form and an account.
 */
function TargetBlock({ draft, target, inFull }: OfTarget & { inFull: boolean }) {
  // The empty default lets the goal line be given a list of one string for platforms without
  // channels.
  const { account, platform, channel = '' } = target;
  const { headlines, headline, primaryText, destinationUrl } = creativeFor(draft, target);
  const places = placesFor(draft, platform).map(({ name }) => name);
  return (
    <Stack gap="small" class="ads-panel">
      <Row>
        <PlatformMark platform={platform} />
        <strong>{targetName(target)}</strong>
        <Text size="small" tone="neutral">
          {account && accountName(account)}
        </Text>
      </Row>
      <Facts
        layout={inFull ? 'grid' : 'rows'}
        facts={[
          { label: lang('Budget', 'Bajeti'), value: budgetText(budgetOf(draft, target), currencyOf(draft)) },
          inFull && { label: lang('Goal', 'Lengo'), value: objectiveLine(goalOf(draft), platform, [channel]) || '—' },
          draft.mode !== 'ad' && {
            label: lang('Who', 'Nani'),
            value: `${places.join(', ') || '—'} · ${whoText(targetingFor(draft, platform))}`,
          },
          inFull &&
            draft.mode !== 'ad' && {
              label: lang('Ends', 'Inaisha'),
              value: draft.endDate ? formatCalendarDate(draft.endDate) : lang('When you stop it', 'Utakapoisimamisha'),
            },
          inFull && {
            label: lang('Ad', 'Tangazo'),
            value: (headlines ? headlines[0] : headline || primaryText?.slice(0, 60)) || '—',
          },
          inFull &&
            !!destinationUrl && {
              label: lang('Sends people to', 'Linapeleka watu'),
              value: shortLink(destinationUrl, 44),
            },
        ]}
      />
      <Text size="small" tone="neutral">
        {placesOf(draft, target).join(', ')}
      </Text>
      {inFull && account && <Estimate draft={draft} target={target} account={account} />}
    </Stack>
  );
}

export function Plan({ draft, inFull = false }: { draft: LoadedDraft; inFull?: boolean }) {
  // The full form uses the same `fundedTargets` that the submit works through, so it lists what
  // will be sent. The short form lists all targets, before money has been shared out.
  const targets = inFull ? fundedTargets(draft) : targetsOf(draft);
  const count =
    targets.length === 1
      ? lang('1 campaign', 'Kampeni 1')
      : lang(counted(targets.length, 'campaign'), `Kampeni ${targets.length}`);
  return (
    <FormPart
      title={lang('What this creates', 'Kitakachoundwa')}
      aside={draft.mode === 'new' && <Badge tone="accent">{count}</Badge>}
    >
      {targets.map((target) => (
        <TargetBlock
          key={`${target.account?.adAccountId}:${target.channel}`}
          draft={draft}
          target={target}
          inFull={inFull}
        />
      ))}
    </FormPart>
  );
}

/** Follows the draft once the typing pauses. */
export function LivePlan({ flow: { draft } }: OfFlow) {
  // The state holds the drawn element, not the draft. While typing goes on the same element is
  // returned, and Preact skips drawing the plan again.
  const [settled, setSettled] = useState(() => <Plan draft={draft} />);
  useEffect(() => {
    const timer = setTimeout(() => setSettled(<Plan draft={draft} />), PLAN_PAUSE_MS);
    // Each new draft cancels the timer of the one before. Changes at 0, 100 and 200 ms lead to one
    // redraw, at about 380 ms. The cleanup also stops the timer when the component goes away.
    return () => clearTimeout(timer);
  }, [draft]);
  return settled;
}
