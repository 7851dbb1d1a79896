/*
 * Draws the loans screen: a summary sentence, then a grid with one card per loan, or an empty
 * state when the list has no rows. Both the sentence and the cards read the shared loanRegister
 * resource, and Loaded stands between that resource and the grid. A card derives its next
 * instalment and its badge from the schedule and progress delivered beside the loan. Clicking its
 * opener imports the detail dialog on demand, and the main action runs the navigation action
 * openNewLoan.
 */
import { Landmark } from 'lucide-preact';
import type { LoanRegister } from '#contract/accounting/loan.ts';
import { lang } from '#core/language.ts';
import { formatMoney, formatRate } from '#core/money.ts';
import { runPageAction } from '#core/page-navigation.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { Badge } from '#ui/display/badge.tsx';
import { Card } from '#ui/display/card.tsx';
import { Facts } from '#ui/display/facts.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Progress } from '#ui/feedback/progress.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { Grid } from '#ui/screen/layout.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { loanStatuses, percentText } from './loan-labels.ts';
import { loanRegister } from './loan-requests.ts';
import './loan-register.css';

/**
 * Falls back to the introductory sentence both before the data has arrived and when no loan is
 * active, so a register holding only settled loans shows no totals.
 */
function summaryLine(summary: LoanRegister['summary']): string {
  if (!summary?.activeCount) {
    return lang(
      'Money the business has borrowed — what it really costs, what is left, and what is due next.',
      'Fedha ambazo biashara imekopa — gharama yake halisi, kilichobaki, na kinachofuata kulipwa.',
    );
  }
  // No currency is passed for the totals, unlike the amounts on a card, which are formatted in the
  // loan's own currency.
  const [borrowed, repaid] = [formatMoney(summary.totalPrincipal), formatMoney(summary.totalRepaid)];
  return lang(
    `${summary.activeCount} active · borrowed ${borrowed} · repaid ${repaid}`,
    `${summary.activeCount} inaendelea · imekopwa ${borrowed} · imerejeshwa ${repaid}`,
  );
}

function LoanCard({ loan, schedule, progress }: LoanRegister['loans'][number]) {
  const money = (amount: number) => formatMoney(amount, loan.currencyCode);
  // The count of paid periods doubles as a zero-based index: with 3 paid, rows[3] is the fourth
  // instalment, the first one unpaid. This needs the rows in period order. Once every instalment
  // is paid the index runs past the end, next is undefined and the fact gets no value.
  const next = schedule?.rows[progress?.periodsPaid ?? 0];
  // Overdue is no stored status. It is derived from progress and takes precedence, so an active
  // loan with one overdue period shows as overdue. A status without a vocabulary entry falls back
  // to its raw code in the badge.
  const status = progress?.overduePeriods
    ? { label: lang('Overdue', 'Umechelewa'), tone: 'danger' as const }
    : loanStatuses.look(loan.status);

  return (
    <Card
      class="loan-card"
      icon={Landmark}
      title={loan.providerName}
      description={loan.purpose || loan.reference}
      actions={<Badge tone={status?.tone}>{status?.label ?? loan.status}</Badge>}
    >
      <Facts
        layout="rows"
        facts={[
          {
            label: lang('Borrowed', 'Kilichokopwa'),
            value: `${money(loan.principal)} · ${formatRate(loan.annualRate)}`,
          },
          {
            label: lang('Next due', 'Rejesho lijalo'),
            value: next && `${money(next.total)} · ${formatCalendarDate(next.dueDate)}`,
          },
          { label: lang('Outstanding', 'Deni'), value: progress && money(progress.balanceOutstanding), strong: true },
        ]}
      />
      {progress && (
        <Progress
          label={lang('Repaid', 'Imerejeshwa')}
          value={progress.percentComplete}
          detail={percentText(progress.percentComplete)}
        />
      )}
      <button
        type="button"
        class="loan-card-opener"
        aria-label={lang(`Open ${loan.providerName}`, `Fungua ${loan.providerName}`)}
        onClick={async () => void (await forDialog(import('./loan-detail.tsx')))?.showLoan(loan)}
      />
    </Card>
  );
}

/**
 * Until the register has loaded, data is undefined and the description is the introductory
 * sentence, so the heading never waits for the request.
 */
export function View() {
  return (
    <Screen
      id="tab-loans"
      title={lang('Loans & Borrowings', 'Mikopo')}
      description={summaryLine(loanRegister.data?.summary)}
      mainAction={{ label: lang('New Loan', 'Mkopo Mpya'), run: () => runPageAction('openNewLoan') }}
    >
      <Loaded resource={loanRegister} failed={lang('Could not load the loans.', 'Imeshindwa kupakia mikopo.')}>
        {({ loans }) =>
          loans.length === 0 ? (
            <EmptyState icon={Landmark} title={lang('No loans recorded yet.', 'Bado hakuna mkopo uliorekodiwa.')}>
              {lang(
                'Add one to see its true cost, its schedule and what is still owed.',
                'Ongeza mmoja uone gharama yake halisi, ratiba yake na kinachodaiwa.',
              )}
            </EmptyState>
          ) : (
            <Grid id="loansRoot">
              {loans.map((row) => (
                <LoanCard key={row.loan.loanId} {...row} />
              ))}
            </Grid>
          )
        }
      </Loaded>
    </Screen>
  );
}
