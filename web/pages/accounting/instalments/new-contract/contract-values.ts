/*
 * Holds the values of the new contract form and the rules that apply to them, without any drawing.
 * A form starts from blankContract; matchBuyer, toldApart and planTerms return partial values to
 * be merged into it, and leave their arguments unchanged. The problem functions check one part and
 * name a refusal or return undefined. At the end requestBody turns the values into what the
 * service accepts. Items are read through readItems throughout, so checks, totals and the request
 * agree on what counts as an item.
 */
import type { InstalmentRefusal } from '#contract/accounting/instalment-refusals.ts';
import { cashTotal, minimumDeposit } from '#contract/accounting/instalment-rules.ts';
import type {
  ContractInput,
  ContractItem,
  DeliveryTerms,
  Frequency,
  PaymentPlan,
  PricingMethod,
  ReceiptMethod,
} from '#contract/accounting/instalment-sale.ts';
import type { Customer } from '#contract/accounting/party.ts';
import { today } from '#contract/calendar-day.ts';
import { isSameName } from '#contract/name-key.ts';
import { normalizePhone } from '#contract/phone-number.ts';

const BLANK_TEXTS = {
  customerId: '',
  customerName: '',
  customerPhone: '',
  customerNationalId: '',
  customerEmail: '',
  customerAddress: '',
  customerOccupation: '',
  customerEmployer: '',
  guarantorName: '',
  guarantorPhone: '',
  guarantorNationalId: '',
  guarantorRelationship: '',
  guarantorAddress: '',
  title: '',
  planId: '',
  depositReference: '',
  agreementDate: '',
  firstDueDate: '',
  deliveryDate: '',
  salesPersonName: '',
  specialTerms: '',
  notes: '',
};

type NumberName =
  | 'contractPrice'
  | 'markupPercent'
  | 'installmentAmount'
  | 'intervalDays'
  | 'installmentCount'
  | 'depositAmount'
  | 'depositPaidNow'
  | 'processingFee';

/** Null where no number was given: 0 is one. */
const BLANK_NUMBERS: Record<NumberName, number | null> = {
  contractPrice: null,
  markupPercent: null,
  installmentAmount: null,
  intervalDays: null,
  installmentCount: null,
  depositAmount: null,
  depositPaidNow: null,
  processingFee: null,
};

/**
 * Derived from the blank constants, so a text added to BLANK_TEXTS is at once part of the form's
 * type and its starting values.
 */
type Typed = typeof BLANK_TEXTS & typeof BLANK_NUMBERS;

/**
 * Fields optional in a contract item are required in a row, since each form field needs a value to
 * start from; readItems turns the blank ones back to undefined.
 */
export type ItemRow = Required<ContractItem>;

export interface ContractValues extends Typed {
  items: ItemRow[];
  pricingMethod: PricingMethod;
  frequency: Frequency;
  depositMethod: ReceiptMethod;
  deliveryTerms: DeliveryTerms;
  skipSundays: boolean;
  allowLowDeposit: boolean;
  ownershipRetained: boolean;
}

export function blankItem(): ItemRow {
  const texts = { description: '', identifier: '', details: '', productId: '' };
  return { ...texts, category: 'general_goods', quantity: 1, unitCashPrice: 0, notAVehicle: false };
}

export function blankContract(processingFee: number | null = null): ContractValues {
  // The blanks come first because later entries win: agreementDate, installmentCount and
  // processingFee would otherwise end up blank.
  return {
    ...BLANK_TEXTS,
    ...BLANK_NUMBERS,
    items: [blankItem()],
    agreementDate: today(),
    pricingMethod: 'fixed_price',
    frequency: 'monthly',
    installmentCount: 6,
    processingFee,
    depositMethod: 'cash',
    deliveryTerms: 'on_signing',
    skipSundays: false,
    allowLowDeposit: false,
    ownershipRetained: true,
  };
}

