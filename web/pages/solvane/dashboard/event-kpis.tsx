/*
 * Turns the loaded workspace of one event into a strip of summary cards: invitations, pledges and
 * collections, contributions from guests outside the committee, and the committee's minimum.
 * `EventKpis` hands the same props to four components, which work out their figures independently
 * during render and share no state of their own. Each builds a list of optional rows for `Lines`,
 * which leaves out the rows whose condition fails. Apart from the family cards, which are
 * requested here, the figures come from the workspace, so a reload of it changes them together.
 */
import { Banknote, HandCoins, Hourglass, Target, Ticket, Users } from 'lucide-preact';
import { sumBy } from '#contract/money.ts';
import { clamp, percentOf } from '#contract/numbers.ts';
import { cardCutsFromSettings } from '#contract/solvane/card-rule.ts';
import { collectedSplit, eventTotals } from '#contract/solvane/event-totals.ts';
import { COMMITTEE_GROUP, groupOf, guestAudienceTest, isFamily, paidOf, pledgeOf } from '#contract/solvane/guest.ts';
import { counted } from '#contract/wording.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney, formatNumber } from '#core/money.ts';
import { KpiCard, type KpiChange, KpiStrip } from '#ui/display/kpi-card.tsx';
import { type OptionalItems, present } from '#ui/present.ts';
import { isPhoneLayout } from '#ui/theme/phone-layout.ts';
import type { Tone } from '#ui/theme/tone.ts';
import { eventData } from '../event-data.ts';
import type { InEvent } from '../frame/event-view.tsx';
import { linkToCardAmounts, SetAmounts } from '../frame/set-amounts.tsx';
import { audiences, EVENT_WORDS, TAB_NAMES } from '../words.ts';
import { cardTiers, fmtShort, holderLines } from './dashboard-rules.ts';

/**
 * A number is a plain count shown as it stands; an amount of money must arrive as text already
 * formatted, usually by `money`.
 */
interface Line {
  label: string;
  value: string | number;
  tone?: Tone;
  title?: string;
}

/**
 * For amounts inside the cards' rows, where a phone has little room. The large card values call
 * `formatMoney` directly and so keep the full amount on each layout. The layout is read at call
 * time, so this must be called during render and its result not kept.
 */
const money = (amount: number) => (isPhoneLayout.value ? fmtShort(amount) : formatMoney(amount));
const contributed = (value: number): Line => ({ label: lang('Contributed', 'Wamechangia'), value, tone: 'success' });
const peopleAbout = (count: number) => lang(`~${count} people`, `watu ~${count}`);
const notYet = (value: number): Line => ({ label: lang('Not yet', 'Bado'), value, tone: 'neutral' });

/**
 * Progress for a card's corner, held between 0 and 100: 150 collected of 100 pledged shows 100%
 * rather than 150%, and 3 of 4 shows 75% in the neutral tone. The success tone needs exactly 100
 * after the clamp. With a whole of zero or less there is no meaningful share, so the result is
 * undefined and the card shows no change.
 */
function share(part: number, whole: number): KpiChange | undefined {
  const percent = clamp(percentOf(part, whole), 0, 100);
  return whole > 0
    ? { text: `${formatNumber(percent, 1)}%`, tone: percent === 100 ? 'success' : 'neutral' }
    : undefined;
}

/**
 * Callers write `condition && row`, so the list may hold false, 0 or undefined; `present` takes
 * these out before anything is drawn. When no row is left the heading goes too, so it never stands
 * above nothing.
 */
function Lines({ heading, lines }: { heading?: string; lines: OptionalItems<Line> }) {
  const shown = present(lines);
  if (shown.length === 0) return null;
  return (
    <ul class="plain-list kpi-lines">
      {heading && <li class="kpi-lines-heading">{heading}</li>}
      {shown.map(({ label, value, tone, title }) => (
        <li data-tone={tone} title={title}>
          <span>{label}</span>
          <strong>{value}</strong>
        </li>
      ))}
    </ul>
  );
}

/**
 * Guests of the family are taken out of the main number and named in the caption: 120 guests with
 * 5 of the family show 115 and "and 5 of the family". The rows then give the card tiers, one line
 * per family card with its persons, and the expected attendance.
 */
