/*
 * Condenses the clearing records into four headline figures for the home page and the reports. One
 * module-level computation over four record types feeds the cards, and the home figures are picked
 * from those same cards, so both places agree.
 */
import { TrendingUp } from 'lucide-preact';
import { chargeTotals, ledgerBalance } from '#contract/fleet/clearing/charge-rules.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import type { HomeFigures } from '#shell/page-declaration.ts';
import { vatRate } from '../register/earnings.ts';
import { fromRecords, rowsOf } from '../register/records.ts';
import { isActiveJob } from './jobs/job-rules.ts';

const totals = fromRecords(['clearing_job', 'clearing_package', 'client_ledger_entry', 'clearing_charge'], () => ({
  jobs: String(rowsOf('clearing_job').filter(isActiveJob).length),
  cargo: String(rowsOf('clearing_package').length),
  ledger: formatMoney(ledgerBalance(rowsOf('client_ledger_entry'))),
  margin: formatMoney(chargeTotals(rowsOf('clearing_charge'), rowsOf('clearing_job'), vatRate()).margin),
}));

export function clearingCards() {
  // Before the records are ready the values are undefined, but the cards keep their labels and
  // captions.
  const { jobs, cargo, ledger, margin } = totals.data ?? {};
  return [
    { label: lang('Active jobs', 'Kazi zinazoendelea'), value: jobs, caption: lang('Pipeline', 'Mchakato') },
    { label: lang('Cargo units', 'Mizigo'), value: cargo, caption: lang('Warehouse', 'Ghala') },
    {
      label: lang('Open ledger', 'Deni la wateja'),
      value: ledger,
      caption: lang('Client balance', 'Salio la wateja'),
      tone: 'warning',
    },
    {
      label: lang('Profit preview', 'Makadirio ya faida'),
      value: margin,
      caption: lang('Revenue less expense', 'Mapato kasoro matumizi'),
      tone: 'highlight',
    },
  ] as const;
}

export function figures(): HomeFigures {
  // Taken by position, so the order in clearingCards matters: swapping two cards there would put
  // the wrong figure in the headline. The constant tuple type lets each place keep its own type.
  const [jobs, cargo, ledger, margin] = clearingCards();
  return { headline: ledger, pill: { ...jobs, tone: 'pos', icon: TrendingUp }, ticker: [cargo, margin] };
}
