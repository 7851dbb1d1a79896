/*
 * Adds the routes that create campaigns, ad sets and ads, and those that plan budgets. A new
 * record is posted under its parent's id, and the reply holds all three ids at whichever level it
 * starts.
 */
import type { AdsRead, AdsWrite } from './console-requests.ts';
import type { BudgetPlan, DeliveryRates, NewAd, NewAdSet, NewCampaign, PlanQuestion, PoolInput } from './creation.ts';

/** Each makes its record together with all that is below it, or nothing. */
type Creation<Body> = { own: true } & AdsWrite<Body, { campaignId: string; adSetId: string; adId: string }>;

declare module '#contract/requests.ts' {
  // A `BudgetPlan` answered by `budget/plan` can be sent along to `budget/pools`, which also works
  // without one.
  interface Requests {
    'POST /ads-manager/campaigns': Creation<NewCampaign>;
    'POST /ads-manager/campaigns/:campaignId/adsets': Creation<NewAdSet>;
    'POST /ads-manager/adsets/:adSetId/ads': Creation<NewAd>;
    'POST /ads-manager/budget/plan': AdsWrite<PlanQuestion, BudgetPlan>;
    'POST /ads-manager/budget/pools': AdsWrite<PoolInput & { plan?: BudgetPlan | undefined }>;
    'GET /ads-manager/budget/rates': { own: true } & AdsRead<
      DeliveryRates,
      { adAccountId: string; objective: string; currency: string }
    >;
  }
}
