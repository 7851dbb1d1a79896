/*
 * Shows the borrower's home screen: a notice while identity checks are pending, the key figures, a
 * card for each loan still owed, and an offer to apply when nothing is owed. Figures come from
 * ownDashboard and loan cards from ownLoans, so either part can appear before the other. The
 * client's status and the onApply callback decide whether the offer is made.
 */
import { CalendarClock, FilePlus2, HandCoins, Receipt, Wallet } from 'lucide-preact';
import { calendarDay, today } from '#contract/calendar-day.ts';
import type { Borrower, BorrowerDashboard } from '#contract/microfinance/portal/borrower-portal.ts';
import { scoreTone } from '#contract/microfinance/reports/credit-report.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { useFresh } from '#core/requests/resource.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { Card, Tile } from '#ui/display/card.tsx';
import { Facts } from '#ui/display/facts.tsx';
import { KpiCard, KpiStrip } from '#ui/display/kpi-card.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { Stack } from '#ui/screen/layout.tsx';
import { CREDIT_WORDS } from '../credit-standing.tsx';
import { statusLook } from '../terms.ts';
import { ownDashboard, ownLoans } from './borrower-data.ts';
import { BORROWER_WORDS } from './borrower-words.ts';
import { LoanCard } from './loan-cards.tsx';

/**
 * A next payment amount of 0 or none leaves that card without a value instead of showing a zero
 * sum. The on-time rate differs: only null or undefined turns into a dash, so a rate of 0 reads
 * "0%".
 */
function Figures(figures: BorrowerDashboard) {
  const { nextPaymentAmount, nextPaymentDate, creditScore, onTimeRate } = figures;
  // Whole days are compared, so a payment due today is not late yet and turns late tomorrow. The
  // Boolean check keeps a missing date from counting as late.
  const isLate = Boolean(nextPaymentDate) && calendarDay(nextPaymentDate) < today();
  return (
    <Stack>
      <KpiStrip>
        <KpiCard
          id="kpi-next-amount"
          label={BORROWER_WORDS.nextPayment()}
          icon={CalendarClock}
          tone={isLate ? 'danger' : 'info'}
          value={nextPaymentAmount ? formatMoney(nextPaymentAmount) : undefined}
          caption={dotted(isLate && statusLook('overdue').label, formatCalendarDate(nextPaymentDate))}
        />
        <KpiCard
          id="kpi-outstanding"
          label={BORROWER_WORDS.outstanding()}
          icon={Wallet}
          tone="warning"
          value={formatMoney(figures.outstandingBalance)}
        />
        <KpiCard
          id="kpi-borrowed"
          label={lang('Total borrowed', 'Jumla iliyokopwa')}
          icon={HandCoins}
          value={formatMoney(figures.totalBorrowed)}
        />
        <KpiCard
          id="kpi-repaid"
          label={lang('Total repaid', 'Jumla iliyolipwa')}
          icon={Receipt}
          tone="success"
          value={formatMoney(figures.totalRepaid)}
        />
      </KpiStrip>
      <Card>
        <Facts
          facts={[
            { label: CREDIT_WORDS.activeLoans(), value: figures.activeLoans, strong: true },
            { label: lang('Completed loans', 'Mikopo iliyokamilika'), value: figures.completedLoans, strong: true },
            { label: CREDIT_WORDS.onTimeRate(), value: onTimeRate == null ? '—' : `${onTimeRate}%`, strong: true },
            {
              label: CREDIT_WORDS.score(),
              value: creditScore,
              strong: true,
              tone: creditScore == null ? undefined : scoreTone(creditScore),
            },
          ]}
        />
      </Card>
    </Stack>
  );
}

/**
 * The offer to apply needs all three: an onApply callback, a loaded list with nothing owed, and a
 * client who is not awaiting KYC.
 */
export function Dashboard({ client, onApply }: { client: Borrower; onApply?: () => void }) {
  useFresh(ownDashboard);
  useFresh(ownLoans);
  const awaitsKyc = client.status === 'pending_kyc';
  // The comparison binds tighter than ??, so a known balance decides alone and the status only
  // stands in for a missing one. A balance of 0 drops the loan even if its status is 'active', 500
  // keeps it, and no balance keeps it unless the status is 'completed'. While no loans are held,
  // owed is undefined, which draws neither cards nor the offer, because undefined is not a length
  // of 0.
  const owed = ownLoans.data?.filter(({ outstandingBalance, status }) => outstandingBalance ?? status !== 'completed');
  return (
    <>
      {awaitsKyc && (
        <Notice>
          {lang(
            'Your lender is checking your details. You can apply for a loan once they are approved.',
            'Taasisi inakagua taarifa zako. Utaweza kuomba mkopo zikiidhinishwa.',
          )}
        </Notice>
      )}
      <Loaded resource={ownDashboard}>{(figures) => <Figures {...figures} />}</Loaded>
      {owed?.map((loan) => (
        <LoanCard key={loan.loanId} loan={loan} />
      ))}
      {onApply && owed?.length === 0 && !awaitsKyc && (
        <Tile
          icon={FilePlus2}
          title={lang('Apply for a loan', 'Omba mkopo')}
          description={lang('You owe nothing at the moment.', 'Huna deni kwa sasa.')}
          onClick={onApply}
        />
      )}
    </>
  );
}
