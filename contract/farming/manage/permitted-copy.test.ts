/*
 * Checks how much of a pushed copy is kept, depending on who sends it. `permittedCopy` takes the
 * member, the stored copy and the pushed one, and returns what is to be stored; where a test
 * expects `stored` back, the push had no effect. `withPaidCosts` is tested apart, for costs that
 * changed around a payment. Most tests start from the same `stored` copy, which has one unpaid
 * activity, one pending request and two audit events.
 */
import { expect, test } from 'vitest';
import { type ApprovalRequest, type AuditEvent, NOT_POSTED } from '../oversight.ts';
import { farmBlobFrom } from './farm-blob.ts';
import type { FarmBlob } from './farm-records.ts';
import { movedToTrash } from './farm-trash.ts';
import { permittedCopy, withPaidCosts } from './permitted-copy.ts';

/**
 * The actor is u-1, who sends none of the pushes made through `pushBy`, so such an event counts as
 * somebody else's unless a test replaces the actor.
 */
const event = (id: string, note = ''): AuditEvent => ({
  id,
  entityType: 'activity',
  entityId: 'act-1',
  action: 'Activity marked paid',
  actorUserId: 'u-1',
  actorName: 'Neema',
  actorRole: 'accountant',
  before: null,
  after: null,
  note,
  createdAt: '2026-05-01T08:00:00.000Z',
});

const request: ApprovalRequest = {
  id: 'apr-1',
  entityType: 'activity',
  entityId: 'act-1',
  type: 'paid_activity_edit',
  status: 'pending',
  before: { id: 'act-1' },
  after: { id: 'act-1' },
  approvals: { accountant: null, owner_admin: null },
  requestedByUserId: 'u-1',
  requestedByName: 'Neema',
  requestedByRole: 'farm_manager',
  requestedAt: '2026-05-01T08:00:00.000Z',
};

const work = { id: 'act-1', action: 'Weeding', status: 'pending', totalCost: 40_000 };
/**
 * "e-2" says that a payment was not posted. That note is the one thing in a stored event that a
 * later push may change.
 */
const stored = farmBlobFrom({
  farms: [{ id: 'farm-1', name: 'Kuu' }],
  activities: [work],
  approvalRequests: [request],
  auditEvents: [event('e-1'), event('e-2', NOT_POSTED)],
});

/**
 * The user id is made from the role, so `u-accountant` and `u-owner` in the approvals below are
 * the very members who push.
 */
const pushBy = (role: string, changes: Partial<FarmBlob>) =>
  permittedCopy({ userId: `u-${role}`, roles: [role] }, stored, { ...stored, ...changes });

// The push tries to empty lists, add an event and switch off the double approval, all in one go.
test.each(['executive', 'inventory_manager'])('a push of the role %s changes nothing', (role) => {
  const security = { ...stored.security, requirePaidActivityDualApproval: false };
  expect(pushBy(role, { farms: [], activities: [], auditEvents: [event('e-3')], security })).toEqual(stored);
});

test('a worker adds unpaid work and changes its status, and nothing else', () => {
  const added = { id: 'act-2', action: 'Ridging' };
  const [known = work] = stored.activities;
  // Of the known activity only the new status gets through, not the cost of 1. "act-2" is added,
  // but "act-3" is turned away because it arrives as paid.
  const activities = [{ ...known, status: 'done', totalCost: 1 }, added, { id: 'act-3', paid: true }];
  expect(pushBy('kibarua', { farms: [], activities })).toEqual({
    ...stored,
    activities: [{ ...known, status: 'done' }, added],
  });
});