/** A row with neither a description nor a price is not an item, and a blank quantity is 1. */
export function readItems(rows: readonly ItemRow[]): ContractItem[] {
  // Filtering comes before mapping, so a quantity, category or identifier alone does not keep a
  // row. A row with a price but no description is kept, for goodsProblem to report it as
  // incomplete.
  return rows
    .filter((row) => row.description.trim() || row.unitCashPrice)
    .map((row) => ({
      ...row,
      description: row.description.trim(),
      identifier: row.identifier.trim(),
      details: row.details.trim(),
      quantity: row.quantity || 1,
      productId: row.productId || undefined,
      notAVehicle: row.notAVehicle || undefined,
    }));
}

/** The fields that only some choices call for. The others are neither shown nor sent. */
export function calledFor({ pricingMethod, frequency, deliveryTerms }: ContractValues) {
  return {
    contractPrice: pricingMethod === 'fixed_price',
    markupPercent: pricingMethod === 'markup',
    installmentAmount: pricingMethod === 'fixed_installment',
    intervalDays: frequency === 'custom_days',
    deliveryDate: deliveryTerms === 'scheduled',
  };
}

export function requestBody(values: ContractValues): ContractInput {
  const { pricingMethod, frequency, depositMethod, deliveryTerms, skipSundays, ownershipRetained } = values;
  // Typed as a plain record so that any field name can be looked up. A name that calledFor does
  // not mention gives undefined, which is not false, so it is sent whatever the terms are.
  const isCalledFor: Record<string, boolean> = calledFor(values);
  // 0 counts as given, which is why this is not a plain truth test: a fee of 0 is an answer, and
  // null is none.
  const isGiven = (value: unknown) => value !== '' && value !== null && value !== false;
  const filled = Object.entries(values).filter(([name, value]) => isGiven(value) && isCalledFor[name] !== false);
  const items = readItems(values.items);
  // The entries after the spread replace what the filter let through or left out. The raw rows
  // give way to the items read above, and a skipSundays or ownershipRetained of false, which the
  // filter drops, is sent after all. The contract takes the category of its first item.
  return {
    ...Object.fromEntries(filled),
    items,
    category: items[0]?.category ?? 'general_goods',
    pricingMethod,
    frequency,
    depositMethod,
    deliveryTerms,
    skipSundays,
    ownershipRetained,
  };
}

/**
 * The buyer's name is checked first, so one problem is named at a time. Whether a guarantor is
 * needed is for the caller to say; a name of spaces counts as missing.
 */
export function buyerProblem(values: ContractValues, needsGuarantor: boolean): InstalmentRefusal | undefined {
  if (!values.customerName.trim()) return 'customer_name_required';
  return needsGuarantor && !values.guarantorName.trim() ? 'guarantor_required' : undefined;
}

export function goodsProblem(values: ContractValues): InstalmentRefusal | undefined {
  const items = readItems(values.items);
  // This has to come before the next check, since every is true for an empty list and would pass a
  // contract without goods.
  if (items.length === 0) return 'contract_items_required';
  return items.every((item) => item.description && item.unitCashPrice > 0) ? undefined : 'item_incomplete';
}

/**
 * The customer of the typed name fills the contact fields that are empty, or still hold another customer's details.
 * Whoever takes the place of a known customer gets nothing of theirs.
 */
export function matchBuyer(values: ContractValues, customers: readonly Customer[]): Partial<ContractValues> {
  const customer = customers.find(({ displayName }) => isSameName(displayName, values.customerName));
  // The buyer linked before this match, found by the id still in the form. The caller must
  // therefore merge the result, or the next match would compare against an outdated link.
  const former = customers.find(({ customerId }) => customerId === values.customerId);
  function detail(typed: string, name: 'phone' | 'email' | 'address'): string {
    // An unknown name keeps what was typed, except a detail equal to the former buyer's. With no
    // former buyer the comparison is with undefined, so even an empty text is simply kept.
    if (!customer) return typed === former?.[name] ? '' : typed;
    // A text that some other customer has is taken as left over from them and gives way; one that
    // nobody else has is kept, even where it differs from this customer's own. In the tests '0713'
    // stays for a book of one whose phone is '0754'.
    const isFree = !typed || customers.some((other) => other !== customer && other[name] === typed);
    return isFree ? (customer[name] ?? '') : typed;
  }
  // An empty customerId unlinks the buyer. The last three fields are not read from the book, so
  // there is nothing to compare them with: they are emptied when a known buyer is replaced, and
  // left alone when the same one is matched again or none was linked.
  return {
    customerId: customer?.customerId ?? '',
    customerPhone: detail(values.customerPhone, 'phone'),
    customerEmail: detail(values.customerEmail, 'email'),
    customerAddress: detail(values.customerAddress, 'address'),
    ...(former && former !== customer && { customerNationalId: '', customerOccupation: '', customerEmployer: '' }),
  };
}

