import type { AgencyClient, AgencyPackage, ClientBill } from '#contract/agency/agency.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import type { Result } from '#core/requests/request.ts';
import type { Resource } from '#core/requests/resource.ts';
import { billStatuses } from './agency-words.ts';

/** The client as it stands now. The server bills a fee that a colleague has changed since it was listed. */
export async function clientToBill(
  clients: Pick<Resource<AgencyClient[]>, 'reload'>,
  listed: AgencyClient,
): Promise<AgencyClient> {
  const read = await clients.reload({ quietly: true });
  return (read.ok && read.data.find(({ clientId }) => clientId === listed.clientId)) || listed;
}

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
