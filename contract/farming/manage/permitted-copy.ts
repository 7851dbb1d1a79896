import { now } from '../../clock.ts';
import { PUSHES_NAMED } from '../../joining.ts';
import { isSame } from '../../same-value.ts';
import { type Approval, type ApprovalRequest, type AuditEvent, NOT_POSTED } from '../oversight.ts';
import {
  actingRole,
  type FarmingMember,
  type FarmingSecurity,
  holdsPermission,
  permittedRole,
  reachOf,
} from '../roles.ts';
import {
  type Activity,
  type FarmBlob,
  type FarmExpense,
  type FarmRecord,
  isExpensePaid,
  isWorkOn,
  live,
} from './farm-records.ts';
import { mayPurge } from './farm-trash.ts';
import { activityCost, expenseAmount } from './roll-ups.ts';

/** Each event holds the record twice, and the whole trail travels with every save. */
const MOST_EVENTS = 2000;

/** The trail without what is too much: the oldest events of whoever holds most, so that nobody pushes out the others'. */
export function trimmedTrail(events: AuditEvent[]): AuditEvent[] {
  const held = [...Map.groupBy(events, ({ actorUserId }) => actorUserId).values()];
  const dropped = new Set<AuditEvent | undefined>();
  while (events.length - dropped.size > MOST_EVENTS) {
    dropped.add(held.reduce((most, own) => (own.length > most.length ? own : most)).shift());
  }
  return dropped.size > 0 ? events.filter((event) => !dropped.has(event)) : events;
}

/** A push adds its own name to those of earlier ones, by which a device knows what has arrived. */
function namedPushes({ pushes = [] }: FarmBlob, pushed: FarmBlob): string[] | undefined {
  const own = (pushed.pushes ?? []).filter((name) => !pushes.includes(name)).slice(-1);
  return pushes.length + own.length > 0 ? [...pushes, ...own].slice(-PUSHES_NAMED) : pushed.pushes;
}

const byId = <Row extends { id: string }>(rows: Row[]) => new Map(rows.map((row) => [row.id, row]));

function notAmong<Row extends { id: string }>(others: Row[], rows: Row[]): Row[] {
  const known = byId(others);
  return rows.filter(({ id }) => !known.has(id));
}

/** What a worker may make of the activities: new ones that are not paid, and another status. */
function workedOn(stored: Activity[], pushed: Activity[], mayAdd: boolean): Activity[] {
  const changed = byId(pushed);
  return [
    ...stored.map((activity) => {
      const status = changed.get(activity.id)?.status ?? activity.status;
      return status === activity.status ? activity : { ...activity, status };
    }),
    ...(mayAdd ? notAmong(stored, pushed).filter(({ paid }) => !paid) : []),
  ];
}

/** What left the stock once the work was paid. */
const inputOf = ({ input, qty, quantity, unitQty, unit }: Activity) => ({ input, qty, quantity, unitQty, unit });

/** Paid work keeps its cost and its input, unless corrections need no approval; and nothing becomes paid. */
function unpaidActivity(known: Activity | undefined, pushed: Activity, mayCorrect: boolean): Activity {
  if (!known?.paid) return pushed.paid ? { ...pushed, paid: false } : pushed;
  const cost = activityCost(known);
  const isKept = mayCorrect || activityCost(pushed) === cost;
  const isInputKept = mayCorrect || isSame(inputOf(pushed), inputOf(known));
  if (pushed.paid && isKept && isInputKept) return pushed;
  return {
    ...pushed,
    paid: true,
    ...(!isInputKept && inputOf(known)),
    ...(!isKept && { totalCost: cost, inputCost: 0, labourCost: 0 }),
  };
}

function unpaidExpense(known: FarmExpense | undefined, pushed: FarmExpense): FarmExpense {
  const isPaid = known !== undefined && isExpensePaid(known);
  if (isPaid !== isExpensePaid(pushed)) {
    const standing = { paid: isPaid, paymentStatus: isPaid ? 'paid' : 'unpaid' };
    return { ...pushed, ...standing, ...(isPaid && { amount: expenseAmount(known) }) };
  }
  return isPaid && expenseAmount(known) !== expenseAmount(pushed)
    ? { ...pushed, amount: expenseAmount(known) }
    : pushed;
}

/** What is paid stays in the trash until its time there is over, and no device sets that time back. */
function keptInTrash<Row extends FarmRecord>(stored: Row[], pushed: Row[]): Row[] {
  const known = byId(stored);
  return [
    ...pushed.map((row) => {
      const before = known.get(row.id);
      const isSetBack = before?.deleted && row.deleted && (row.deletedAt ?? '') < (before.deletedAt ?? '');
      return isSetBack && isExpensePaid(row) ? { ...row, deletedAt: before.deletedAt } : row;
    }),
    ...notAmong(pushed, stored).filter((row) => row.deleted && !mayPurge(row, false)),
  ];
}

