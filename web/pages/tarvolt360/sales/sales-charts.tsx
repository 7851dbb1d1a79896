/*
 * Two chart cards whose bars are worked out inside `WithRecords`, when it calls its content.
 */
import { lastSixMonths, today } from '#contract/calendar-day.ts';
import { lang } from '#core/language.ts';
import { formatMonth } from '#core/time/dates.ts';
import { Card } from '#ui/display/card.tsx';
import { Bars } from '../register/panels.tsx';
import { rowsOf } from '../register/records.ts';
import { WithRecords } from '../register/register-list.tsx';
import { arrearsIn, collectedIn } from './sales-figures.ts';

/**
 * The keys are compared exactly with a contract's `agingBucket`, and their order is the order of
 * the bars.
 */
const AGING = { '1_30': '1–30', '31_60': '31–60', '61_90': '61–90', '90_plus': '90+' };

export function ArrearsAging() {
  // Only live contracts add to a bar; a bucket without any shows 0.
  const rows = () =>
    Object.entries(AGING).map(([bucket, days]) => ({
      label: lang(`${days} days`, `Siku ${days}`),
      amount: arrearsIn(rowsOf('sales_agreement'), bucket),
    }));
  return (
    <Card title={lang('Arrears aging', 'Umri wa malimbikizo')}>
      <WithRecords types={['sales_agreement']}>{() => <Bars money rows={rows()} />}</WithRecords>
    </Card>
  );
}

export function CollectedByMonth() {
  // The month is matched as the start of the payment date: 2025-03-01 is cut to 2025-03, which
  // takes in 2025-03-14. Money moved from a cancelled contract is not counted again.
  const rows = () =>
    lastSixMonths(today()).map((first) => ({
      label: formatMonth(first),
      amount: collectedIn(rowsOf('sales_payment'), first.slice(0, 7)),
    }));
  return (
    <Card title={lang('Collected — last 6 months', 'Makusanyo — miezi 6 iliyopita')}>
      <WithRecords types={['sales_payment']}>{() => <Bars money rows={rows()} />}</WithRecords>
    </Card>
  );
}
