import { listedWord, RECOVERY_RULES } from '#contract/farming/scheme-words.ts';
import {
  detail,
  type Details,
  farmerIdOf,
  isRecoverable,
  issuedValue,
  type Settlement,
} from '#contract/farming/scheme.ts';
import { calculatedNet, couldDeductMore, deductedFor, deductionsOf, isUnpriced } from '#contract/farming/settling.ts';
import { roundMoney, sumBy, toAmount } from '#contract/money.ts';
import { isSameName } from '#contract/name-key.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { recordsByFarmer } from './farmer-rules.ts';
import { contracts, farmers, idOfInput, idOfSettlement, inputIssues, referenceTo, settlements } from './scheme-data.ts';

export const settlementCalled = (reference = '') =>
  settlements.data?.find((own) => isSameName(idOfSettlement(own), reference));

/** What the review's amount starts with: what is to be paid, or what a harvest without a price is worth. */
export function amountToReview(settlement: Settlement | undefined): string {
  if (!settlement) return '';
  return String((isUnpriced(settlement) ? settlement.grossAmount || '' : settlement.netPayable) ?? '');
}

/** Beside an amount that was changed: what the price and the inputs had made of it. */
export function calculatedShown(settlement: Settlement, amount = settlement.netPayable): string | undefined {
  const calculated = calculatedNet(settlement);
  if (calculated === undefined || calculated === amount || isUnpriced(settlement)) return undefined;
  return settlement.worth === 0
    ? lang('No price was agreed: entered in the review', 'Hakuna bei iliyokubaliwa: kiliwekwa kwenye ukaguzi')
    : lang(`Calculated: ${formatMoney(calculated)}`, `Kilichokokotolewa: ${formatMoney(calculated)}`);
}

/** What the farmer still owes for each input, with what the `waiting` settlements deduct until they are reviewed. */
function openInputs(settlement: Settlement, waiting: readonly Settlement[] = []) {
  return (inputIssues.data ?? [])
    .filter((input) => farmerIdOf(input) === farmerIdOf(settlement) && isRecoverable(input))
    .toReversed()
    .map((input) => {
      const inputId = idOfInput(input);
      return { inputId, open: roundMoney(issuedValue(input) - (input.recovered ?? 0) + deductedFor(waiting, inputId)) };
    });
}

const named = (inputs: ReturnType<typeof openInputs>) =>
  inputs
    .filter(({ open }) => open > 0)
    .map(({ inputId, open }) => `${inputId} ${formatMoney(open)}`)
    .join(', ');

/** Before the farmer is paid in full: what was issued, or freed by a voided harvest, since the approval. */
function missedInputs(settlement: Settlement): string | undefined {
  const missed = couldDeductMore(settlement) && named(openInputs(settlement));
  if (!missed) return undefined;
  return lang(
    `Not deducted: ${missed}. To deduct it, choose “Send back” first.`,
    `Haijakatwa: ${missed}. Ili kuikata, chagua “Rudisha” kwanza.`,
  );
}

/** The farmer's open inputs, and what they leave of the harvest's worth. */
function valuedAt(settlement: Settlement, worth: number): string {
  const isWaiting = (own: Settlement) => own.status === 'pending_review' && farmerIdOf(own) === farmerIdOf(settlement);
  const valued = { ...settlement, grossAmount: worth };
  const waiting = (settlements.data ?? []).filter(isWaiting).toReversed();
  const inputs = openInputs(settlement, waiting);
  const all = waiting.map((own) => (own === settlement ? valued : own));
  const deducted = sumBy(deductionsOf(all, inputs).get(valued) ?? [], ({ amount }) => amount);
  const open = named(inputs);
  const left = formatMoney(worth - deducted);
  return [
    lang('No price was agreed: enter what the harvest is worth.', 'Hakuna bei iliyokubaliwa: weka thamani ya mavuno.'),
    open && lang(`Inputs to deduct: ${open}.`, `Pembejeo za kukatwa: ${open}.`),
    worth > 0 && lang(`Left to pay: ${left}.`, `Kitakacholipwa: ${left}.`),
  ]
    .filter(Boolean)
    .join(' ');
}

export function amountHint({ Settlement: reference, 'Net payable': typed }: Details): string | undefined {
  const settlement = settlementCalled(reference);
  if (!settlement) return undefined;
  if (isUnpriced(settlement)) return valuedAt(settlement, toAmount(typed));
  const calculated = calculatedShown(settlement, typed ? toAmount(typed) : settlement.netPayable);
  return [calculated, missedInputs(settlement)].filter(Boolean).join('. ') || undefined;
}

/** The recovery type that follows from the farmer's contract. */
export function agreedRecovery(reference = ''): string {
  const farmer = farmers.data?.find((known) => isSameName(referenceTo(known), reference));
  const own = farmer ? recordsByFarmer(contracts.data ?? [])(farmer) : [];
  const recovers = own
    .filter(({ status }) => status?.toLowerCase() === 'active')
    .map((contract) => listedWord(RECOVERY_RULES, contract.recoveryRule || detail(contract, 'Recovery rule')))
    .includes('Recoverable inputs');
  return recovers ? 'Recoverable' : '';
}
