/*
 * Lists expense claims with a status filter and offers on each row the moves that canMove accepts
 * for that claim. The dialogs and review actions are imported when a button is pressed, not with
 * the screen. Rejection takes a longer path than the others: it reloads the list first and works
 * on the newest copy of the claim.
 */
import { claimMoves, type ExpenseClaim } from '#contract/hr-payroll/expense-claim.ts';
import { lang } from '#core/language.ts';
import { openExternal } from '#core/outside-text/safe-url.ts';
import { useFresh } from '#core/requests/resource.ts';
import { canMove } from '#core/session/rights.ts';
import { claimColumns } from '#features/hr/claim-columns.ts';
import { hrData } from '#features/hr/hr-data.ts';
import { distinctName } from '#features/hr/people.ts';
import { claimStatuses } from '#features/hr/terms.ts';
import { WORDS } from '#ui/common-words.ts';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { byStatus } from '../status-filter.ts';

const claims = hrData.list('GET /hr-payroll/expense-claims', 'expenseClaims?');

/**
 * Dynamic imports keep the form code out of the screen's first load. Repeated calls get the same
 * module back, so pressing a button twice doesn't evaluate it again.
 */
const dialog = () => import('./claim-dialog.tsx');
const review = () => import('./claim-review.tsx');

/** A colleague may have reimbursed it since it was listed, and the dialog tells what leaves the books. */
async function reject(listed: ExpenseClaim): Promise<void> {
  // Loads the review code and the current claims side by side, so the wait is that of the slower
  // one. The reload is asked to be quiet because it only serves this dialog.
  const read = await forDialog(Promise.all([review(), claims.reload({ quietly: true })]));
  // With nothing to open, stop here; the lines below need both results.
  if (!read) return;
  const [{ rejectClaim }, current] = read;
  // False when the reload failed and undefined when the claim is no longer listed. In both cases
  // the next line falls back to the claim as it was shown in the row.
  const claim = current.ok && current.data.find(({ expenseClaimId }) => expenseClaimId === listed.expenseClaimId);
  void rejectClaim(claim || listed);
}

export function View() {
  // The list outlives this component, so useFresh is called on it when the screen is used.
  useFresh(claims);
  return (
    <Screen
      id="tab-expenses"
      title={lang('Expense Claims', 'Madai ya Matumizi')}
      mainAction={{ label: lang('New Claim', 'Dai Jipya'), run: async () => void (await dialog()).openClaimDialog() }}
    >
      <RecordList<ExpenseClaim>
        id="expenseTbody"
        source={claims}
        rowKey={(claim) => claim.expenseClaimId}
        filters={[byStatus('expFilter', claimStatuses.options())]}
        empty={lang('No expense claims yet', 'Bado hakuna madai ya matumizi')}
        columns={[
          textColumn(WORDS.employee(), (claim) => distinctName(claim), {
            strong: true,
            detail: (claim) => claim.claimNumber,
          }),
          ...claimColumns(),
        ]}
        rowActions={(claim) => [
          canMove(claim, claimMoves.approve) && {
            label: WORDS.approve(),
            // Approval opens no form, so the module is awaited directly. Reimbursement and
            // rejection do open one and go through forDialog.
            run: async () => (await review()).approveClaim(claim),
          },
          canMove(claim, claimMoves.reimburse) && {
            label: lang('Reimburse', 'Lipa'),
            // The optional call covers forDialog giving nothing back, in which case no dialog is
            // opened.
            run: async () => void (await forDialog(review()))?.reimburseClaim(claim),
          },
          canMove(claim, claimMoves.reject) && {
            label: WORDS.reject(),
            danger: true,
            // Goes through the local reject, not straight to rejectClaim, so that the dialog's
            // warning rests on the reloaded status.
            run: () => reject(claim),
          },
          Boolean(claim.receiptUrl) && { label: WORDS.receipt(), run: () => openExternal(claim.receiptUrl) },
        ]}
      />
    </Screen>
  );
}
