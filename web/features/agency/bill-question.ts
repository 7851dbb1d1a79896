import type { AgencyClient, AgencyPackage, ClientBill } from '#contract/agency/agency.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import type { Result } from '#core/requests/request.ts';
import { billStatuses } from './agency-words.ts';

/** What a bill for the client comes to: the package's price, else the monthly fee. Nothing when there is neither. */
export function standingFee(client: AgencyClient, packages: readonly AgencyPackage[], packageId?: string): string {
  const price = packages.find((plan) => plan.packageId === packageId)?.priceTzs || client.monthlyFeeTzs;
  return price ? formatMoney(price) : '';
}

function latestBill(bills: Result<ClientBill[]>): string {
  if (!bills.ok) return lang('The latest bill could not be read.', 'Ankara ya karibuni haikuweza kusomwa.');
  const [latest] = bills.data;
  if (!latest) return lang('There is no earlier bill.', 'Hakuna ankara ya awali.');
  const status = billStatuses.label(latest.status);
  const state = lang(`Latest bill: ${status}.`, `Ankara ya karibuni: ${status}.`);
  const another = lang('This raises another one.', 'Hii itatoa nyingine.');
  return latest.status === 'pending_payment' ? `${state} ${another}` : state;
}

/** Asked before a client is billed. `charge` is the amount, or how it is worked out. */
export function billQuestion({ name }: AgencyClient, charge: string, bills: Result<ClientBill[]>): string {
  const question = charge
    ? lang(`Raise an invoice for ${name}: ${charge}?`, `Toa ankara kwa ${name}: ${charge}?`)
    : lang(`Raise an invoice for ${name}?`, `Toa ankara kwa ${name}?`);
  return `${question} ${latestBill(bills)}`;
}
