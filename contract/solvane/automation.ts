/** In English and in Swahili. */
export const AUTO_RULE_LABELS = {
  guest_invite: ['Invitation for newly added guests (automatic)', 'Mwaliko kwa mwalikwa mpya (kiotomatiki)'],
  meeting_announce: ['Meeting announcement (when scheduled)', 'Tangazo la kikao (mara kinapopangwa)'],
  meeting_4d: ['Meeting — 4 days before', 'Kikao — siku 4 kabla'],
  meeting_3d: ['Meeting — 3 days before', 'Kikao — siku 3 kabla'],
  meeting_2d: ['Meeting — 2 days before', 'Kikao — siku 2 kabla'],
  meeting_1d: ['Meeting — tomorrow', 'Kikao — kesho'],
  meeting_0d: ['Meeting — today', 'Kikao — leo'],
  event_14d: ['Event — 14 days to go', 'Tukio — siku 14 zimebaki'],
  event_4d: ['Event — 4 days to go', 'Tukio — siku 4 zimebaki'],
  event_3d: ['Event — 3 days to go', 'Tukio — siku 3 zimebaki'],
  event_2d: ['Event — 2 days to go', 'Tukio — siku 2 zimebaki'],
  event_1d: ['Event — tomorrow', 'Tukio — kesho'],
  event_0d: ['Event day (7am and 3pm)', 'Tukio — leo (saa 1 asubuhi na saa 9 alasiri)'],
  event_thankyou_1d: ['Post-event thank-you', 'Shukrani baada ya tukio'],
  balance_weekly: [
    'Pledge balance (committee) — every other day',
    'Salio la ahadi (wanakamati) — kila baada ya siku moja',
  ],
  no_pledge_weekly: [
    'Invitation to pledge (committee) — every other day',
    'Mwaliko wa kuweka ahadi (wanakamati) — kila baada ya siku moja',
  ],
  gave_no_pledge_weekly: [
    'Thanks to committee who gave without pledging — every other day',
    'Shukrani kwa wanakamati waliotoa bila ahadi — kila baada ya siku moja',
  ],
  guest_contribution_weekly: ['Guest contribution — every other day', 'Mchango wa waalikwa — kila baada ya siku moja'],
  guest_topup_weekly: [
    'Complete guest contribution — every other day',
    'Kukamilisha mchango wa waalikwa — kila baada ya siku moja',
  ],
  familia_weekly: ['Family non-contributors — every other day', 'Wanafamilia wasiochangia — kila baada ya siku moja'],
  committee_min: ['Committee minimum — every other day', 'Kima cha chini cha kamati — kila baada ya siku moja'],
  progress_weekly: ['Progress update (weekly) — off', 'Tangazo la maendeleo (kila wiki) — limezimwa'],
  claim_approved: ['Pledge/payment confirmed', 'Ahadi/malipo yamethibitishwa'],
  claim_rejected: ['We need clarification', 'Tunahitaji ufafanuzi'],
  task_vendor_7d: ['Vendor — 7 days before', 'Mtoa huduma — siku 7 kabla'],
  task_owner_10d: ['Committee task — 10 days before', 'Jukumu la kamati — siku 10 kabla'],
  leaders_weekly: ['Leaders digest — weekly', 'Taarifa ya viongozi — kila wiki'],
} as const;

/**
 * Derived from the table above, so a rule added there widens this union by itself, and a removed
 * one turns its leftover uses into compile errors.
 */
export type RuleKey = keyof typeof AUTO_RULE_LABELS;

/**
 * One limit for a rule's text, kept here so that code on either side of the contract can share the
 * same number.
 */
export const RULE_BODY_LENGTH = 160;

/**
 * The part of a rule that is its text and timing, apart from its identity, so that it can be
 * passed without an id, key or trigger.
 */
export interface RuleWording {
  bodySw: string;
  bodyEn: string;
  /** The days between sends of a repeating rule, else the days before its date. */
  offsetDays: number;
}

/**
 * `trigger` decides how the inherited `offsetDays` is read. With 2, a rule whose trigger begins
 * with `recurring_` sends every second day, while any other sends two days before its date.
 * Changing the trigger without the offset therefore changes the meaning of the same number.
 */
export interface AutomationRule extends RuleWording {
  id: string;
  /**
   * A plain string and not a `RuleKey`, so a rule may arrive that the label table doesn't know. A
   * lookup there needs a fallback.
   */
  key: string;
  /** One that begins with `recurring_` repeats. */
  trigger: string;
}

/** One message that a rule sent. */
export interface AutomationRun {
  /**
   * Apart from the phone and the run's status, each field may be missing, so a list of runs has to
   * cope with a row that has no date, event, label or name.
   */
  createdAt?: string;
  eventTitle?: string;
  ruleLabelSw?: string;
  ruleLabelEn?: string;
  targetName?: string;
  phone: string;
  /**
   * Kept apart from `dispatchStatus`: this one is always present, while the carrier's word may
   * never come.
   */
  runStatus: string;
  /** Absent when the carrier never answered. */
  dispatchStatus?: string;
  segmentCount?: number;
}

/**
 * `done` alone says whether a step is complete; `value` and `unlocks` are extras that a step may
 * lack.
 */
export interface SetupStep {
  key: string;
  done: boolean;
  value?: string;
  unlocks?: number;
}

/**
 * Every part is optional, so a reader must allow for a reply without rules, runs or readiness.
 * `setup` can also be null, which a check for `undefined` alone would miss.
 */
export interface Automations {
  rules?: { rule: AutomationRule; active: boolean }[];
  runs?: AutomationRun[];
  smsReady?: boolean;
  setup?: { steps: SetupStep[] } | null;
  /**
   * Each entry is a count for one rule on one day, so the same `ruleKey` can come up again under
   * another day.
   */
  upcoming?: { ruleKey: string; day: string; count: number }[];
}
