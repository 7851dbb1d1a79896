/*
 * Draws four figures above the invoice table: total, fiscalized, pending and failed. All are
 * worked out from the one `fiscalCounts` resource, so they describe the same set of invoices. The
 * total counts every row loaded, whereas the other three go through `inState`, which leaves out
 * invoices from earlier books; the three may therefore add up to less than the total.
 */
import { CircleAlert, CircleCheck, Clock, FileText } from 'lucide-preact';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { isFromEarlierBooks } from '#contract/accounting/fiscal-state.ts';
import { today } from '#contract/calendar-day.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatNumber } from '#core/money.ts';
import { KpiStrip, LoadedKpi } from '#ui/display/kpi-card.tsx';
import { complianceRate, countOf, inState, runningCounts } from './fiscal-status.ts';
import { fiscalCounts } from './invoice-data.ts';

/**
 * The value goes through `countOf` because one row may stand for several invoices. The series
 * counts the same invoices by issue date, not by when they reached their state. One without a date
 * is in the value but not in the series, so the last point can be lower than the value.
 */
function countFigure(invoices: ReturnType<typeof inState>, caption: string) {
  return { value: formatNumber(countOf(invoices)), series: runningCounts(invoices, today()), caption };
}

/**
 * With 3 prepared and 5 not, this reads "3 prepared, 5 not prepared"; with none prepared the first
 * part is dropped.
 */
function pendingCaption(invoices: AccountingDocument[]): string {
  const prepared = countOf(inState(invoices, 'prepared'));
  const first = formatNumber(prepared);
  const rest = formatNumber(countOf(inState(invoices, 'not_prepared')));
  const lead = prepared > 0 ? lang(`${first} prepared, `, `${first} zimeandaliwa, `) : '';
  return lead + lang(`${rest} not prepared`, `${rest} hazijaandaliwa`);
}

/** With how many paid invoices the rate leaves out, since they had their receipts before. */
function rateCaption(all: AccountingDocument[]): string {
  // Invoices from earlier books are counted here because the rate itself skips them. The second
  // part of the caption is left out when there are none.
  const earlier = formatNumber(countOf(all.filter(isFromEarlierBooks)));
  return dotted(
    complianceRate(all) + lang(' compliance rate, paid invoices', ' ya uzingatiaji, ankara zilizolipwa'),
    earlier !== '0' && lang(`${earlier} from earlier books`, `${earlier} za vitabu vya awali`),
  );
}

export function InvoiceFigures() {
  return (
    <KpiStrip>
      <LoadedKpi
        id="kpi-total-inv"
        label={lang('Total invoices', 'Jumla ya ankara')}
        icon={FileText}
        resource={fiscalCounts}
        figures={(all) => countFigure(all, lang('From accounting module', 'Kutoka moduli ya uhasibu'))}
      />
      <LoadedKpi
        id="kpi-fiscalized"
        label={lang('Fiscalized', 'Zenye risiti')}
        icon={CircleCheck}
        tone="success"
        resource={fiscalCounts}
        figures={(all) => countFigure(inState(all, 'submitted'), rateCaption(all))}
      />
      <LoadedKpi
        id="kpi-pending"
        label={lang('Pending', 'Zinasubiri')}
        icon={Clock}
        tone="warning"
        resource={fiscalCounts}
        figures={(all) => countFigure(inState(all, 'prepared', 'not_prepared'), pendingCaption(all))}
      />
      <LoadedKpi
        id="kpi-failed"
        label={lang('Failed', 'Zilizoshindwa')}
        icon={CircleAlert}
        tone="danger"
        resource={fiscalCounts}
        figures={(all) => {
          const failed = inState(all, 'failed');
          // The empty case is tested first, since having no invoices at all also means having no
          // failed ones, and the caption would otherwise say that all is clear.
          if (all.length === 0) return countFigure(failed, lang('No invoices yet', 'Bado hakuna ankara'));
          const attention = lang('Requires attention', 'Zinahitaji kushughulikiwa');
          return countFigure(failed, failed.length > 0 ? attention : lang('All clear', 'Hakuna tatizo'));
        }}
      />
    </KpiStrip>
  );
}