test('a member who may not pay takes nothing away that is paid, before its 30 days in the trash are over', () => {
  // The work is paid by its flag and the fuel by its `paymentStatus`, so both ways of marking a
  // payment are covered. "act-2" and "exp-2" are unpaid and show what may still go.
  const paidWork = { ...work, plotId: 'plot-1', paid: true };
  const fuel = { id: 'exp-1', description: 'Diesel', amount: 90_000, paymentStatus: 'paid' };
  const known = farmBlobFrom({
    farms: [{ id: 'farm-1', name: 'Kuu' }],
    plots: [{ id: 'plot-1', farmId: 'farm-1', name: 'Bondeni' }],
    activities: [paidWork, { id: 'act-2', plotId: 'plot-1' }],
    expenses: [fuel, { id: 'exp-2', amount: 5000 }],
  });
  const [keptWork] = known.activities;
  // The default role is one that may not pay. `from` is both the stored copy and the base of the
  // push, so the changes are the only difference.
  const push = (from: FarmBlob, changes: Partial<FarmBlob>, role = 'field_officer') =>
    permittedCopy({ userId: 'u-1', roles: [role] }, from, { ...from, ...changes });

  const nothing = { activities: [], expenses: [] };
  expect(push(known, nothing)).toEqual({ ...known, activities: [keptWork], expenses: [fuel] });
  // Paid work cannot be trashed by itself, so it stays exactly as it was.
  expect(push(known, movedToTrash(known, 'act-1', '2026-05-01')).activities).toContainEqual(keptWork);
  expect(push(known, nothing, 'accountant')).toMatchObject(nothing);

  // Paid work goes to the trash with its place, an expense by itself; the device's clock says nothing of when.
  const trashed = push(known, {
    ...movedToTrash(known, 'farm-1', '2020-01-01'),
    expenses: [{ ...fuel, deleted: true }],
  });
  // An array in `toMatchObject` must match in length too, so this also demands that the unpaid
  // "act-2" is gone once a push leaves it out.
  const inTrash = { activities: [{ id: 'act-1', deleted: true }], expenses: [{ id: 'exp-1', deleted: true }] };
  expect(trashed).toMatchObject({ expenses: inTrash.expenses, farms: [{ deleted: true }] });
  expect(push(trashed, nothing)).toMatchObject(inTrash);
  // Sending an old time for a record that is already in the trash does not shorten its stay. Only
  // when the stored copy itself has the old time, as in the next check, may the paid work go.
  const setBack = trashed.activities.map((own) => ({ ...own, deletedAt: '2020-01-01' }));
  expect(push(push(trashed, { activities: setBack }), nothing)).toMatchObject(inTrash);
  expect(push({ ...trashed, activities: setBack }, nothing).activities).toEqual([]);
  expect(push(trashed, nothing, 'accountant')).toMatchObject(nothing);
  // A device that was offline sends both at once.
  expect(push(known, { plots: [], activities: [] }).activities).toMatchObject([{ ...keptWork, deleted: true }]);
});

// The first copy holds what was paid and the second the edits joined with it.
test('a cost that was paid meanwhile stays as Accounting has it, unless two have approved the edit', () => {
  const paid = farmBlobFrom({
    activities: [{ ...work, paid: true, qty: 4 }],
    expenses: [{ id: 'exp-1', amount: 9000, paid: true }],
    approvalRequests: [request],
  });
  // The edit raises the cost from 40,000 to 45,000 and the quantity from 4 to 6. The expense falls
  // from 9000 to 1 and loses its paid flag, which must come back along with the amount.
  const corrected = {
    activities: [{ ...work, paid: true, qty: 6, totalCost: 45_000 }],
    expenses: [{ id: 'exp-1', amount: 1 }],
  };
  expect(withPaidCosts(paid, { ...paid, ...corrected })).toMatchObject({
    activities: [{ totalCost: 40_000, qty: 4 }],
    expenses: [{ amount: 9000, paid: true }],
  });
  const approvalRequests = [{ ...request, status: 'approved' as const }];
  expect(withPaidCosts(paid, { ...paid, ...corrected, approvalRequests }).activities).toEqual(corrected.activities);

  // Nobody need approve it, but this device had not heard of the payment.
  const free = { ...paid, security: { ...paid.security, requirePaidActivityDualApproval: false } };
  // `here` is the device's own copy. In `stored` the work is still unpaid, so the edit was made
  // without knowing of the payment and the cost returns to 40,000. In `paid` it was known, and
  // 45,000 stands.
  const costWith = (here: FarmBlob) => withPaidCosts(free, { ...free, ...corrected }, here).activities[0]?.totalCost;
  expect([stored, paid].map(costWith)).toEqual([40_000, 45_000]);
});

// The expense is not in `stored` at all, so its 9000 can only come from `paidAmount`.
test('a payment keeps its amount where a colleague changed the cost before it arrived', () => {
  const joined = farmBlobFrom({
    activities: [{ ...work, totalCost: 60_000, paid: true, paidAmount: 40_000 }],
    expenses: [{ id: 'exp-1', amount: 12_000, paymentStatus: 'paid', paidAmount: 9000 }],
  });
  expect(withPaidCosts(stored, joined)).toMatchObject({
    activities: [{ totalCost: 40_000 }],
    expenses: [{ amount: 9000 }],
  });
});