function InvitedKpi({ workspace: { event, guests, params } }: InEvent) {
  // Undefined until the cards have loaded, which is different from an empty list. The family rows
  // treat both alike, but the attendance row waits for a real list, since a sum without the
  // family's persons would be too low. With a tier attendance of 80 and family cards for 4 and 6
  // it reads ~90.
  const families = eventData.useList('GET /solvane/events/:eventId/cards/family', 'familyCards', { params }).data;
  // A cut of 0 means that this card has no amount set, and its row is left out. With both cuts at
  // 0 the attendance row goes as well, because it builds on the tiers.
  const cuts = cardCutsFromSettings(event.settings);
  const { double, single, attendance } = cardTiers(guests, cuts);
  const familyCount = guests.filter(isFamily).length;
  return (
    <KpiCard
      label={lang('Invited guests', 'Waalikwa')}
      icon={Ticket}
      tone="accent"
      value={formatNumber(guests.length - familyCount)}
      caption={familyCount > 0 && lang(`and ${familyCount} of the family`, `na wanafamilia ${familyCount}`)}
    >
      <Lines
        lines={[
          cuts.doubleFromTzs && { label: `Double · ${fmtShort(cuts.doubleFromTzs)}+`, value: double, tone: 'success' },
          cuts.singleFromTzs && { label: `Single · ${fmtShort(cuts.singleFromTzs)}+`, value: single, tone: 'info' },
          ...(families ?? []).map(({ displayName, persons }): Line => ({
            label: displayName,
            value: lang(counted(persons, 'person', 'people'), `watu ${persons}`),
            tone: 'info',
          })),
          (cuts.doubleFromTzs || cuts.singleFromTzs) &&
            families && {
              label: lang('Attendance', 'Mahudhurio'),
              value: peopleAbout(attendance + sumBy(families, (card) => card.persons)),
              tone: 'accent',
            },
        ]}
      />
    </KpiCard>
  );
}

/**
 * Gives three cards that use one set of totals, so pledged, collected and outstanding agree with
 * each other. They come in a fragment and stand in the strip beside the other cards.
 */
function MoneyKpis({ workspace: { guests, pot, summary } }: InEvent) {
  const { pledged, collected, outstanding } = eventTotals(guests, pot);
  // The breakdown sent with the summary comes first; the same split is worked out from guests and
  // pot only when the summary has none.
  const split = summary.collectedBreakdown ?? collectedSplit(guests, pot);
  // With a pot, the family's pledge is one joint amount with its own row, so family guests are
  // left out of the head counts below. Without a pot they count like other guests. Inside this
  // function the name hides the imported wording helper `counted`.
  const counted = guests.filter((guest) => !(pot && isFamily(guest)));
  // A pledge of 0 counts as none. The "no pledge" row is the remainder, so the two rows always add
  // up to `counted.length`: with 40 counted and 25 pledged it shows 15.
  const havePledged = counted.filter(pledgeOf).length;
  // Counts with the same test that defines the audience of that key, and takes the label from the
  // same vocabulary. It filters `counted`, so a family with a pot is not counted here a second
  // time as single guests.
  const audienceLine = (key: string, tone: Tone): Line => ({
    label: audiences.label(key),
    value: counted.filter(guestAudienceTest(key)).length,
    tone,
  });
  return (
    <>
      <KpiCard label={EVENT_WORDS.pledged()} icon={HandCoins} value={formatMoney(pledged)}>
        <Lines
          lines={[
            pot && { label: TAB_NAMES.family(), value: money(pot.pledgeTzs), tone: 'accent' },
            { label: lang('Have pledged', 'Walioahidi'), value: havePledged, tone: 'info' },
            { label: audiences.label('no_pledge'), value: counted.length - havePledged, tone: 'neutral' },
          ]}
        />
      </KpiCard>
      <KpiCard
        label={EVENT_WORDS.collected()}
        icon={Banknote}
        tone="success"
        value={formatMoney(collected)}
        change={share(collected, pledged)}
        caption={pledged > 0 && lang('of pledges', 'ya ahadi')}
      >
        <Lines
          lines={[
            (split.familiaTzs || summary.familiaCount) && {
              label: TAB_NAMES.family(),
              value: money(split.familiaTzs),
              tone: 'accent',
            },
            { label: lang('Committee', 'Wanakamati'), value: money(split.committeeTzs), tone: 'info' },
            { label: TAB_NAMES.guests(), value: money(split.guestsTzs), tone: 'success' },
          ]}
        />
        <Lines
          heading={EVENT_WORDS.heldBy()}
          lines={holderLines(split.byHolder).map((line) => ({ ...line, value: money(line.amount) }))}
        />
      </KpiCard>
      <KpiCard label={EVENT_WORDS.outstanding()} icon={Hourglass} tone="warning" value={formatMoney(outstanding)}>
        <Lines
          lines={[
            pot && { label: TAB_NAMES.family(), value: money(pot.remainingTzs), tone: 'accent' },
            audienceLine('partial', 'info'),
            audienceLine('pledged_unpaid', 'warning'),
          ]}
        />
      </KpiCard>
    </>
  );
}

