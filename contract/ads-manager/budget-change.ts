import { roundMoney } from '../money.ts';
import type { AdSet, Budgeted, Campaign } from './campaign.ts';

/** What a rule proposes for a campaign. `value` is a percentage of the budget. */
export interface ProposedChange {
  campaignId?: string | undefined;
  type?: string | undefined;
  value?: number | undefined;
}

const DEFAULT_STEP_PERCENT = 20;
const SIGNS: Partial<Record<string, number>> = { increase_budget: 1, decrease_budget: -1 };

/** The campaign itself, or its ad sets where they hold the budget. */
export function budgetHoldersOf(campaign: Campaign, adSets: readonly AdSet[]): (Campaign | AdSet)[] {
  if (campaign.budgetTzs && campaign.budgetLevel !== 'adset') return [campaign];
  return adSets.filter(({ budgetTzs }) => budgetTzs);
}

/** The budget after the change; nothing for a change of something else. */
export function changedBudget({ type = '', value }: ProposedChange, { budgetTzs = 0 }: Budgeted): number | undefined {
  const sign = SIGNS[type];
  return sign && roundMoney(budgetTzs * (1 + (sign * (value || DEFAULT_STEP_PERCENT)) / 100));
}
