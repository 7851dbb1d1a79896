import { daysBetween, today } from '#contract/calendar-day.ts';
import { dueDayOf, dueFrom, type Filing, filingIdOf } from '#contract/filing-pro/filing.ts';
import { monthName } from '#core/dates.ts';
import { lang } from '#core/language.ts';
import { Card } from '#ui/card.tsx';
import { Item, ItemList } from '#ui/item-list.tsx';
import { Loaded } from '#ui/loaded.tsx';
import { Text } from '#ui/text.tsx';
import { daysText } from '../words.ts';
import { filingName, filings, filingTone, showFiling } from './filing-data.ts';
import './deadline-list.css';

const MOST_DEADLINES = 5;
const URGENT_DAYS = 7;

function Deadline({ filing }: { filing: Filing }) {
  const day = dueDayOf(filing);
  const daysLeft = daysBetween(today(), day);
  const late = lang(`${-daysLeft} days late`, `siku ${-daysLeft} zimepita`);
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
      trailing={
        <Text figure tone={daysLeft < URGENT_DAYS ? 'danger' : 'neutral'}>
          {daysLeft < 0 ? late : daysText(daysLeft)}
        </Text>
      }
    />
  );
}

export function DeadlineList({ filings: shown, empty }: { filings: Filing[]; empty: string }) {
  if (shown.length === 0) return <Text tone="neutral">{empty}</Text>;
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
