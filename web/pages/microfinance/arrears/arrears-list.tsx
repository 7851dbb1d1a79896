/*
 * Shows the loans in arrears under three risk figures for the whole portfolio, and lets staff act
 * on a loan. The figures and the table come from separate requests, so each loads on its own. A
 * row opens the loan; its menu can also update its arrears or open a collection case, both only
 * with the follow_arrears right. Updating can charge a penalty or write the loan off, so possible
 * losses are worked out and confirmed before the request is sent.
 */
import { today } from '#contract/calendar-day.ts';
import type { Loan } from '#contract/microfinance/loans/loan.ts';
import { formatPhone } from '#contract/phone-number.ts';
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { failureText, succeed } from '#core/requests/request.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { KpiStrip, LoadedKpi } from '#ui/display/kpi-card.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { vxConfirm } from '#ui/overlay/questions.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { amountColumn, badgeColumn, numberColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { mfCan } from '../access.ts';
import { errorAndReason, lendingData } from '../lending-data.ts';
import { LOAN_WORDS, parBuckets, percent } from '../loans/loan-words.ts';
import { lossesOn } from '../loans/write-offs.ts';
import { clientName, clientNumbers, clientsById } from '../names.ts';

/**
 * The dialog's module is imported on first use, which keeps it out of this screen's own code. When
 * forDialog yields nothing, the optional call does nothing.
 */
const viewLoan = async ({ loanId }: Loan) => (await forDialog(import('../loans/loan-detail.tsx')))?.viewLoan(loanId);

/**
 * Takes the whole loan, unlike viewLoan, which passes on just the id. The void drops what
 * openNewCase returns.
 */
const openCase = async (loan: Loan) =>
  void (await forDialog(import('../collections/case-dialogs.tsx')))?.openNewCase(loan);

/**
 * Runs in a fixed order: find the losses, ask, then send. A failed check or a refused question
 * ends it before anything changes on the server.
 */
async function updateArrears(loan: Loan) {
  // lossesOn expects a function that reads loans, so this one loan is wrapped as a read that has
  // already succeeded.
  const lost = await lossesOn(today(), () => Promise.resolve(succeed([loan])));
  if (!lost.ok) return toast(failureText(lost, errorAndReason()), 'error');
  const updatePar = lang('Update PAR', 'Sasisha PAR');
  // The text in lost.data is the question itself. When it is empty there is nothing to lose, and
  // the update goes ahead unasked.
  if (lost.data && !(await vxConfirm(lost.data, { okText: updatePar, danger: true }))) return;
  await runRequest({
    request: () => lendingData.call('POST /mf/loans/:loanId/update-arrears', { params: loan }),
    failure: errorAndReason(),
    success({ penaltyCharged, writtenOff }) {
      // Tested first because a write-off matters more than a penalty: when both come back, only
      // the write-off is told.
      if (writtenOff)
        return lang('The loan was written off, as the policy sets.', 'Mkopo umefutwa kwa mujibu wa sera.');
      const penalty = formatMoney(penaltyCharged);
      // A charge of 0 gets its own message, so that the member doesn't read of a penalty of
      // nothing.
      return penaltyCharged > 0
        ? lang(`PAR updated. Penalty charged: ${penalty}`, `PAR imesasishwa. Faini iliyotozwa: ${penalty}`)
        : lang('PAR updated. No new penalty.', 'PAR imesasishwa. Hakuna faini mpya.');
    },
  });
}

function RiskFigures() {
  // One read feeds all three cards, so their figures belong to the same day and the same answer.
  const risk = lendingData.useResource('GET /mf/portfolio', { query: { asOfDate: today() } });
  // Builds the caption from the number of days, so the 30-day and 90-day cards differ only in that
  // number.
  const lateAfter = (days: number) =>
    lang(`Of the portfolio, over ${counted(days, 'day')} late`, `Ya mikopo yote, imechelewa zaidi ya siku ${days}`);
  return (
    <KpiStrip>
      <LoadedKpi
        id="arr-par30"
        label="PAR 30"
        tone="warning"
        caption={lateAfter(30)}
        resource={risk}
        figures={({ par30Ratio }) => ({ value: percent(par30Ratio) })}
      />
      <LoadedKpi
        id="arr-par90"
        label="PAR 90"
        tone="danger"
        caption={lateAfter(90)}
        resource={risk}
        figures={({ par90Ratio }) => ({ value: percent(par90Ratio) })}
      />
      <LoadedKpi
        id="arr-provision"
        label={lang('Required provision', 'Tengo linalohitajika')}
        tone="info"
        caption={lang('For losses on all live loans', 'Kwa hasara za mikopo yote hai')}
        resource={risk}
        figures={({ requiredProvision }) => ({ value: formatMoney(requiredProvision) })}
      />
    </KpiStrip>
  );
}

/**
 * The provision column multiplies the stored fraction by 100 and rounds it before percent formats
 * it: 0.25 is shown from 25.
 */
export function View() {
  const late = lendingData.useList('GET /mf/loans', 'loans?', { query: { status: 'arrears' } });
  const people = clientsById.value;
  // The const assertion keeps the literal type; a plain string would not fit a column's tone.
  const danger = () => 'danger' as const;
  return (
    <Screen title={lang('Arrears (PAR)', 'Madeni (PAR)')}>
      <RiskFigures />
      <RecordList<Loan>
        id="arrears-table"
        source={late}
        rowKey={({ loanId }) => loanId}
        columns={[
          textColumn(LOAN_WORDS.number(), (loan) => loan.loanNumber, { strong: true, nowrap: true, phone: 'hidden' }),
          textColumn<Loan>(LOAN_WORDS.client(), clientName, {
            phone: 'title',
            // Falls back to the phone number held on the loan when the client is not in the map or
            // has no numbers to show.
            detail: (loan) => clientNumbers(people.get(loan.clientId)) || formatPhone(loan.clientPhone),
          }),
          amountColumn(LOAN_WORDS.principal(), (loan) => loan.principalAmount),
          amountColumn(lang('Late principal', 'Mtaji uliochelewa'), (loan) => loan.arrearsPrincipal, {
            tone: danger,
            total: true,
          }),
          numberColumn(lang('Days', 'Siku'), (loan) => loan.daysInArrears, { tone: danger, strong: true }),
          badgeColumn('PAR', (loan) => parBuckets.look(loan.parBucket)),
          numberColumn(lang('Provision', 'Tengo'), (loan) => Math.round(loan.provisionRate * 100), {
            format: percent,
          }),
        ]}
        onRowClick={viewLoan}
        rowActions={(loan) => [
          mfCan('follow_arrears') && { label: lang('Update PAR', 'Sasisha PAR'), run: () => updateArrears(loan) },
          { label: WORDS.view(), run: () => viewLoan(loan) },
          mfCan('follow_arrears') && { label: lang('Open a case', 'Fungua kesi'), run: () => openCase(loan) },
        ]}
        empty={lang('No loan is in arrears.', 'Hakuna mkopo wenye deni.')}
      />
    </Screen>
  );
}