test('an approval counts from a member whose role gives it, and only in their own name', () => {
  const by = (userId: string) => ({ by: userId, name: 'Grace', at: '2026-05-02T08:00:00.000Z' });
  const approvals = { accountant: by('u-accountant'), owner_admin: by('u-owner') };
  // One push claims both approvals and the final status at once.
  const forged = { approvalRequests: [{ ...request, status: 'approved' as const, approvals }] };
  const kept = (role: string) => pushBy(role, forged).approvalRequests[0];
  expect(kept('manager')).toEqual(request);
  // Only the accountant's own approval is taken over. The status stays pending, since the other
  // one is still open.
  expect(kept('accountant')).toEqual({
    ...request,
    approvals: { ...request.approvals, accountant: approvals.accountant },
  });

  const { accountant } = approvals;
  // A payment request needs the accountant alone. Giving the stored edit that type does not spare
  // it the second approval.
  const ofOtherType = { ...request, type: 'activity_payment_request' as const, approvals: { accountant } };
  expect(pushBy('accountant', { approvalRequests: [{ ...ofOtherType, status: 'approved' }] })).toMatchObject({
    approvalRequests: [{ status: 'pending', approvals: { accountant, owner_admin: null } }],
  });

  // The approvals have to arrive in turn: once the accountant's is stored, the owner's push
  // completes the request.
  const first = { ...stored, approvalRequests: [kept('accountant') ?? request] };
  const owner = { userId: 'u-owner', roles: ['owner'] };
  expect(permittedCopy(owner, first, { ...first, ...forged }).approvalRequests).toMatchObject([
    { status: 'approved', approvals },
  ]);
});

test('requests and audit events stay as they were written, except that a payment was posted after all', () => {
  const own = { ...event('e-4'), actorUserId: 'u-owner' };
  // The push leaves out "e-1", which stays, and brings "e-3" in the name of u-1, which is dropped.
  // The new note of "e-2" and the owner's own event are accepted.
  const auditEvents = [event('e-2', 'Posted.'), event('e-3'), own];
  expect(pushBy('owner', { approvalRequests: [], auditEvents })).toEqual({
    ...stored,
    auditEvents: [event('e-1'), event('e-2', 'Posted.'), own],
  });
});

test('a flood of events leaves the others theirs, and a push adds only its own name', () => {
  const flood = Array.from({ length: 3000 }, (_, index) => ({ ...event(`f-${index}`), actorUserId: 'u-kibarua' }));
  const worker = { userId: 'u-kibarua', roles: ['kibarua'] };
  const known = { ...stored, pushes: ['p-1', 'p-2'] };
  const kept = permittedCopy(worker, known, { ...known, auditEvents: flood, pushes: ['forged', 'p-3'] });
  // 2000 events remain: the 2 stored ones and the last 1998 of the 3000, so the worker's own
  // earliest ones make room. Of the pushed names only the last, "p-3", is added.
  expect(kept.auditEvents).toEqual([...stored.auditEvents, ...flood.slice(1002)]);
  expect(kept.pushes).toEqual(['p-1', 'p-2', 'p-3']);
});

test('nobody gives both approvals, however many roles they hold', () => {
  const both = { by: 'u-9', name: 'Grace', at: '2026-05-02T08:00:00.000Z' };
  // Grace is an accountant by her roles and an owner by this setting, so either approval alone
  // would be hers to give. The accountant's is kept and the second is refused.
  const security = { ...stored.security, memberRoles: { 'member:u-9': 'owner_admin' } };
  const approvals = { accountant: both, owner_admin: both };
  const approvalRequests = [{ ...request, status: 'approved' as const, approvals }];
  const grace = { userId: 'u-9', fullName: 'Grace', roles: ['accountant'] };
  expect(permittedCopy(grace, { ...stored, security }, { ...stored, approvalRequests }).approvalRequests).toEqual([
    { ...request, approvals: { accountant: both, owner_admin: null } },
  ]);
});

test('a payment is asked for in the own name, and by a worker only while the switch is on', () => {
  const asked = { ...request, id: 'apr-2', type: 'activity_payment_request' as const, approvals: { accountant: null } };
  // Returns how many requests are left: 2 when the new one is accepted, 1 when only the stored one
  // remains. The switch is set in the stored copy, and the last case fails although it is on,
  // because the request bears another member's id.
  const filedBy = (requestedByUserId: string, allowWorkerPaymentRequest: boolean) => {
    const security = { ...stored.security, allowWorkerPaymentRequest };
    const approvalRequests = [request, { ...asked, requestedByUserId }];
    const worker = { userId: 'u-kibarua', roles: ['kibarua'] };
    return permittedCopy(worker, { ...stored, security }, { ...stored, approvalRequests }).approvalRequests.length;
  };
  expect([filedBy('u-kibarua', true), filedBy('u-kibarua', false), filedBy('u-1', true)]).toEqual([2, 1, 1]);
});