/** The time of what is paid begins when the company hears of it, whatever a device says. */
function trashedNow<Row extends FarmRecord>(stored: Row[], permitted: Row[]): Row[] {
  const alive = byId(live(stored));
  const deletedAt = now().toISOString();
  return permitted.map((row) => (row.deleted && alive.has(row.id) && isExpensePaid(row) ? { ...row, deletedAt } : row));
}

const placesOf = ({ farms, plots, subPlots }: FarmBlob) => [...farms, ...plots, ...subPlots];

/**
 * Paid work that the push takes away, as it stays. It goes to the trash only with its farm, plot or sub-plot.
 */
function paidWorkTakenAway(stored: FarmBlob, pushed: FarmBlob): Activity[] {
  const gone = new Set(notAmong(live(placesOf(pushed)), live(placesOf(stored))).map(({ id }) => id));
  const paid = live(stored.activities).filter((activity) => activity.paid);
  const deletedAt = now().toISOString();
  return [
    ...notAmong(live(pushed.activities), paid).filter((activity) => !isWorkOn(gone, activity)),
    ...notAmong(pushed.activities, paid)
      .filter((activity) => isWorkOn(gone, activity))
      .map((activity) => ({ ...activity, deleted: true, deletedAt })),
  ];
}

/** What a member who may only ask for payments has changed, with all that is paid as it was. A paid expense may go to the trash. */
function withoutPayments(
  security: FarmingSecurity,
  member: FarmingMember,
  stored: FarmBlob,
  pushed: FarmBlob,
): FarmBlob {
  const [activities, expenses] = [byId(stored.activities), byId(stored.expenses)];
  const mayCorrect =
    !security.requirePaidActivityDualApproval && holdsPermission(security, member, 'activity.submit_paid_change');
  const takenAway = paidWorkTakenAway(stored, pushed);
  const work = [
    ...notAmong(takenAway, pushed.activities).map((own) => unpaidActivity(activities.get(own.id), own, mayCorrect)),
    ...takenAway,
  ];
  const costs = [
    ...pushed.expenses.map((own) => unpaidExpense(expenses.get(own.id), own)),
    ...notAmong(pushed.expenses, live(stored.expenses).filter(isExpensePaid)),
  ];
  return {
    ...pushed,
    activities: keptInTrash(stored.activities, work),
    expenses: keptInTrash(stored.expenses, costs),
  };
}

/**
 * What was paid stays what it was when it was paid: Accounting has that amount. So a cost gives way that was corrected
 * before the payment had reached the company's copy, or on a device that had not heard of it; there an input does too,
 * as it has left the stock. An edit that both have approved changes them, and so does one on this device (`here`) that
 * knew of the payment and needs no approval.
 */
export function withPaidCosts(stored: FarmBlob, changed: FarmBlob, here = changed): FarmBlob {
  const approvedEdits = ({ approvalRequests }: FarmBlob, id: string) =>
    approvalRequests.filter(
      (own) => own.entityId === id && own.type === 'paid_activity_edit' && own.status === 'approved',
    ).length;
  const [activities, expenses, known] = [byId(stored.activities), byId(stored.expenses), byId(here.activities)];
  const needsApproval = stored.security.requirePaidActivityDualApproval;
  const mayCorrect = (id: string) =>
    (!needsApproval && known.get(id)?.paid === true) || approvedEdits(changed, id) > approvedEdits(stored, id);
  return {
    ...changed,
    activities: changed.activities.map((own) => {
      const before = activities.get(own.id);
      if (before?.paid) {
        return unpaidActivity(before, own, mayCorrect(own.id));
      }
      const { paid, paidAmount = activityCost(own) } = own;
      return paid && paidAmount !== activityCost(own)
        ? { ...own, totalCost: paidAmount, ...(paidAmount === 0 && { inputCost: 0, labourCost: 0 }) }
        : own;
    }),
    expenses: changed.expenses.map((own) => {
      const before = expenses.get(own.id);
      if (before && isExpensePaid(before)) return unpaidExpense(before, own);
      const { paidAmount = expenseAmount(own) } = own;
      return isExpensePaid(own) && paidAmount !== expenseAmount(own) ? { ...own, amount: paidAmount } : own;
    }),
  };
}

