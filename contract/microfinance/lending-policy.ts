import type { TenantSettings } from '#contract/tenants/settings.ts';

/** What a policy number is while the company has not set it. Every other one is 0, which means no limit or no charge. */
const DEFAULTS: Partial<Record<string, number>> = {
  mfProvisionCurrent: 1,
  mfProvisionEsm: 5,
  mfProvisionSubstandard: 25,
  mfProvisionDoubtful: 50,
  mfProvisionLoss: 100,
  mfReminderBeforeDays: 3,
};

export function policyNumber(settings: TenantSettings | undefined, key: `mf${string}`): number {
  const stored = settings?.[key];
  return typeof stored === 'number' && Number.isFinite(stored) ? stored : (DEFAULTS[key] ?? 0);
}

/** The keys of `mfNotifications`: what a borrower is told without anyone asking. Each is off until it is switched on. */
export type MessageKind =
  | 'application_received'
  | 'loan_approved'
  | 'loan_rejected'
  | 'loan_disbursed'
  | 'payment_received'
  | 'loan_completed'
  | 'due_reminder'
  | 'overdue_reminder';

export const CHANNELS = ['sms', 'whatsapp'] as const;
export type Channel = (typeof CHANNELS)[number];
