/*
 * Builds the valibot schemas for the sales side: stock vehicles, instalment plans, sales, and the
 * actions taken on an agreement afterwards. Schedule terms are shared by plans and sales, and a
 * full sale adds the buyer and guarantor to the terms. The later actions start from one required
 * `agreementId`, except a reversal, which names a payment.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { frequency, method } from '../../accounting/instalment-sale.ts';
import {
  optionalDay,
  optionalLongText,
  requiredLongText,
  requiredName,
  requiredText,
  shortText,
  wholeNumber,
} from '../../field-shapes.ts';
import { money, someMoney } from '../input-shapes.ts';

const text = v.optional(shortText);
const days = v.optional(wholeNumber(0, 3650));
/**
 * Zero and `most` are both accepted, and so are fractions such as 12.5.
 */
const percent = (most: number) => v.optional(v.pipe(v.number(), v.minValue(0), v.maxValue(most)));

export const salesVehicleInput = v.object({
  stockNumber: text,
  category: text,
  make: requiredName(inBoth(['Enter the make.', 'Weka mtengenezaji wa gari.'])),
  model: text,
  year: v.optional(wholeNumber(1900, 2200)),
  color: text,
  chassisNumber: text,
  engineNumber: text,
  plateNumber: text,
  logbookStatus: text,
  cashPrice: someMoney,
  contractPrice: money,
  minimumDepositAmount: money,
  notes: optionalLongText,
});

/**
 * Each term is optional, so a plan or a sale may leave some unset. `skipSundays` also takes the
 * words `true` and `false`, and compares them as text because `Boolean('false')` would be true.
 * Left out, it stays undefined and doesn't become false.
 */
const scheduleTerms = {
  frequency: v.optional(frequency),
  intervalDays: days,
  installmentCount: v.optional(v.number()),
  pricingMethod: v.optional(v.picklist(['fixed_price', 'markup', 'fixed_installment', 'none'])),
  markupPercent: percent(1000),
  installmentAmount: money,
  skipSundays: v.optional(
    v.pipe(
      v.union([v.boolean(), v.picklist(['true', 'false'])]),
      v.transform((value) => String(value) === 'true'),
    ),
  ),
};

export const planInput = v.object({
  ...scheduleTerms,
  name: requiredName(inBoth(['Give the plan a name.', 'Upe mpango jina.'])),
  category: text,
  minimumDepositPercent: percent(100),
});

/** What is fixed once a sale is booked. */
export const saleTermsInput = v.object({
  ...scheduleTerms,
  saleType: v.picklist(['contract', 'cash']),
  salesVehicleId: requiredText(inBoth(['Choose a vehicle.', 'Chagua gari.'])),
  planId: text,
  cashPrice: money,
  contractPrice: money,
  depositAmount: money,
  depositPaidNow: money,
  depositMethod: v.optional(method),
  handoverDate: optionalDay,
  firstDueDate: optionalDay,
});

export const saleInput = v.object({
  ...saleTermsInput.entries,
  customerId: text,
  customerName: requiredName(inBoth(['Enter the buyer’s name.', 'Weka jina la mnunuzi.'])),
  customerPhone: text,
  customerNationalId: text,
  customerAddress: text,
  guarantorName: text,
  guarantorPhone: text,
  guarantorNationalId: text,
  depositReference: text,
  notes: optionalLongText,
});

const ofAgreement = { agreementId: requiredText(inBoth(['Choose a contract.', 'Chagua mkataba.'])) };

/**
 * A payment without a method is taken as `cash`, so the parsed result has one even when the sender
 * gave none.
 */
export const paymentInput = v.object({
  ...ofAgreement,
  amount: someMoney,
  paidAt: optionalDay,
  method: v.optional(method, 'cash'),
  /** A cancelled contract whose money, held for the buyer, pays this one. */
  fromAgreementId: text,
  provider: text,
  reference: text,
  payerName: text,
});

export const repossessionInput = v.object({
  ...ofAgreement,
  reason: text,
  noticeDate: optionalDay,
  noticeDays: days,
  recoveredByName: text,
  notes: optionalLongText,
});

export const agreementInput = v.object(ofAgreement);

/**
 * Here `frequency` and `installmentCount` are required, unlike in `scheduleTerms`, so a new
 * schedule must state its rhythm and length again.
 */
export const rescheduleInput = v.object({
  ...ofAgreement,
  frequency,
  installmentCount: v.number(),
  intervalDays: days,
  firstDueDate: optionalDay,
  extraCharge: money,
  reason: requiredLongText,
});

export const waiverInput = v.object({ ...ofAgreement, amount: someMoney, reason: requiredLongText });
export const transferInput = v.object({ ...ofAgreement, plateNumber: shortText });
export const reversalInput = v.object({ paymentId: requiredText(), reason: requiredLongText });

/**
 * The signature travels as a PNG data URL within the text itself. The limit counts characters,
 * prefix included, and base64 spends four characters on three bytes, so 300,000 characters hold
 * just under 225,000 bytes of image.
 */
export const signingInput = v.object({
  ...ofAgreement,
  signedByName: requiredName(),
  buyerSignatureRef: v.pipe(
    v.string(),
    v.maxLength(300_000),
    v.regex(/^data:image\/png;base64,[A-Za-z\d+/=]+$/u, inBoth(['Draw the signature.', 'Chora sahihi.'])),
  ),
});
