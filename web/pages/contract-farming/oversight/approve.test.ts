/*
 * Checks that a paid edit whose two approvals have met in the stored data, while it is still
 * pending, is carried out by `applyJointApprovals`. The farm data comes from a faked answer, the
 * function runs once, and the stored records and the toast are then compared.
 */
import { expect, test, vi } from 'vitest';
import { saveAuth } from '#core/session/session-store.ts';
import { openFakePage } from '#core/session/testing/fake-page.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { farmBlob, farmStore } from '../store/farm-store.ts';
import { applyJointApprovals } from './approve.ts';

vi.mock('#ui/feedback/toast.tsx', () => ({ toast: vi.fn() }));

test('an edit that two people approved at the same time is applied, and the posted expense is named', async () => {
  const sent = openFakePage();
  saveAuth({ token: 'token', actor: { tenantId: 't-1', userId: 'u-owner', roles: ['owner'] } });
  void farmStore.load();
  void farmStore.reload();
  await vi.advanceTimersByTimeAsync(0);
  const before = { id: 'act-1', action: 'Weeding', paid: true, totalCost: 40_000 };
  const by = (userId: string, at: string) => ({ by: userId, name: userId, at });
  const request = {
    id: 'apr-1',
    entityType: 'activity',
    entityId: 'act-1',
    type: 'paid_activity_edit',
    status: 'pending',
    before,
    after: { ...before, totalCost: 50_000 },
    approvals: { accountant: by('u-1', '2026-05-02'), owner_admin: by('u-owner', '2026-05-03') },
  };
  // Differs from `before` by notes added after the request. They have to survive, since the
  // request itself changes just the cost.
  const activity = { ...before, notes: 'Added meanwhile', accountingReferenceNumber: 'EXP-7' };
  await sent[0]?.answer({ data: { activities: [activity], approvalRequests: [request] }, updatedAt: 'v1' });

  applyJointApprovals();
  // `approvedAt` is the later of the two approval times, and the audit event's id is built from
  // the request's id.
  expect(farmBlob()).toMatchObject({
    activities: [{ totalCost: 50_000, notes: 'Added meanwhile' }],
    approvalRequests: [{ status: 'approved', approvedAt: '2026-05-03' }],
    auditEvents: [{ id: 'audit-apr-1' }],
  });
  expect(toast).toHaveBeenCalledWith(expect.stringContaining('EXP-7'), 'warning');
});
