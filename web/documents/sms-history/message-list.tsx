/*
 * Shows the loaded messages that pass the filters, one page at a time, below counters that sum
 * them up. MessageList filters first and cuts the page afterwards, so the pager's total is that of
 * the filtered messages. Page and size are its own state, changed through the pager's callbacks.
 */
import { useState } from 'preact/hooks';
import {
  filterMessages,
  type SmsFilters,
  type SmsHistory,
  type SmsSummary,
  summariseMessages,
} from '#contract/documents/sms-history.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { KpiCard, KpiStrip } from '#ui/display/kpi-card.tsx';
import { Text } from '#ui/display/text.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { pageWindow, type PageSize } from '#ui/table/list-rules.ts';
import { MessageCard, segmentsText, stateLooks } from './message-card.tsx';
import { MessagePager } from './message-pager.tsx';

/**
 * The counts used in remarks are taken out by name; the rest stays in summary, where the cards
 * read it by state.
 */
function Counters({ totalMessages, totalSegments, simulated, noDeliveryReports, ...summary }: SmsSummary) {
  const looks = stateLooks();
  // The Set joins equal dates: a first and last message on the same day give one date, on
  // different days two with a dash between.
  const days = new Set([summary.firstMessageAt, summary.lastMessageAt].map((moment) => formatCalendarDate(moment)));
  // The dates are left out when there are no messages, and zero counts of simulated or unreported
  // ones are not mentioned.
  const remarks = [
    totalMessages > 0 && [...days].join(' – '),
    segmentsText(totalSegments),
    simulated > 0 && lang(`${simulated} simulated`, `${simulated} za majaribio`),
    noDeliveryReports > 0 &&
      lang(`${noDeliveryReports} without delivery reports`, `${noDeliveryReports} bila ripoti za uwasilishaji`),
  ];
  return (
    <>
      <KpiStrip compact>
        <KpiCard label={lang('Messages', 'Jumbe')} value={totalMessages} />
        {(['delivered', 'pending', 'failed'] as const).map((state) => (
          <KpiCard key={state} {...looks[state]} value={summary[state]} />
        ))}
      </KpiStrip>
      <Text size="small" tone="neutral">
        {dotted(...remarks)}
      </Text>
    </>
  );
}

/**
 * Only state and text lead to a new summary. The dates were already applied when the history was
 * loaded, so the summary that came with it fits them.
 */
export function MessageList({ history, filters }: { history: SmsHistory; filters: SmsFilters }) {
  const [page, setPage] = useState(1);
  const [size, setSize] = useState<PageSize>(10);
  const messages = filterMessages(history.messages, filters);
  // These are positions in the filtered list, fit for slice: start is included, end is not.
  const { start, end } = pageWindow(messages.length, page, size);
  // The server's summary also counts what lies beyond the messages held, so it stands while nothing is filtered.
  const summary = filters.state || filters.query ? summariseMessages(messages) : history.summary;

  return (
    <>
      <Counters {...summary} />
      {messages.length === 0 && <EmptyState compact>{lang('No messages', 'Hakuna jumbe')}</EmptyState>}
      {messages.slice(start, end).map((message) => (
        <MessageCard key={message.messageId} message={message} />
      ))}
      <div id="vxSmsPager">
        <MessagePager total={messages.length} page={page} size={size} onPage={setPage} onSize={setSize} />
      </div>
    </>
  );
}