/**
 * Looks at guests who are neither family nor committee, and measures them against the card
 * amounts. The share is contributors out of this narrower list, not out of the whole guest list,
 * which is why the caption repeats the number.
 */
function OthersKpi({ workspace: { event, guests } }: InEvent) {
  const cuts = cardCutsFromSettings(event.settings);
  // Without any amount nobody can be below a card, so the "too little" row gives way to a plain
  // count of those who contributed. One amount is enough to bring the tier wording back.
  const hasAmounts = cuts.singleFromTzs > 0 || cuts.doubleFromTzs > 0;
  const others = guests.filter((guest) => !isFamily(guest) && groupOf(guest) !== COMMITTEE_GROUP);
  const tiers = cardTiers(others, cuts);
  return (
    <KpiCard
      label={lang('Others', 'Wengineo')}
      icon={Users}
      tone="success"
      value={tiers.contributed}
      change={share(tiers.contributed, others.length)}
      caption={dotted(
        lang(`of ${others.length} (not committee)`, `kati ya ${others.length} (si wanakamati)`),
        tiers.short > 0 && lang(`${tiers.short} short of their card`, `${tiers.short} hawajakamilisha kiasi cha kadi`),
      )}
    >
      <Lines
        lines={[
          cuts.doubleFromTzs && { label: 'Double', value: tiers.double, tone: 'success' },
          cuts.singleFromTzs && { label: 'Single', value: tiers.single, tone: 'info' },
          hasAmounts
            ? { label: lang('Too little for a card', 'Haitoshi kadi'), value: tiers.tooLow, tone: 'warning' }
            : contributed(tiers.contributed),
          notYet(tiers.none),
        ]}
      />
      {linkToCardAmounts(event)}
    </KpiCard>
  );
}

/**
 * Sorts committee members into those at the minimum, those who paid less, and those who paid
 * nothing. With 10 members, 7 of whom paid and 4 of these at least the minimum, the rows show 4, 3
 * and 3, and the share is 40%.
 */
function CommitteeKpi({ workspace: { event, guests } }: InEvent) {
  // 0 stands for "no minimum set", also when the event has no settings. Every positive payment
  // then reaches it, so the first row is worded as "Contributed", the "below" row disappears, and
  // the link to set a minimum is offered.
  const minimum = event.settings?.committeeMinPledgeTzs ?? 0;
  const members = guests.filter((guest) => groupOf(guest) === COMMITTEE_GROUP);
  // Someone who has paid 0 is no giver and falls under "Not yet", not under "Below the minimum".
  const givers = members.filter(paidOf);
  const reached = givers.filter((guest) => paidOf(guest) >= minimum).length;
  return (
    <KpiCard
      label={lang('Committee · minimum', 'Wanakamati · kima cha chini')}
      icon={Target}
      value={reached}
      change={share(reached, members.length)}
      caption={dotted(
        minimum > 0 && `${lang('Min', 'Kima')} ${formatMoney(minimum)}`,
        `${lang('of', 'kati ya')} ${members.length}`,
      )}
    >
      <Lines
        lines={[
          minimum
            ? { label: lang('At the minimum', 'Wamefikia kima'), value: reached, tone: 'success' }
            : contributed(reached),
          minimum && {
            label: lang('Below the minimum', 'Chini ya kima'),
            value: givers.length - reached,
            tone: 'warning',
          },
          notYet(members.length - givers.length),
        ]}
      />
      {!minimum && <SetAmounts>{lang('Set the minimum →', 'Weka kima cha chini →')}</SetAmounts>}
    </KpiCard>
  );
}

export function EventKpis(props: InEvent) {
  return (
    <KpiStrip>
      <InvitedKpi {...props} />
      <MoneyKpis {...props} />
      <OthersKpi {...props} />
      <CommitteeKpi {...props} />
    </KpiStrip>
  );
}
