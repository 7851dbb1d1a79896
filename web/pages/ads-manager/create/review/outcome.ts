import type { Result } from '#core/requests/request.ts';
import type { Target } from '../draft/targets.ts';

export type Outcome = 'live' | 'queued' | 'draft' | 'partial' | 'approval' | 'launchFailed';

export interface TargetResult {
  target: Target;
  made: Result<{ campaignId: string }>;
  /** Absent when the campaign was only saved, or never made. */
  launched?: Result<{ dryRun?: boolean }>;
}

export const awaitsClient = ({ launched }: TargetResult) => launched?.status === 409;

export function outcomeOf(results: readonly TargetResult[], publish: boolean): Outcome {
  if (!results.some(({ made }) => made.ok)) return 'launchFailed';
  if (!publish) return 'draft';
  if (results.every(awaitsClient)) return 'approval';
  if (results.some(({ launched }) => !launched?.ok)) return results.length > 1 ? 'partial' : 'launchFailed';
  return results.every(({ launched }) => launched?.data.dryRun) ? 'queued' : 'live';
}
