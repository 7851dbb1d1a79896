/*
 * Serves the agency side of the ads manager: clients, packages and the bills raised on clients.
 * Both billing routes go through bill and differ only in the function that works out the charge. A
 * charge may carry a markBilled callback, which runs once the bill exists and stores its billId on
 * the days or the month that it covers. Later fees skip whatever holds the id of a bill that isn't
 * voided, which keeps the same work from being charged twice.
 */
import type { ActivityTitle } from '#contract/ads-manager/activity-titles.ts';
import { type AgencyClient, clientInput, packageInput } from '#contract/agency/agency.ts';
import { inBoth } from '#contract/both-languages.ts';
import { startOfMonth, today } from '#contract/calendar-day.ts';
import { optionalText } from '#contract/field-shapes.ts';
import { sumBy } from '#contract/money.ts';
import { defineArea } from '#server/platform/area.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { serve } from '#server/platform/serve.ts';
import { logActivity } from './activity-log.ts';
import { shillingsPer } from './guardrails.ts';
import { playedDays } from './insights.ts';
import { accounts, adsCollection, agency } from './records.ts';
import { type AdsContext, refuseAds, scopedBody } from './scope.ts';

const { clients, packages } = agency;
/**
 * One row for each flat fee billed. A client can have several for the same month, when the earlier
 * bills were voided.
 */
const billedMonths = adsCollection<
  { monthId: string; clientId: string; month: string; billId?: string | undefined },
  'monthId'
>('billed month', 'monthId');

/**
 * markBilled takes the billId as an argument because the fee is worked out before the bill exists.
 * It is left out where there is nothing to mark.
 */
interface Fee {
  description: string;
  amount: number;
  markBilled?: (billId: string) => void;
}

/**
 * The days of the accounts that the client has by now, whoever had them then, that stand in no bill or in one whose
 * invoice was voided. So an account that was given to its client late, or to another by mistake, is billed right.
 */
function unbilledDays(context: TenantContext, clientId: string) {
  const own = accounts.list(context, { clientId }).map(({ adAccountId }) => adAccountId);
  // The null lets in the days that were never billed.
  const billId = { in: [null, ...agency.voidedBillIds(context)] };
  return playedDays.list(context, { adAccountId: { in: own }, billId, isSynced: true });
}

/** The fee on spend that has none yet, or this month's flat fee. */
function feeOf(context: TenantContext, client: AgencyClient): Fee | undefined {
  const { clientId, billingModel, feePercent, monthlyFeeTzs } = client;
  if (billingModel === 'flat_fee') {
    const month = startOfMonth(today());
    // The type allows undefined so that a row without a billId can be looked up too. Such a row
    // isn't voided, so it still blocks its month.
    const voided = new Set<string | undefined>(agency.voidedBillIds(context));
    // One live bill is enough to stop a second fee. If the month has a voided bill and a live one,
    // no fee is due; if the voided one stands alone, the month can be billed again.
    if (billedMonths.list(context, { clientId, month }).some(({ billId }) => !voided.has(billId))) return undefined;
    return {
      description: inBoth(['Monthly agency fee', 'Ada ya wakala ya mwezi']),
      amount: monthlyFeeTzs ?? 0,
      // Uses the month that was checked above, so the row matches the fee even if the bill is
      // raised just after the month turns.
      markBilled: (billId) => void billedMonths.insert(context, { clientId, month, billId }),
    };
  }
  if (billingModel !== 'percent_of_spend' || !feePercent) return undefined;
  const days = unbilledDays(context, clientId);
  // Each day is turned into shillings at its own currency before the sum, as a client's accounts
  // may differ in currency. Rounding waits until the fee: a spend of 12,345 at 10% is 1,234.5 and
  // is billed as 1,235.
  const spend = sumBy(days, (day) => day.spend * shillingsPer(day.currency));
  return {
    description: inBoth([
      `Agency fee: ${feePercent}% of TSh ${spend.toLocaleString('en-US')} ad spend`,
      `Ada ya wakala: ${feePercent}% ya matumizi ya matangazo ya TSh ${spend.toLocaleString('en-US')}`,
    ]),
    amount: Math.round((spend * feePercent) / 100),
    // Marks the very days that were summed and doesn't query again, so a day that came in
    // meanwhile stays unbilled. A day from a voided bill gets the new billId in place of the old
    // one.
    markBilled(billId) {
      for (const { dayId } of days) playedDays.update(context, dayId, { billId });
    },
  };
}

