/*
 * Decides how much may be spent in a day and whether writes reach a platform, from environment
 * settings read at each call.
 */
import type { Budgeted } from '#contract/ads-manager/campaign.ts';
import { SANDBOX_RATES } from '#server/outside/central-bank.ts';
import { refuseAds } from './scope.ts';

const DEFAULT_CEILING = 5_000_000;

/**
 * Unset, zero or non-numeric settings fall back to the default.
 */
const dailyCeiling = () => Number(process.env.ADS_MAX_DAILY_BUDGET_TZS) || DEFAULT_CEILING;

/** With live writes off, nothing reaches a platform. */
export const isDryRun = () => /^(0|false|off|no)$/i.test(process.env.ADS_LIVE_WRITES_ENABLED ?? '');

export const shillingsPer = (currency: string) => SANDBOX_RATES[currency] ?? 1;

export function enforceCeiling({ budgetTzs = 0, budgetType }: Budgeted, currency: string): void {
  // The budget is in the account's currency, so it is converted before comparing; a missing one
  // counts as 0.
  if (budgetType === 'lifetime' || budgetTzs * shillingsPer(currency) <= dailyCeiling()) return;
  refuseAds(422, 'ads_budget_ceiling', [
    `A daily budget cannot be more than TSh ${dailyCeiling().toLocaleString('en-US')}.`,
    `Bajeti ya siku haiwezi kuzidi TSh ${dailyCeiling().toLocaleString('en-US')}.`,
  ]);
}
