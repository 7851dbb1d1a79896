/*
 * Shows filings as rows with a due date block, a name and how each one stands against its due day.
 * UpcomingDeadlines waits for the shared filings resource, takes the first few that dueFrom
 * returns for today, and hands them to DeadlineList. That component also accepts any other
 * selection of filings, together with the text to show when it is empty. Clicking a row opens the
 * filing's detail.
 */
import { daysBetween, today } from '#contract/calendar-day.ts';
import { dueDayOf, dueFrom, type Filing, filingIdOf, isFiled } from '#contract/filing-pro/filing.ts';
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { monthName } from '#core/time/dates.ts';
import { Badge } from '#ui/display/badge.tsx';
import { Card } from '#ui/display/card.tsx';
import { Item, ItemList } from '#ui/display/item-list.tsx';
import { Text } from '#ui/display/text.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { daysText, FILING_WORDS } from '../words.ts';
import { filingName, filings, filingStatuses, filingTone, showFiling } from './filing-data.ts';
import './deadline-list.css';

const MOST_DEADLINES = 5;
/**
 * The comparison is strict: 6 days left is shown in the danger tone, 7 is neutral. Late filings
 * have a negative count, so they fall under the same limit.
 */
const URGENT_DAYS = 7;

function Standing({ filing }: { filing: Filing }) {
  const { tone, label } = filingStatuses.look(filing.status);
  if (isFiled(filing)) return <Badge tone={tone}>{label}</Badge>;
  const daysLeft = daysBetween(today(), dueDayOf(filing));
  // A due day three days ago gives a daysLeft of -3, so the sign is flipped to word it with 3. The
  // text is built for every unfiled row but shown only below zero; a filing due today takes the
  // daysText branch with 0.
  const late = lang(`${counted(-daysLeft, 'day')} late`, `siku ${-daysLeft} zimepita`);
  return (
    <Text figure tone={daysLeft < URGENT_DAYS ? 'danger' : 'neutral'}>
      {daysLeft < 0 ? late : daysText(daysLeft)}
    </Text>
  );
}

function Deadline({ filing }: { filing: Filing }) {
  // The slices rely on a YYYY-MM-DD day: '2025-03-07' gives day 7 and month 3, with Number
  // dropping the leading zeros.
  const day = dueDayOf(filing);
  return (
    <Item
      title={filingName(filing)}
      detail={filing.description || filing.period}
      onClick={() => showFiling(filing)}
      leading={
        <span class="deadline-date" data-tone={filingTone(filing)}>
          <strong>{Number(day.slice(8))}</strong>
          {monthName(Number(day.slice(5, 7)), 'short')}
        </span>
      }
      trailing={<Standing filing={filing} />}
    />
  );
}

export function DeadlineList({ filings: shown, empty }: { filings: Filing[]; empty: string }) {
  // An empty selection has two wordings. The shared list decides: if it is loaded and has no
  // filings at all, the text says none were entered; otherwise, also while its data is undefined,
  // the caller's own text is used.
  if (shown.length === 0)
    return <Text tone="neutral">{filings.data?.length === 0 ? FILING_WORDS.noneEntered() : empty}</Text>;
  return (
    <ItemList>
      {shown.map((filing) => (
        <Deadline key={filingIdOf(filing)} filing={filing} />
      ))}
    </ItemList>
  );
}

export function UpcomingDeadlines() {
  return (
    <Card title={lang('Upcoming Deadlines', 'Tarehe za Mwisho Zijazo')}>
      <Loaded resource={filings}>
        {(all) => (
          <DeadlineList
            filings={dueFrom(all, today()).slice(0, MOST_DEADLINES)}
            empty={lang('No upcoming deadlines', 'Hakuna tarehe za mwisho zijazo')}
          />
        )}
      </Loaded>
    </Card>
  );
}
