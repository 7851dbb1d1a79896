/*
 * Opens a drawer that tells a loan's story: one row for where it stands now, followed by its
 * events. The rows are built inside the loader, after the activity has been fetched, and a failed
 * fetch passes through mapResult unchanged.
 */
import type { Loan, LoanEvent, LoanProgress } from '#contract/accounting/loan.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatQuantity } from '#core/money.ts';
import { mapResult } from '#core/requests/request.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { AdDrawer } from '#widgets/activity-drawer/activity-drawer.tsx';
import type { ActivityRow } from '#widgets/activity-drawer/activity-entry.tsx';
import { percentText } from './loan-labels.ts';
import { fetchLoanActivity } from './loan-requests.ts';

/**
 * Partial, because an event may be of a kind not listed here; eventRow then shows a plain dot.
 */
const ICONS: Partial<Record<string, string>> = { drawdown: '🏦', repayment: '💸', overdue: '⚠️', settled: '✅' };

/**
 * Copes with a missing progress, in which case the formatters are given undefined.
 */
function standingRow(progress: LoanProgress | undefined): ActivityRow {
  const [paid, outstanding, toPay] = [progress?.totalPaid, progress?.balanceOutstanding, progress?.remainingToPay].map(
    formatQuantity,
  );
  return {
    icon: '📊',
    name: lang('Where this loan stands', 'Hali ya mkopo huu'),
    meta: percentText(progress?.percentComplete) + lang(' repaid', ' imerejeshwa'),
    note: lang(
      `Paid ${paid} · outstanding ${outstanding} · still to pay ${toPay}`,
      `Imelipwa ${paid} · deni ${outstanding} · bado kulipa ${toPay}`,
    ),
  };
}

function eventRow({ kind, title, at, amount, detail }: LoanEvent): ActivityRow {
  // An amount of 0 or none is passed on as it is, without being formatted.
  const meta = dotted(formatCalendarDate(at), amount && formatQuantity(amount));
  return { icon: ICONS[kind] ?? '•', name: title, meta, note: detail };
}

export function showLoanActivity(loan: Loan): Promise<void> {
  // toReversed makes a new array, so the fetched activity keeps its order. Events that came as A,
  // B, C are listed as C, B, A under the standing row.
  return AdDrawer.openWithLoader(
    { title: loan.providerName, subtitle: lang('Loan activity', 'Matukio ya mkopo') },
    async () =>
      mapResult(await fetchLoanActivity(loan), ({ progress, activity = [] }) => ({
        rows: [standingRow(progress), ...activity.toReversed().map(eventRow)],
      })),
  );
}
