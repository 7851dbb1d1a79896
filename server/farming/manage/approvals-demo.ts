import { now } from '#contract/clock.ts';
import { HOUR_MS } from '#contract/durations.ts';
import { activityCost, awaitingPayment } from '#contract/farming/manage/roll-ups.ts';
import type { ApprovalRequest, AuditEvent } from '#contract/farming/oversight.ts';
import { defineDemo, type DemoCompany } from '#server/platform/demo.ts';
import { farmBlobOf, storeFarmCopy } from './farm-copy.ts';
import { farmsDemo } from './farms-demo.ts';

type Asked = Pick<ApprovalRequest, 'type' | 'before' | 'after' | 'approvals'>;

const MANAGER = { id: 'system', name: 'Mussa Kileo', role: 'farm_manager' };

function filed(asked: Asked, hoursAgo: number, action: string, note: string): [ApprovalRequest, AuditEvent] {
  const at = new Date(now().getTime() - hoursAgo * HOUR_MS).toISOString();
  const { before, after } = asked;
  const about = { entityType: 'activity', entityId: before.id, before, after } as const;
  const { id, name, role } = MANAGER;
  return [
    {
      ...asked,
      ...about,
      id: `apr-${before.id}`,
      status: 'pending',
      requestedByUserId: id,
      requestedByName: name,
      requestedByRole: role,
      requestedAt: at,
    },
    {
      ...about,
      id: `audit-${before.id}`,
      action,
      note,
      actorUserId: id,
      actorName: name,
      actorRole: role,
      createdAt: at,
    },
  ];
}

function fill({ context }: DemoCompany): void {
  const blob = farmBlobOf(context);
  const paid = blob.activities.findLast((activity) => activity.paid);
  const [unpaid] = awaitingPayment(blob).activities;
  if (!paid || !unpaid) return;
  const cheaper = { ...paid, totalCost: Math.round(activityCost(paid) * 0.9), inputCost: 0, labourCost: 0 };
  const requests = [
    filed(
      { type: 'paid_activity_edit', before: paid, after: cheaper, approvals: { accountant: null, owner_admin: null } },
      26,
      'Paid edit submitted for approval',
      'Requires accountant and owner/admin approval.',
    ),
    filed(
      {
        type: 'activity_payment_request',
        before: unpaid,
        after: { ...unpaid, paid: true },
        approvals: { accountant: null },
      },
      3,
      'Payment requested',
      'Activity payment request submitted.',
    ),
  ];
  storeFarmCopy(context, {
    ...blob,
    approvalRequests: [...blob.approvalRequests, ...requests.map(([request]) => request)],
    auditEvents: [...blob.auditEvents, ...requests.map(([, event]) => event)],
  });
}

defineDemo({ name: 'farming-approvals', needs: [farmsDemo], fill });
