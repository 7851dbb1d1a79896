/*
 * Lists the requests that wait for approval and lets a member who may approve one do so. Two kinds
 * ask for a payment and need one approval by somebody who may pay; the third, an edit to a paid
 * activity, has a slot for the accountant and one for the owner or administrator. The rules on who
 * may act feed both the row's actions and the hint on who is still needed, so the two agree.
 * Records are looked up in the farm store for titles and amounts, with the request's own copy as a
 * fallback for amounts.
 */
import { Lock, ShieldCheck } from 'lucide-preact';
import { activityCost, expenseAmount } from '#contract/farming/manage/roll-ups.ts';
import type { ApprovalRequest } from '#contract/farming/oversight.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { joined } from '#core/requests/joined.ts';
import { useFresh } from '#core/requests/resource.ts';
import { formatCalendarDate, formatDateTime } from '#core/time/dates.ts';
import { costKindLabel } from '#features/financial-data/cost-kinds.ts';
import { WORDS } from '#ui/common-words.ts';
import { Badge } from '#ui/display/badge.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { Row, Stack } from '#ui/screen/layout.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { withFarms } from '../manage/open.ts';
import { activityStatuses, FARM_WORDS } from '../manage/terms.ts';
import { pendingRequests } from '../oversight/approvals.ts';
import * as approve from '../oversight/approve.ts';
import { changedFields } from '../oversight/changed-fields.ts';
import { mayPay } from '../oversight/rights.ts';
import { paymentMethods } from '../scheme/scheme-terms.ts';
import { farmStore, findRecord } from '../store/farm-store.ts';

/**
 * Built once for the module and derived from the farm store, so the list reads the requests as a
 * source of its own.
 */
const queue = joined([farmStore], pendingRequests);

/**
 * Keyed by request type, which `actionsOn` uses to pick the call. A new type needs an entry here,
 * or its Approve button has nothing to run.
 */
const APPROVE = {
  paid_activity_edit: approve.approvePaidActivityChange,
  activity_payment_request: approve.approveActivityPaymentRequest,
  expense_payment_request: approve.approveExpensePaymentRequest,
};

/** What an edit may change, as an approver reads it. The cost has a line of its own. */
const EDITED_FIELDS = new Map<string, { label: () => string; shown?: (value: string) => string }>(
  Object.entries({
    action: { label: FARM_WORDS.activity },
    kind: { label: FARM_WORDS.kind, shown: costKindLabel },
    activityDate: { label: WORDS.date, shown: formatCalendarDate },
    day: { label: () => lang('Day from planting', 'Siku tangu kupanda') },
    farmId: { label: FARM_WORDS.farm, shown: (id) => findRecord('farms', id)?.name ?? id },
    plotId: { label: FARM_WORDS.plot, shown: (id) => findRecord('plots', id)?.name ?? id },
    subPlotId: { label: FARM_WORDS.subplot, shown: (id) => findRecord('subPlots', id)?.name ?? id },
    input: { label: FARM_WORDS.input },
    qty: { label: WORDS.quantity },
    unitQty: { label: FARM_WORDS.unit },
    workerName: { label: FARM_WORDS.worker },
    paidBy: { label: FARM_WORDS.paymentMethod, shown: paymentMethods.label },
    status: { label: WORDS.status, shown: activityStatuses.label },
    images: { label: () => lang('Photos', 'Picha') },
  }),
);

const isEdit = ({ type }: ApprovalRequest) => type === 'paid_activity_edit';

/**
 * The edit is told by its type before `entityType` is looked at. The other titles end in a fixed
 * text, since the record may not be found or may have no words of its own.
 */
function titleOf(request: ApprovalRequest): string {
  if (isEdit(request)) return lang('Paid activity edit', 'Badiliko la shughuli iliyolipwa');
  if (request.entityType !== 'expense')
    return findRecord('activities', request.entityId)?.action || lang('Activity payment', 'Malipo ya shughuli');
  const expense = findRecord('expenses', request.entityId);
  return (
    expense?.description || (expense?.category && costKindLabel(expense.category)) || lang('Manual expense', 'Matumizi')
  );
}

