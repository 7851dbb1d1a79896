/*
 * Pairs an English and a Swahili wording with each metric and comparison that a rule can use.
 */
import type { Words } from '../wording.ts';

/** What a rule can watch. */
export const RULE_METRICS = {
  spend: ['Spend (TSh)', 'Matumizi (TSh)'],
  impressions: ['Impressions', 'Maonyesho'],
  clicks: ['Clicks', 'Mibofyo'],
  results: ['Results', 'Matokeo'],
  ctr: ['CTR (%)', 'CTR (%)'],
  cpc: ['Cost per click (TSh)', 'Gharama kwa mbofyo (TSh)'],
  cpr: ['Cost per result (TSh)', 'Gharama kwa tokeo (TSh)'],
  roas: ['ROAS', 'ROAS'],
} satisfies Record<string, Words>;

/**
 * The keys are the operators themselves. `satisfies` checks the wording but keeps the exact keys,
 * so `keyof typeof` gives just these four.
 */
export const RULE_OPERATORS = {
  '>': ['is above', 'ni zaidi ya'],
  '>=': ['is at least', 'ni angalau'],
  '<': ['is below', 'ni chini ya'],
  '<=': ['is at most', 'haizidi'],
} satisfies Record<string, Words>;
