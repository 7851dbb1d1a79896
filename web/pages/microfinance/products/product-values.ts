/*
 * Converts a loan product between the saved record, the values that a form edits and the request
 * body, and words what it costs. `policyPricing` proposes a partial product from the settings,
 * `productValues` fills it or a saved one up to complete form values, and `productInput` turns
 * those back into what is sent. In the form values, null stands for an empty number and '' for a
 * choice not yet made. Rates are stored by the year, so the conversions both ways go through
 * `yearlyRate`.
 */
import type { ProductInput } from '#contract/microfinance/applications/application-requests.ts';
import {
  type ChargeType,
  INTEREST_METHODS,
  type LoanProduct,
  type PenaltyType,
} from '#contract/microfinance/applications/product.ts';
import { policyNumber } from '#contract/microfinance/lending-policy.ts';
import { sumBy } from '#contract/money.ts';
import type { TenantSettings } from '#contract/tenants/settings.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { percent, perMonth } from './product-words.ts';

/**
 * Number fields that may be empty. They hold null then, which keeps an empty field apart from a
 * typed 0 until `productInput` decides what to send.
 */
type Numbers =
  | 'minAmount'
  | 'maxAmount'
  | 'minDuration'
  | 'maxDuration'
  | 'rate'
  | 'processingFeeValue'
  | 'insuranceFeeValue'
  | 'legalFeeValue'
  | 'penaltyValue'
  | 'penaltyGraceDays'
  | 'loanOfficerLimit'
  | 'branchManagerLimit';

/**
 * Fields that keep the product's own types. They can be required in the form because
 * `productValues` has a default for each of them.
 */
type Chosen =
  | 'name'
  | 'productType'
  | 'interestMethod'
  | 'repaymentFrequency'
  | 'durationUnit'
  | 'feeCollectionMethod'
  | 'requiresCollateral'
  | 'collateralTypes'
  | 'requiresGuarantor'
  | 'minGuarantors';

/**
 * The complete state of the form. No key is optional, so a new field has to be given a value in
 * `productValues` as well.
 */
export type ProductValues = Required<Pick<LoanProduct, Chosen>> &
  Record<Numbers, number | null> &
  Record<'processingFeeType' | 'insuranceFeeType' | 'legalFeeType', ChargeType | ''> & {
    description: string;
    /** Empty until chosen, so that a monthly rate is never stored as a yearly one. */
    rateUnit: 'month' | 'year' | '';
    /**
     * Empty means no penalty: `productInput` then sends null for both the type and the value.
     */
    penaltyType: PenaltyType | '';
  };

/** A saved rate comes back by the month, as the list shows it, unless it is no round figure then. */
function shownRate({
  productId,
  interestRatePerAnnum: rate,
}: Partial<LoanProduct>): Pick<ProductValues, 'rate' | 'rateUnit'> {
  // Only a missing rate is left empty; a stored rate of 0 is kept.
  if (rate === undefined) return { rate: null, rateUnit: '' };
  const monthly = Number((rate / 12).toFixed(2));
  // The month is used only if it converts back to the very same yearly rate. 13.2 gives 1.1 and
  // again 13.2, but 20 gives 1.67 and then 20.04, so 20 is shown by the year and saving it
  // unchanged cannot shift it. A product without an id, such as a policy proposal, also stays
  // yearly.
  return productId && yearlyRate({ rate: monthly, rateUnit: 'month' }) === rate
    ? { rate: monthly, rateUnit: 'month' }
    : { rate, rateUnit: 'year' };
}

/** As the list and the payout take it: a charge whose type an old product lacks is in percent. */
const chargeTypeOf = (type: ChargeType | null | undefined, value: number | null | undefined) =>
  type || (value ? 'percentage' : '');

/**
 * Accepts a partial product, so an empty object, a policy proposal and a saved record all pass
 * through here. `??` keeps a stored 0 or false and replaces only null and undefined.
 * `minGuarantors` uses `||` instead, so a stored 0 starts at 1 once guarantors are required.
 */
