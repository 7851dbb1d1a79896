/*
 * Fetches a quote for the instalment terms on a form and shows it as a card. `useQuote` waits for
 * a pause, asks, and keeps the answer beside the terms it belongs to. `QuoteCard` turns that
 * answer into a skeleton, a failure notice or the figures. The caller stands between them: it
 * passes on `answer` and `retry`, and can tell from `isCurrent` whether the figures still fit the
 * form.
 */
import { useEffect, useState } from 'preact/hooks';
import type { Quote } from '#contract/accounting/instalment-sale.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { failureText, type Result } from '#core/requests/request.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { Facts } from '#ui/display/facts.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { Skeleton } from '#ui/feedback/skeleton.tsx';
import { ScheduleTable } from './schedule-table.tsx';
import { instalmentsText } from './schedule-terms.ts';
import './quote-card.css';

const QUOTE_PAUSE_MS = 350;

interface LatestQuote {
  answer: Result<Quote> | undefined;
  /** False while the answer is to earlier terms. */
  isCurrent: boolean;
  /** Asks again for the same terms. */
  retry: () => void;
}

/** Asks once typing pauses. The answer to terms that have changed since is dropped. */
export function useQuote<Terms>(
  request: Terms | undefined,
  fetchQuote: (terms: Terms) => Promise<Result<Quote>>,
): LatestQuote {
  // Terms are compared as text, so a new object with the same content doesn't start another
  // request.
  const terms = JSON.stringify(request);
  const [latest, setLatest] = useState<{ terms: string; answer: Result<Quote> }>();
  const [attempt, setAttempt] = useState(0);
  useEffect(() => {
    // Without terms the old answer goes too, so that no quote stays beside an incomplete form.
    if (!request) return setLatest(undefined);
    let isCurrent = true;
    const ask = async () => {
      const answer = await fetchQuote(request);
      if (isCurrent) setLatest({ terms, answer });
    };
    const pause = setTimeout(() => void ask(), QUOTE_PAUSE_MS);
    // Terms changed after 200 ms stop the first request before it is sent. Changed after 500 ms,
    // it is already under way, and the flag makes its answer count for nothing. Both steps are
    // needed.
    return () => {
      isCurrent = false;
      clearTimeout(pause);
    };
  }, [terms, attempt]);
  // Clearing the answer brings the skeleton back. The new attempt number makes the effect run
  // again although the terms are the same, after the usual pause.
  const retry = () => {
    setLatest(undefined);
    setAttempt(attempt + 1);
  };
  // An earlier answer stays visible until the next one arrives, with `isCurrent` false. With no
  // request both sides are undefined and `isCurrent` is true, so look at `answer` as well.
  return { answer: latest?.answer, isCurrent: latest?.terms === terms, retry };
}

type Interval = number | null | undefined;

/**
 * The price difference and the contract fee are added as facts when they are not zero.
 */
function Figures({ quote, intervalDays }: { quote: Quote; intervalDays: Interval }) {
  const money = (amount: number) => formatMoney(amount, quote.currency);
  return (
    <>
      <Facts
        layout="rows"
        facts={[
          { label: lang('Cash price', 'Bei ya taslimu'), value: money(quote.cashPrice) },
          { label: lang('Contract price', 'Bei ya mkataba'), value: money(quote.contractPrice) },
          quote.totalCharge && {
            label: lang(
              'Price difference for paying over time (not interest)',
              'Tofauti ya bei kwa kulipa kwa muda (si riba)',
            ),
            value: money(quote.totalCharge),
          },
          { label: lang('Deposit', 'Malipo ya awali'), value: money(quote.depositAmount) },
          quote.processingFee && { label: lang('Contract fee', 'Ada ya mkataba'), value: money(quote.processingFee) },
          { label: lang('Instalments', 'Marejesho'), value: instalmentsText({ ...quote, intervalDays }) },
          {
            label: lang('First → last', 'Kwanza → mwisho'),
            value: `${formatCalendarDate(quote.firstDueDate)} → ${formatCalendarDate(quote.lastDueDate)}`,
          },
          { label: lang('Buyer pays in total', 'Jumla atakayolipa'), value: money(quote.totalPayable), strong: true },
        ]}
      />
      <details>
        <summary>{lang('See the full schedule', 'Ona ratiba yote')}</summary>
        <ScheduleTable of={quote} />
      </details>
    </>
  );
}

interface QuoteCardProps extends Pick<LatestQuote, 'answer' | 'retry'> {
  /** As it was asked for: a quote doesn't repeat it. */
  intervalDays: Interval;
}

export function QuoteCard({ answer, retry, intervalDays }: QuoteCardProps) {
  // Refused terms stay refused until they are changed.
  const isRefused = answer?.ok === false && answer.status >= 400 && answer.status < 500;
  // A 422 gives no button, as the same terms would be refused again; a 503 gives one.
  const again = !isRefused && (
    <Button size="small" onClick={retry}>
      {WORDS.retry()}
    </Button>
  );
  // The three conditions exclude one another, so one state shows at a time.
  return (
    <Card id="csQuote" class="quote-card" title={lang('Quote', 'Makadirio')}>
      {!answer && <Skeleton lines={6} />}
      {answer?.ok === false && (
        <Notice tone="danger" actions={again}>
          {failureText(answer)}
        </Notice>
      )}
      {answer?.ok && <Figures quote={answer.data} intervalDays={intervalDays} />}
    </Card>
  );
}