/**
 * An edit that moves the cost from 40,000 to 55,000 and the day to 14 reads as the activity's
 * name, `40,000 → 55,000` in the money format, and `Day from planting: 14`, with dots between. For
 * the other fields only the new value is shown.
 */
function editInWords({ entityId, before, after }: ApprovalRequest): string {
  // The costs are compared as formatted text, so a difference too small to be printed adds no
  // line.
  const [was, becomes] = [activityCost(before), activityCost(after)].map((cost) => formatMoney(cost));
  const others = Object.entries(changedFields(before, after)).map(([name, value]) => {
    const field = EDITED_FIELDS.get(name);
    // A list such as the photos, or a field that was taken away, has no text here and shows by its
    // label alone. A zero becomes the text `0`, which is not empty, and is therefore still shown.
    const text = typeof value === 'string' || typeof value === 'number' ? String(value) : '';
    // A field missing from `EDITED_FIELDS` gives `undefined` and is filtered out below. This keeps
    // technical fields, and those that only make up the cost, from the approver.
    return field && [field.label(), text && (field.shown?.(text) ?? text)].filter(Boolean).join(': ');
  });
  return [findRecord('activities', entityId)?.action, was !== becomes && `${was} → ${becomes}`, ...others]
    .filter(Boolean)
    .join(' · ');
}

function askedFor(request: ApprovalRequest): string {
  const { entityType, entityId, before } = request;
  if (isEdit(request)) return editInWords(request);
  // The present record comes first, so the amount follows changes made after the request. The copy
  // in `before` serves only when the record is not found.
  return entityType === 'expense'
    ? `${WORDS.amount()}: ${formatMoney(expenseAmount(findRecord('expenses', entityId) ?? before))}`
    : `${lang('Cost', 'Gharama')}: ${formatMoney(activityCost(findRecord('activities', entityId) ?? before))}`;
}

/**
 * For an edit the member needs a slot that is still empty, so an accountant who has approved can't
 * do so again while the owner still can. A payment has no such slots to check and depends on the
 * right to pay.
 */
function mayApprove(request: ApprovalRequest): boolean {
  const slot = approve.myApprovalSlot(request);
  return isEdit(request) ? slot !== undefined && !request.approvals[slot] : mayPay();
}

function whoIsNeeded(request: ApprovalRequest): string {
  if (!isEdit(request)) {
    return lang(
      'Only accountant or owner/admin can post payment. Contact them to approve.',
      'Mhasibu au mmiliki/msimamizi pekee hulipa. Wasiliana nao waidhinishe.',
    );
  }
  // If the accountant has approved, what is missing is the other slot. The next test is reached
  // only without the accountant's approval, so each answer names just who is left, and the last
  // one names both.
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

/**
 * Only whether `given` holds something counts, so whatever an approval stores in its slot will do.
 */
function Slot({ who, given }: { who: string; given: unknown }) {
  return (
    <Badge
      tone={given ? 'success' : 'warning'}
    >{`${who} ${given ? lang('approved', 'tayari') : lang('pending', 'bado')}`}</Badge>
  );
}

/**
 * A payment shows one badge, as a single approval settles it. An edit shows both, so that a
 * half-approved one can be told from a fresh one.
 */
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

/**
 * Approve and History come together: a member who can't approve this request gets no actions on
 * its row, but reads in the status column who is needed.
 */
function actionsOn(request: ApprovalRequest) {
  const { id, type, entityType, entityId } = request;
  if (!mayApprove(request)) return [];
  // `withFarms` takes a promise of what it hands on. The approving functions are already imported
  // here, so the chosen one is wrapped.
  return [
    { label: WORDS.approve(), run: () => withFarms(Promise.resolve(APPROVE[type]), (give) => give(id)) },
    {
      label: lang('History', 'Historia'),
      // The drawer's code is loaded on the first press. If `forDialog` gives nothing back, nothing
      // opens. A request without an entity type is taken to concern an activity.
      run: async () =>
        (await forDialog(import('../oversight/audit-drawer.tsx')))?.openAuditDrawer(entityType || 'activity', entityId),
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
        'Maombi ya malipo, na mabadiliko ya shughuli ambazo zimeshalipwa.',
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
