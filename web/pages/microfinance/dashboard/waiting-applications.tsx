import type { LoanApplication } from '#contract/microfinance/application.ts';
import { lang } from '#core/language.ts';
import { approvalLevels, statusLook } from '#features/microfinance/terms.ts';
import { Button } from '#ui/button.tsx';
import { Card } from '#ui/card.tsx';
import { WORDS } from '#ui/common-words.ts';
import { amountColumn, badgeColumn, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { Table } from '#ui/table/table.tsx';
import { mayOpen } from '../access.ts';
import { LOAN_WORDS } from '../loans/loan-words.ts';
import { mfOpenLoansTab } from '../loans/loans-tab.ts';
import { branchName, clientName, productName } from '../names.ts';

const MOST_APPROVED = 10;

function whoColumns() {
  return [
    textColumn<LoanApplication>(LOAN_WORDS.number(), (one) => one.applicationNumber, { strong: true, nowrap: true }),
    textColumn<LoanApplication>(LOAN_WORDS.client(), clientName, { phone: 'title' }),
  ];
}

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
      />
    </Card>
  );
}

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
      />
    </Card>
  );
}