/** The customer of the typed name, where the typed phone is not known to be theirs. */
export function otherNamesake(
  { customerId, customerPhone }: ContractValues,
  customers: readonly Customer[],
): Customer | undefined {
  // Looked up by the linked id rather than by name, so matchBuyer must have been merged first;
  // without a link the result is undefined.
  const known = customers.find((customer) => customer.customerId === customerId);
  // Phones are compared in normalized form, so a number merely written another way need not count
  // as a different person. A blank phone raises no question.
  const isTheirs = !customerPhone.trim() || normalizePhone(known?.phone) === normalizePhone(customerPhone);
  return isTheirs ? undefined : known;
}

/** A buyer who only shares the name gets the phone number added to it, and keeps none of the namesake's details. */
export function toldApart(
  { customerName, customerPhone, customerEmail, customerAddress }: ContractValues,
  { email, address }: Customer,
): Partial<ContractValues> {
  // The id is emptied so that the contract is not tied to the namesake. Expects a filled phone, as
  // otherNamesake requires before it returns a customer: 'Asha Juma' with 0655 becomes 'Asha Juma
  // (0655)'.
  return {
    customerId: '',
    customerName: `${customerName.trim()} (${customerPhone.trim()})`,
    customerEmail: customerEmail === email ? '' : customerEmail,
    customerAddress: customerAddress === address ? '' : customerAddress,
  };
}

/**
 * The numbers a plan would fill in, undefined where it leaves them open. With no plan all five are
 * undefined.
 */
export function planNumbers({ items }: ContractValues, plan: PaymentPlan | undefined) {
  const {
    intervalDays,
    installmentCount,
    markupPercent,
    installmentAmount,
    minimumDepositPercent: percent,
  } = plan ?? {};
  // A plan holds a percentage, but the form an amount, so the deposit is worked out from the goods
  // as they stand at the call. A missing or 0 percentage sets no deposit.
  const depositAmount = percent ? minimumDeposit(cashTotal(readItems(items)), percent) : undefined;
  return { intervalDays, installmentCount, markupPercent, installmentAmount, depositAmount };
}

/** What the plan leaves open stays as typed, but not as the plan chosen before it had filled it in. */
export function planTerms(values: ContractValues, plan: PaymentPlan, former?: PaymentPlan): Partial<ContractValues> {
  const [filled, replaced] = [planNumbers(values, plan), planNumbers(values, former)];
  // What the new plan gives wins, even a 0. Otherwise a value equal to the former plan's is
  // cleared: a markup of 20 that came from that plan becomes null, while 9 instalments it did not
  // set stay. Without a former plan the comparison is with undefined, which no form value is, so
  // everything typed is kept.
  const numberOf = (name: keyof typeof filled) =>
    filled[name] ?? (values[name] === replaced[name] ? null : values[name]);
  return {
    pricingMethod: plan.pricingMethod,
    frequency: plan.frequency,
    skipSundays: plan.skipSundays ?? values.skipSundays,
    intervalDays: numberOf('intervalDays'),
    installmentCount: numberOf('installmentCount'),
    markupPercent: numberOf('markupPercent'),
    installmentAmount: numberOf('installmentAmount'),
    depositAmount: numberOf('depositAmount'),
  };
}
