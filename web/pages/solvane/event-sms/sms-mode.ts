import { signal } from '@preact/signals';
import type { JobAudience } from '#contract/solvane/sms-job.ts';
import { showSection } from '#core/page-navigation.ts';
import { readStored, writeStored } from '#core/storage/storage.ts';
import { selectedEventId } from '../event-data.ts';

const MODE_KEY = 'solvane.smsMode';

export const smsMode = signal(readStored(MODE_KEY) ?? 'bulk');

export function chooseSmsMode(mode: string): void {
  smsMode.value = mode;
  writeStored(MODE_KEY, mode);
}

/** The audience that the compose starts from. */
export const smsPreset = signal<JobAudience>({ audience: 'all' });

selectedEventId.subscribe(() => (smsPreset.value = { audience: 'all' }));

/** For other tabs. Nothing is sent until the organiser sends it. */
export function composeSmsTo(audience: JobAudience): void {
  smsPreset.value = audience;
  chooseSmsMode('bulk');
  showSection('sms');
}