/** The farm records with no more changed than the member's role allows. */
export function permittedRecords(security: FarmingSecurity, member: FarmingMember, stored: FarmBlob, pushed: FarmBlob) {
  const reach = reachOf(security, member);
  if (reach === 'all') {
    const mayPay = holdsPermission(security, member, 'payment.approve');
    return mayPay ? pushed : withoutPayments(security, member, stored, pushed);
  }
  if (reach === 'nothing') return stored;
  const mayAdd = holdsPermission(security, member, 'activity.create');
  const { approvalRequests, auditEvents } = pushed;
  return {
    ...stored,
    activities: workedOn(stored.activities, pushed.activities, mayAdd),
    approvalRequests,
    auditEvents,
  };
}

/**
 * An approval counts from a member whose role gives it, in that member's own name. Of the two that an edit needs, nobody
 * gives both, whatever roles they hold.
 */
function approvalsOf(
  security: FarmingSecurity,
  member: FarmingMember,
  type: ApprovalRequest['type'],
  approvals: ApprovalRequest['approvals'] | undefined,
  given: ApprovalRequest['approvals'] | undefined,
): ApprovalRequest['approvals'] {
  const isEdit = type === 'paid_activity_edit';
  const roles = [actingRole(member), permittedRole(security, member)];
  function slot(name: 'accountant' | 'owner_admin', other: Approval | null | undefined): Approval | null {
    const [before, now] = [given?.[name], approvals?.[name]];
    const mayGive = isEdit ? roles.includes(name) : holdsPermission(security, member, 'payment.approve');
    const isOwn = now?.by === member.userId && other?.by !== member.userId;
    return before ?? (now && mayGive && isOwn ? { ...now, name: member.fullName || now.name } : null);
  }
  const accountant = slot('accountant', given?.owner_admin);
  return { accountant, ...(isEdit && { owner_admin: slot('owner_admin', accountant) }) };
}

function permittedRequest(
  security: FarmingSecurity,
  member: FarmingMember,
  stored: ApprovalRequest | undefined,
  pushed: ApprovalRequest,
): ApprovalRequest {
  if (stored?.status === 'approved') return stored;
  const approvals = approvalsOf(security, member, (stored ?? pushed).type, pushed.approvals, stored?.approvals);
  const isComplete = Object.values(approvals).every(Boolean);
  const request = { ...(stored ?? pushed), approvals };
  if (!isComplete || pushed.status !== 'approved') {
    const { approvedAt: _at, autoResolved: _auto, ...waiting } = request;
    return { ...waiting, status: 'pending' };
  }
  return { ...request, status: 'approved', approvedAt: pushed.approvedAt, autoResolved: pushed.autoResolved };
}

/** A payment is asked for by whoever may, in their own name. */
function mayFile(security: FarmingSecurity, member: FarmingMember, { type, requestedByUserId }: ApprovalRequest) {
  const word = type === 'paid_activity_edit' ? 'activity.submit_paid_change' : 'payment.request';
  return requestedByUserId === member.userId && holdsPermission(security, member, word);
}

/** An event stays as it was written. Only that a payment has reached Accounting after all is added to it. */
function permittedEvent(stored: AuditEvent, pushed: AuditEvent | undefined): AuditEvent {
  return pushed && stored.note === NOT_POSTED ? { ...stored, note: pushed.note } : stored;
}

/**
 * What the company keeps of a pushed copy. A request or an audit event that is stored once is neither taken away nor
 * rewritten, whoever pushes, and a new one is the member's own.
 */
export function permittedCopy(member: FarmingMember, stored: FarmBlob, pushed: FarmBlob): FarmBlob {
  const { security } = stored;
  const permitted = permittedRecords(security, member, stored, pushed);
  const requests = byId(permitted.approvalRequests);
  const events = byId(permitted.auditEvents);
  return {
    ...permitted,
    activities: trashedNow(stored.activities, permitted.activities),
    expenses: trashedNow(stored.expenses, permitted.expenses),
    security: holdsPermission(security, member, 'settings.manage') ? pushed.security : security,
    approvalRequests: [
      ...stored.approvalRequests.map((request) => {
        return permittedRequest(security, member, request, requests.get(request.id) ?? request);
      }),
      ...notAmong(stored.approvalRequests, permitted.approvalRequests)
        .filter((request) => mayFile(security, member, request))
        .map((request) => permittedRequest(security, member, undefined, request)),
    ],
    auditEvents: trimmedTrail([
      ...stored.auditEvents.map((event) => permittedEvent(event, events.get(event.id))),
      ...notAmong(stored.auditEvents, permitted.auditEvents)
        .filter(({ actorUserId }) => actorUserId === member.userId)
        .map((event) => ({ ...event, actorName: member.fullName || event.actorName })),
    ]),
    pushes: namedPushes(stored, pushed),
  };
}
