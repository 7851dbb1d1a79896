/*
 * Holds the two-language wording of the agency screens, plus small helpers that bring records into
 * one shape. Each vocabulary maps a stored code to its English and Swahili text, with a tone as an
 * optional third entry; forms take their options from it and badges their look.
 */
import type { AgencyClient, AgencyPackage, AsListed } from '#contract/agency/agency.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { vocabulary } from '#ui/vocabulary.ts';

export const billingModels = vocabulary({
  subscription: ['Package subscription', 'Usajili wa kifurushi'],
  flat_fee: ['Flat monthly fee', 'Ada ya kila mwezi'],
  percent_of_spend: ['Percentage of spend', 'Asilimia ya matumizi'],
});

export const billingCycles = vocabulary({
  monthly: ['monthly', 'kila mwezi'],
  quarterly: ['quarterly', 'kila robo mwaka'],
  yearly: ['yearly', 'kila mwaka'],
});

export const clientStatuses = vocabulary({
  active: ['Active', 'Hai', 'success'],
  paused: ['Paused', 'Amesitishwa', 'warning'],
  archived: ['Archived', 'Amehifadhiwa'],
});

export const billStatuses = vocabulary({
  active: ['Paid', 'Imelipwa', 'success'],
  pending_payment: ['Pending', 'Inasubiri', 'warning'],
  void: ['Void', 'Imebatilishwa', 'danger'],
});

export const checkoutReady = () =>
  lang('Invoice raised — checkout is ready', 'Ankara imetolewa — ukurasa wa malipo uko tayari');

/**
 * A package without a cycle is worded as monthly, the same default that the package form starts
 * with.
 */
export function packagePrice({ priceTzs, billingCycle }: AgencyPackage): string {
  return dotted(formatMoney(priceTzs), billingCycles.label(billingCycle || 'monthly'));
}

/**
 * A listed record may carry its key as `id`: { id: 'a1' } comes out with clientId 'a1' and no
 * `id`. A filled clientId wins.
 */
export function withClientId({ id, ...client }: AsListed<AgencyClient, 'clientId'>): AgencyClient {
  return { ...client, clientId: client.clientId || id || '' };
}

/**
 * The same rule for packages; with neither key the packageId is an empty string.
 */
export function withPackageId({ id, ...plan }: AsListed<AgencyPackage, 'packageId'>): AgencyPackage {
  return { ...plan, packageId: plan.packageId || id || '' };
}
