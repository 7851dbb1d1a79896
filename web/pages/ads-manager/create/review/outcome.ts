/*
 * Sums up the replies for all targets of one submit as a single outcome. The checks run from the
 * general to the particular, and the first that fits wins.
 */
import { isNetworkFailure, type Result } from '#core/requests/request.ts';
import type { Target } from '../draft/targets.ts';

export type Outcome = 'live' | 'paused' | 'queued' | 'draft' | 'partial' | 'approval' | 'unanswered' | 'launchFailed';

export interface TargetResult {
  target: Target;
  made: Result<{ campaignId: string }>;
  /** Absent when the campaign was only saved, or never made. */
  launched?: Result<{ dryRun?: boolean; status?: string }>;
}

const awaitsClient = ({ launched }: TargetResult) => launched?.status === 409;

/** The platform may be running the ad all the same. */
const isUnanswered = ({ launched }: TargetResult) => !!launched && !launched.ok && isNetworkFailure(launched);

export function outcomeOf(results: readonly TargetResult[], publish: boolean): Outcome {
  // An empty list lands here too, since `some` is false for it.
  if (!results.some(({ made }) => made.ok)) return 'launchFailed';
  if (!publish) return 'draft';
  if (results.every(awaitsClient)) return 'approval';
  if (results.every(isUnanswered)) return 'unanswered';
  // A 409 or a lost reply is also not ok, so the two checks above must come first. One live and
  // one lost give `partial`.
  if (results.some(({ launched }) => !launched?.ok)) return results.length > 1 ? 'partial' : 'launchFailed';
  if (results.every(({ launched }) => launched?.data.dryRun)) return 'queued';
  // One active campaign among paused ones is enough for `live`.
  return results.every(({ launched }) => launched?.data.status === 'paused') ? 'paused' : 'live';
}
