import { Lock, ShieldCheck } from 'lucide-preact';
import { activityCost, expenseAmount } from '#contract/farming/manage/roll-ups.ts';
import type { ApprovalRequest } from '#contract/farming/oversight.ts';
import { inWords } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { joined } from '#core/requests/joined.ts';
import { useFresh } from '#core/requests/resource.ts';
import { formatDateTime } from '#core/time/dates.ts';
import { WORDS } from '#ui/common-words.ts';
import { Badge } from '#ui/display/badge.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { Row, Stack } from '#ui/screen/layout.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { withFarms } from '../manage/open.ts';
import { pendingRequests } from '../oversight/approvals.ts';
import * as approve from '../oversight/approve.ts';
import { changedFields } from '../oversight/changed-fields.ts';
import { mayPay } from '../oversight/rights.ts';
import { farmStore, findRecord } from '../store/farm-store.ts';

const queue = joined([farmStore], pendingRequests);

const APPROVE = {
  paid_activity_edit: approve.approvePaidActivityChange,
  activity_payment_request: approve.approveActivityPaymentRequest,
  expense_payment_request: approve.approveExpensePaymentRequest,
};

/** Told by the cost's own line, or by nothing that an approver could read. */
const UNTOLD_FIELDS = new Set(['totalCost', 'inputCost', 'labourCost', 'workerId', 'date', 'updatedAt']);

const isEdit = ({ type }: ApprovalRequest) => type === 'paid_activity_edit';

function titleOf(request: ApprovalRequest): string {
  if (isEdit(request)) return lang('Paid activity edit', 'Badiliko la shughuli iliyolipwa');
  if (request.entityType !== 'expense')
    return findRecord('activities', request.entityId)?.action || lang('Activity payment', 'Malipo ya shughuli');
  const expense = findRecord('expenses', request.entityId);
  return expense?.description || expense?.category || lang('Manual expense', 'Matumizi');
}

function editInWords({ entityId, before, after }: ApprovalRequest): string {
  const [was, becomes] = [activityCost(before), activityCost(after)].map((cost) => formatMoney(cost));
  const others = Object.entries(changedFields(before, after))
    .filter(([name]) => !UNTOLD_FIELDS.has(name))
    .map(([name, value]) => {
      const field = inWords(name.replaceAll(/[A-Z]/g, '_$&').toLowerCase());
      return !name.endsWith('Id') && (typeof value === 'string' || typeof value === 'number')
        ? `${field}: ${value}`
        : field;
    });
  return [findRecord('activities', entityId)?.action, was !== becomes && `${was} → ${becomes}`, ...others]
    .filter(Boolean)
    .join(' · ');
}

function askedFor(request: ApprovalRequest): string {
  const { entityType, entityId, before } = request;
  if (isEdit(request)) return editInWords(request);
  return entityType === 'expense'
    ? `${WORDS.amount()}: ${formatMoney(expenseAmount(findRecord('expenses', entityId) ?? before))}`
    : `${lang('Cost', 'Gharama')}: ${formatMoney(activityCost(findRecord('activities', entityId) ?? before))}`;
}

function mayApprove(request: ApprovalRequest): boolean {
  const slot = approve.myApprovalSlot();
  return isEdit(request) ? slot !== undefined && !request.approvals[slot] : mayPay();
}

function whoIsNeeded(request: ApprovalRequest): string {
  if (!isEdit(request)) {
    return lang(
      'Only accountant or owner/admin can post payment. Contact them to approve.',
      'Mhasibu au mmiliki/msimamizi pekee hulipa. Wasiliana nao waidhinishe.',
    );
  }
  if (request.approvals.accountant)
    return lang(
      'Needs owner/admin approval. Contact your owner/admin.',
      'Inahitaji idhini ya mmiliki/msimamizi. Wasiliana naye.',
    );
  if (request.approvals.owner_admin)
    return lang('Needs accountant approval. Contact your accountant.', 'Inahitaji idhini ya mhasibu. Wasiliana naye.');
  return lang(
    'Needs accountant AND owner/admin approval. Contact them.',
    'Inahitaji idhini ya mhasibu NA ya mmiliki/msimamizi. Wasiliana nao.',
  );
}

function Slot({ who, given }: { who: string; given: unknown }) {
  return (
    <Badge
      tone={given ? 'success' : 'warning'}
    >{`${who} ${given ? lang('approved', 'tayari') : lang('pending', 'bado')}`}</Badge>
  );
}

function Progress({ request }: { request: ApprovalRequest }) {
  const { accountant, owner_admin: owner } = request.approvals;
  return (
    <Stack gap="tight">
      <Row gap="tight">
        <Slot
          who={isEdit(request) ? lang('Accountant', 'Mhasibu') : lang('Accounting', 'Uhasibu')}
          given={accountant}
        />
        {isEdit(request) && <Slot who={lang('Owner/Admin', 'Mmiliki/Msimamizi')} given={owner} />}
      </Row>
      {!mayApprove(request) && (
        <small class="muted">
          <Lock size={12} aria-hidden="true" /> {whoIsNeeded(request)}
        </small>
      )}
    </Stack>
  );
}

function actionsOn(request: ApprovalRequest) {
  const { id, type, entityType, entityId } = request;
  if (!mayApprove(request)) return [];
  return [
    { label: WORDS.approve(), run: () => withFarms(Promise.resolve(APPROVE[type]), (give) => give(id)) },
    {
      label: lang('History', 'Historia'),
      run: async () =>
        (await import('../oversight/audit-drawer.tsx')).openAuditDrawer(entityType || 'activity', entityId),
    },
  ];
}

export function View() {
  useFresh(farmStore);
  return (
    <Screen
      title={lang('Approvals', 'Idhini')}
      description={lang(
        'Payment requests, and changes to activities that are already paid.',
        'Maombi ya malipo, na mabadiliko ya shughuli zilizokwisha lipwa.',
      )}
    >
      <RecordList<ApprovalRequest>
        source={queue}
        rowKey={({ id }) => id}
        columns={[
          textColumn(lang('Request', 'Ombi'), titleOf, {
            strong: true,
            detail: ({ requestedByName, requestedByRole, requestedAt }) =>
              `${requestedByName || requestedByRole || 'system'} • ${formatDateTime(requestedAt)}`,
          }),
          textColumn(lang('Details', 'Maelezo'), askedFor, { phone: 'wide' }),
          { header: WORDS.status(), cell: (request) => <Progress request={request} />, phone: 'wide' },
        ]}
        rowActions={actionsOn}
        empty={
          <EmptyState icon={ShieldCheck}>
            {lang('Nothing is waiting for approval.', 'Hakuna kinachosubiri idhini.')}
          </EmptyState>
        }
      />
    </Screen>
  );
}