/** The price of the package. Without one it is the client's fee, which a flat fee's month bears once. */
function packageFeeOf(context: TenantContext, client: AgencyClient, packageId = client.packageId): Fee | undefined {
  // A package that isn't found counts as unpriced, like one whose price is missing or 0. Only then
  // does a flat-fee client go through feeOf and its check of the month; other cases go to
  // standingCharge.
  const isPriced = !!packages.find(context, packageId)?.priceTzs;
  return !isPriced && client.billingModel === 'flat_fee'
    ? feeOf(context, client)
    : agency.standingCharge(context, client, packageId);
}

function bill(context: AdsContext, id: string, chargeOf: (client: AgencyClient) => Fee | undefined) {
  const client = clients.get(context, id);
  const charge = chargeOf(client);
  // No fee and a fee of 0 end alike, before anything is logged or raised. refuseAds doesn't
  // return, so the charge is known to exist below.
  if (!charge?.amount) refuseAds(422, 'ads_fee_zero', ['There is nothing to bill.', 'Hakuna cha kutoza.']);
  logActivity(context, 'Invoice raised', client);
  const raised = agency.raiseBill(context, client, charge);
  // Has to follow raiseBill, which gives the billId. Without this step the next request would
  // charge the same days or month again.
  charge.markBilled?.(raised.billId);
  return raised;
}

/**
 * The caller's save runs first, as it is evaluated as an argument, so a save that throws leaves no
 * activity behind.
 */
function logged<Row extends { name: string }>(context: AdsContext, action: ActivityTitle, record: Row): Row {
  logActivity(context, action, record);
  return record;
}

export const adsAgencyArea = defineArea({
  modules: ['ads_manager'],
  routes: [
    serve('GET /ads-manager/clients', (context) => ({ clients: clients.list(context) })),
    serve('POST /ads-manager/clients', { body: clientInput }, (context) =>
      logged(context, 'Client added', agency.saveClient(context, context.body)),
    ),
    serve('POST /ads-manager/clients/:id', { body: clientInput }, (context) =>
      logged(context, 'Client changed', agency.saveClient(context, context.body, context.params.id)),
    ),

    serve('GET /ads-manager/clients/:id/bills', (context) => ({ bills: agency.billsOf(context, context.params.id) })),
    serve('POST /ads-manager/clients/:id/invoice', (context) =>
      bill(context, context.params.id, (client) => feeOf(context, client)),
    ),
    serve('POST /ads-manager/clients/:id/bill', { body: scopedBody({ packageId: optionalText }) }, (context) =>
      bill(context, context.params.id, (client) => packageFeeOf(context, client, context.body.packageId)),
    ),

    serve('GET /ads-manager/packages', (context) => ({ packages: packages.list(context) })),
    serve('POST /ads-manager/packages', { body: packageInput }, (context) =>
      logged(context, 'Package added', packages.insert(context, context.body)),
    ),
    serve('POST /ads-manager/packages/:packageId', { body: packageInput }, (context) =>
      logged(context, 'Package changed', packages.update(context, context.params.packageId, context.body)),
    ),
    serve('DELETE /ads-manager/packages/:packageId', (context) => {
      // Logged before the removal, because the name for the activity is read from the package
      // itself.
      logActivity(context, 'Package deleted', packages.get(context, context.params.packageId));
      agency.removePackage(context, context.params.packageId);
      return { ok: true };
    }),
  ],
});
