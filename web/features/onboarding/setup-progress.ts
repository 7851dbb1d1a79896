/*
 * Works out how far a company's setup has come, as a percentage of six steps. The figure is
 * computed from the shared settings and backup status plus the steps marked in this session, so it
 * follows any change in them. refreshCompletion asks the server again, drops the marks and
 * announces the result as a document event.
 */
import { computed, signal } from '@preact/signals';
import { wholePercentOf } from '#contract/numbers.ts';
import type { TenantSettings } from '#contract/tenants/settings.ts';
import { tenantText } from '#core/storage/tenant-storage.ts';
import { tenantSettings } from '#core/tenant-settings.ts';
import { driveStatus } from '../cloud-backup/drive-status.ts';
import { hasPaymentDetails } from './payment-details.ts';

/**
 * Adding a key also calls for an entry in completionOf and in wizardSteps, which the types
 * enforce.
 */
export const STEP_KEYS = ['branding', 'company', 'address', 'bank', 'template', 'backup'] as const;
export type StepKey = (typeof STEP_KEYS)[number];

/** Set once this browser has no more reason to open the wizard by itself. */
export const wizardDone = tenantText('vexla-onboarding-done:');

/** Steps that were saved or put off. They count as complete until the server is asked again. */
const marked = signal<readonly StepKey[]>([]);

/**
 * Assigns a new array, because a signal does not notice a push. Repeated keys do no harm, as the
 * count goes through STEP_KEYS.
 */
export function markComplete(...keys: StepKey[]): void {
  marked.value = [...marked.value, ...keys];
}

function completionOf(settings: TenantSettings, backupConnected: boolean): Record<StepKey, boolean> {
  const { templateSettings } = settings;
  return {
    branding: Boolean(settings.logoUrl || settings.brandColor),
    company: Boolean(settings.tin || settings.companyName),
    address: Boolean(settings.address),
    bank: hasPaymentDetails(settings),
    template: typeof templateSettings === 'object' && templateSettings !== null && 'perDoc' in templateSettings,
    backup: backupConnected,
  };
}

const completedSteps = computed(() => completionOf(tenantSettings.data ?? {}, driveStatus.data?.connected === true));

/** Undefined until the settings have been read and the backup status has answered. */
export const completionPct = computed(() => {
  // Only loading holds the figure back. If the backup status fails, that step simply counts as not
  // done.
  const awaitsBackup = driveStatus.state.value.status === 'loading';
  if (!tenantSettings.data || awaitsBackup) return undefined;
  // Three steps done out of six give 50.
  const complete = STEP_KEYS.filter((key) => completedSteps.value[key] || marked.value.includes(key));
  return wholePercentOf(complete.length, STEP_KEYS.length);
});

/**
 * Peeks, so a caller is not subscribed, and gives 0 while the figure is unknown.
 */
export const getCompletionPct = () => completionPct.peek() ?? 0;

export function announceProgress(): void {
  document.dispatchEvent(new CustomEvent('vexla-onboarding-progress', { detail: { pct: getCompletionPct() } }));
}

export async function refreshCompletion(then?: (pct: number, steps: Record<StepKey, boolean>) => void): Promise<void> {
  await Promise.all([tenantSettings.reload(), driveStatus.reload()]);
  // Cleared after the reload, so saved steps do not drop out of the count while the answers are on
  // their way. A step merely put off becomes incomplete again.
  marked.value = [];
  announceProgress();
  then?.(getCompletionPct(), completedSteps.peek());
}