export function productValues(product: Partial<LoanProduct>): ProductValues {
  return {
    name: product.name ?? '',
    description: product.description ?? '',
    productType: product.productType ?? 'business',
    minAmount: product.minAmount ?? null,
    maxAmount: product.maxAmount ?? null,
    minDuration: product.minDuration ?? null,
    maxDuration: product.maxDuration ?? null,
    durationUnit: product.durationUnit ?? 'months',
    repaymentFrequency: product.repaymentFrequency ?? 'monthly',
    ...shownRate(product),
    interestMethod: product.interestMethod ?? 'flat_rate',
    processingFeeType: chargeTypeOf(product.processingFeeType, product.processingFeeValue),
    processingFeeValue: product.processingFeeValue ?? null,
    feeCollectionMethod: product.feeCollectionMethod ?? 'upfront',
    insuranceFeeType: chargeTypeOf(product.insuranceFeeType, product.insuranceFeeValue),
    insuranceFeeValue: product.insuranceFeeValue ?? null,
    legalFeeType: chargeTypeOf(product.legalFeeType, product.legalFeeValue),
    legalFeeValue: product.legalFeeValue ?? null,
    penaltyType: product.penaltyType ?? '',
    penaltyValue: product.penaltyValue ?? null,
    penaltyGraceDays: product.penaltyGraceDays ?? null,
    loanOfficerLimit: product.loanOfficerLimit ?? null,
    branchManagerLimit: product.branchManagerLimit ?? null,
    requiresCollateral: product.requiresCollateral ?? false,
    collateralTypes: product.collateralTypes ?? [],
    requiresGuarantor: product.requiresGuarantor ?? false,
    minGuarantors: product.minGuarantors || 1,
  };
}

/** What the lending policy proposes for a new product. */
export function policyPricing(settings: TenantSettings | undefined): Partial<LoanProduct> {
  // This and the next two numbers are proposed only when above 0. Otherwise their keys are left
  // out of the result, and `productValues` treats them as not set.
  const rate = policyNumber(settings, 'mfPolicyDefaultRate');
  const fee = policyNumber(settings, 'mfPolicyProcessingFee');
  const penalty = policyNumber(settings, 'mfPolicyLatePenalty');
  // Read directly and checked by type below, because here 0 is a valid setting that must be told
  // apart from a missing one.
  const grace = settings?.mfPolicyGracePeriodDays;
  // A method that is not in `INTEREST_METHODS` becomes undefined, and `productValues` then falls
  // back to 'flat_rate'.
  return {
    interestMethod: INTEREST_METHODS.find((method) => method === settings?.mfPolicyInterestMethod),
    ...(rate > 0 && { interestRatePerAnnum: rate }),
    ...(fee > 0 && { processingFeeType: 'percentage', processingFeeValue: fee }),
    ...(penalty > 0 && { penaltyType: 'percentage_arrears', penaltyValue: penalty }),
    ...(typeof grace === 'number' && grace >= 0 && { penaltyGraceDays: grace }),
  };
}

/** Rounded, since 12 × 1.1 is not quite 13.2 in binary. */
function yearlyRate({ rate, rateUnit }: Pick<ProductValues, 'rate' | 'rateUnit'>): number {
  // A missing rate counts as 0, and every unit but 'month' leaves the number as it is. With 1.1 by
  // the month, 1.1 × 12 gives 13.2.
  return Number(((rate ?? 0) * (rateUnit === 'month' ? 12 : 1)).toFixed(6));
}

/** A charge whose type is not chosen has no value. */
export function productInput({ rate, rateUnit, ...values }: ProductValues): ProductInput {
  // The spread must stay first, since the lines after it replace some of its fields. `rate` and
  // `rateUnit` were taken out in the parameter list and so do not reach the request; they are sent
  // as one yearly rate. A value left over from a cleared choice is dropped too: a fee of 5 whose
  // type is now '' is sent as null, and the collateral types and guarantor count are emptied when
  // their switch is off.
  return {
    ...values,
    name: values.name.trim(),
    interestRatePerAnnum: yearlyRate({ rate, rateUnit }),
    minAmount: values.minAmount ?? 0,
    maxAmount: values.maxAmount ?? 0,
    minDuration: values.minDuration ?? 0,
    maxDuration: values.maxDuration ?? 0,
    processingFeeType: values.processingFeeType || null,
    processingFeeValue: values.processingFeeType ? values.processingFeeValue : null,
    insuranceFeeType: values.insuranceFeeType || null,
    insuranceFeeValue: values.insuranceFeeType ? values.insuranceFeeValue : null,
    legalFeeType: values.legalFeeType || null,
    legalFeeValue: values.legalFeeType ? values.legalFeeValue : null,
    penaltyType: values.penaltyType || null,
    penaltyValue: values.penaltyType ? values.penaltyValue : null,
    collateralTypes: values.requiresCollateral ? values.collateralTypes : [],
    minGuarantors: values.requiresGuarantor ? values.minGuarantors : 0,
  };
}

