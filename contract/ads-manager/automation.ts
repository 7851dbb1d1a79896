/*
 * Checks what is sent to make a rule, a tracking object or a funnel, and types what is read back.
 * The three exported schemas run through valibot, and their input types are inferred from them, so
 * check and type cannot drift apart. The interfaces for stored records are looser than the inputs,
 * since a reply may lack fields that a new record must have.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { amount, optionalText, requiredName, shortText, wholeNumber } from '../field-shapes.ts';
import type { Dated } from './account.ts';
import type { ProposedChange } from './budget-change.ts';

/**
 * `v.object` drops keys it does not know, so a new field must be added here or it is lost in
 * parsing. Empty lists of conditions and actions pass, as no least length is set.
 */
export const ruleInput = v.object({
  name: requiredName(inBoth(['The rule needs a name.', 'Kanuni inahitaji jina.'])),
  scope: v.optional(v.object({ level: optionalText, entityId: optionalText })),
  schedule: v.optional(shortText),
  mode: v.optional(shortText),
  conditions: v.array(
    v.object({ metric: shortText, operator: shortText, value: amount, windowHours: v.optional(wholeNumber(1, 2160)) }),
  ),
  actions: v.array(v.object({ type: shortText, value: v.optional(amount) })),
});

export type RuleInput = v.InferOutput<typeof ruleInput>;

/**
 * `Partial` makes the whole input optional for reading, and `name` is then required again.
 * Conditions and actions may therefore be missing on a stored rule.
 */
export interface AutomationRule extends Partial<RuleInput> {
  ruleId: string;
  name: string;
  status?: string;
  lastRunAt?: string;
  lastRunMatched?: boolean;
}

export interface Recommendation extends Dated {
  recId: string;
  kind?: string;
  title?: string;
  rationale?: string;
  /** `open`, or absent, while it waits. */
  status?: string;
  scope?: { level?: string; entityId?: string };
  createdBy?: string;
  priority?: string;
  /**
   * `changedBudget` reads this: `increase_budget` with a value of 10 turns 50,000 into 55,000, and
   * without a value the step is 20 percent, giving 60,000.
   */
  payload?: ProposedChange;
  recommendation?: object;
}

export const trackingInput = v.object({
  name: requiredName(inBoth(['Give it a name.', 'Ipe jina.'])),
  adAccountId: shortText,
  kind: shortText,
  crmLinked: v.optional(v.boolean()),
});

export type TrackingInput = v.InferOutput<typeof trackingInput>;

export interface TrackingObject extends Dated {
  trackingId: string;
  platform: string;
  adAccountId: string;
  kind: string;
  name?: string;
  externalId?: string;
  crmLinked?: boolean;
  status?: string;
  config?: object;
  spec?: object;
}

const stage = v.object({
  stageId: shortText,
  index: wholeNumber(0),
  name: shortText,
  poolSource: shortText,
  poolTarget: wholeNumber(10),
  retentionDays: v.optional(wholeNumber(1, 365)),
  refillWhenBelow: v.optional(wholeNumber(0)),
});

/**
 * A funnel can only be sent as a draft; `running` and `paused` are set later through its status
 * route. One stage or six are refused, two to five pass.
 */
export const funnelInput = v.object({
  name: requiredName(inBoth(['Give the funnel a name.', 'Upe mfumo wa mauzo jina.'])),
  platform: shortText,
  adAccountId: shortText,
  status: v.literal('draft'),
  createdBy: shortText,
  campaignId: optionalText,
  stages: v.pipe(v.array(stage), v.minLength(2), v.maxLength(5)),
  loop: v.optional(
    v.object({ enabled: v.boolean(), maxFrequency: amount, excludeAudienceIds: v.optional(v.array(shortText)) }),
  ),
});

export type FunnelInput = v.InferOutput<typeof funnelInput>;
/**
 * Not the `FunnelStage` of audience.ts, which is one of `cold`, `warm` and `hot`. Mind which one
 * is imported.
 */
export type FunnelStage = v.InferOutput<typeof stage> & { poolSize?: number };

export interface Journey {
  /** `video_sequence` for a video story; any other is a follow journey. */
  kind: string;
  steps?: { wired?: boolean }[];
  wiredAt?: string;
  /** 3 means three seconds; any other number is a percentage. */
  threshold?: number;
  retentionDays?: number;
  audiences?: { platform: string }[];
  lastSyncAt?: string;
}

/**
 * `status` and `stages` are omitted first because an extending interface may not widen a field: a
 * stored status is any string, not just `draft`, and stages may be absent.
 */
export interface Funnel extends Omit<FunnelInput, 'status' | 'stages'> {
  pipelineId: string;
  status: string;
  stages?: FunnelStage[];
  journey?: Journey;
}

export interface ActivityEntry {
  action?: string;
  title?: string;
  target?: string;
  detail?: string;
  time?: string;
  at?: string;
  createdAt?: string;
  actor?: string;
  createdBy?: string;
  type?: string;
  kind?: string;
  platform?: string;
  status?: string;
}

export interface BrandBrief {
  brandBriefId: string;
  voice?: string;
  dos?: string[];
  donts?: string[];
  valueProps?: string[];
  audience?: string;
}
