/*
 * Draws the dashboard's two queues of applications: those approved and awaiting payout, and those
 * still awaiting a decision. Both tables share their first two columns and open the application
 * when a row is clicked. Their row actions hand the application to a step from the applications
 * folder, imported when pressed, and appear only with the matching permission.
 */
import type { LoanApplication } from '#contract/microfinance/applications/application.ts';
import { lang } from '#core/language.ts';
import { approvalLevels, statusLook } from '#features/microfinance/terms.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { amountColumn, badgeColumn, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { Table } from '#ui/table/table.tsx';
import { mayOpen, mfCan } from '../access.ts';
import { LOAN_WORDS } from '../loans/loan-words.ts';
import { mfOpenLoansTab } from '../loans/loans-tab.ts';
import { branchName, clientName, productName } from '../names.ts';

/**
 * Limits the rows of the approved table; the pending table has no such limit.
 */
const MOST_APPROVED = 10;

type Step = 'appraiseApp' | 'approveApp' | 'disburseApp';

/**
 * Takes the step first and returns the handler for it. The step is used as the name of an export
 * in the imported module, so the names in `Step` must match its exports.
 */
const take = (step: Step) => async (application: LoanApplication) =>
  void (await import('../applications/next-steps.ts'))[step](application);

/**
 * Does nothing when `forDialog` gives no module.
 */
const viewApplication = async (application: LoanApplication) =>
  (await forDialog(import('../applications/application-view.tsx')))?.viewApplication(application);

/**
 * A function and not a constant, so the column headings are worded anew in the current language at
 * each render.
 */
function whoColumns() {
  return [
    textColumn<LoanApplication>(LOAN_WORDS.number(), (one) => one.applicationNumber, { strong: true, nowrap: true }),
    textColumn<LoanApplication>(LOAN_WORDS.client(), clientName, { phone: 'title' }),
  ];
}

/**
 * With 14 approved applications the table shows the first ten and the link reads "See all 14 →".
 * With exactly ten there is no link, nor is there one for a user who may not open the loans
 * section. The order is the one received, so whatever comes first in the data is what stays
 * visible.
 */
export function ApprovedCard({ approved }: { approved: LoanApplication[] }) {
  const title = lang('Waiting for disbursement', 'Zinasubiri kutolewa');
  const seeAll = approved.length > MOST_APPROVED && mayOpen('loans') && (
    <Button variant="link" onClick={() => mfOpenLoansTab('approved')}>
      {`${lang('See all', 'Ona zote')} ${approved.length} →`}
    </Button>
  );
  return (
    <Card id="dash-approved-card" title={title} actions={seeAll} flush>
      <Table<LoanApplication>
        label={title}
        rows={approved.slice(0, MOST_APPROVED)}
        cards
        empty={lang('Nothing waiting for disbursement', 'Hakuna inayosubiri kutolewa')}
        columns={[
          ...whoColumns(),
          textColumn(WORDS.branch(), (one) => branchName(one.branchId)),
          amountColumn(lang('Amount approved', 'Kiasi'), (one) => one.requestedAmount),
          dateColumn(lang('Approved', 'Iliidhinishwa'), (one) => one.approvedAt),
        ]}
        onRowClick={viewApplication}
        rowActions={(one) => [
          mfCan('disburse_loan') && { label: lang('Disburse', 'Toa mkopo'), run: () => take('disburseApp')(one) },
        ]}
      />
    </Card>
  );
}

/**
 * Picks one action for a pending application by its status: approval once it is appraised or under
 * review, appraisal in any other status.
 */
function nextStep(application: LoanApplication) {
  if (application.status === 'appraised' || application.status === 'under_review') {
    // Returns `false` without the permission and does not fall through to appraisal, so an
    // appraised application offers no step to someone who can only appraise.
    return mfCan('approve_loan') && { label: WORDS.approve(), run: () => take('approveApp')(application) };
  }
  return mfCan('appraise_loan') && { label: lang('Appraise', 'Tathmini'), run: () => take('appraiseApp')(application) };
}

/**
 * Shows every pending application it is given, each with the single step from `nextStep`. An
 * application without a required approval level is shown at the branch manager's level.
 */
export function PendingCard({ pending }: { pending: LoanApplication[] }) {
  const title = lang('Waiting for a decision', 'Zinasubiri uamuzi');
  return (
    <Card id="dash-pending-card" title={title} flush>
      <Table<LoanApplication>
        label={title}
        rows={pending}
        cards
        empty={lang('No application is waiting for a decision', 'Hakuna ombi linalosubiri uamuzi')}
        columns={[
          ...whoColumns(),
          textColumn(WORDS.product(), productName),
          amountColumn(WORDS.amount(), (one) => one.requestedAmount),
          badgeColumn(lang('Approval Level', 'Ngazi ya Idhini'), (one) =>
            approvalLevels.look(one.requiredApprovalLevel ?? 'branch_manager'),
          ),
          badgeColumn(WORDS.status(), (one) => statusLook(one.status)),
        ]}
        onRowClick={viewApplication}
        rowActions={(one) => [nextStep(one)]}
      />
    </Card>
  );
}