/**
 * Tests the prefix, so a longer type name that begins with 'flat' also counts as an amount of
 * money, while 'percentage_arrears' does not.
 */
export const isInShillings = (type: string) => type.startsWith('flat');

/** The fees that there are for every product. */
function policyFees(settings: TenantSettings | undefined): string {
  // Both policy fees are percentages, and one that is 0 is left out. With neither set, there is
  // nothing to join.
  const restructuring = policyNumber(settings, 'mfPolicyRestructuringFee');
  const recovery = policyNumber(settings, 'mfPolicyRecoveryFee');
  return dotted(
    restructuring > 0 && lang('restructure ', 'kurekebisha ') + percent(restructuring),
    recovery > 0 && lang('recovery ', 'ukusanyaji ') + percent(recovery),
  );
}

/** What a loan of one month costs when repaid on time, and what is charged only if something happens. */
export function costSummary(values: ProductValues, settings: TenantSettings | undefined) {
  // A rate of 0 still gets a summary; only an empty rate or an unchosen unit stops it, as no
  // monthly cost can be told then.
  if (values.rate === null || !values.rateUnit) return undefined;
  // Pairs each fee's type with its value through computed keys. `as const` is needed so that the
  // built names are known fields and not plain strings. Fees without a chosen type are dropped,
  // even if a number is still in their field.
  const fees = (['processingFee', 'insuranceFee', 'legalFee'] as const)
    .map((fee) => ({ type: values[`${fee}Type`], value: values[`${fee}Value`] }))
    .filter(({ type }) => type);
  // Money and percentages cannot be added together, so flat fees are summed apart from the rest.
  const flat = sumBy(fees, ({ type, value }) => (type === 'flat' ? value : 0));
  const share = sumBy(fees, ({ type, value }) => (type === 'flat' ? 0 : value));
  // Goes through the yearly rate so that both units end up by the month: 24 a year and 2 a month
  // each give 2.
  const interest = yearlyRate(values) / 12;

  // A penalty value counts only while a type is chosen, as in `productInput`.
  const penalty = values.penaltyType ? (values.penaltyValue ?? 0) : 0;
  const conditional = dotted(
    penalty > 0 &&
      lang('late ', 'kuchelewa ') + (isInShillings(values.penaltyType) ? formatMoney(penalty) : perMonth(penalty)),
    policyFees(settings),
  );
  // With no percentage fees, the breakdown names the interest alone.
  const feeShare = share ? ` + ${percent(share)}${lang(' fees', ' ada')}` : '';
  // With 2% interest, 2% in fees and a flat 10,000, `onTime` gives 4% plus the amount, and `parts`
  // splits the 4% again. `conditional` stays empty, without its lead-in, when there is neither a
  // penalty nor a policy fee.
  return {
    onTime:
      lang('1 month, on time: ', 'Mwezi 1, kwa wakati: ') +
      percent(interest + share) +
      (flat ? ` + ${formatMoney(flat)}` : ''),
    parts: `(${percent(interest)}${lang(' interest', ' riba')}${feeShare})`,
    conditional: conditional && lang('Only if it happens: ', 'Ikitokea tu: ') + conditional,
  };
}

export function policyFeesLine(settings: TenantSettings | undefined): string {
  const fees = policyFees(settings);
  // An empty list of fees is returned as it is, so the lead-in never stands alone.
  return fees && lang('The lending policy adds: ', 'Sera ya mikopo huongeza: ') + fees;
}
