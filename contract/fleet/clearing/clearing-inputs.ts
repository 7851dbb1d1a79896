/*
 * Valibot schemas for what may be entered about a clearing job and its packages, charges,
 * quotations, ledger, customs papers, permits and bonds. Common fields are kept as plain objects
 * and spread into several schemas, so a change to one of them reaches every schema that uses it.
 * Each schema checks its fields one by one and compares none with another.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { optionalDay, requiredName, requiredText, shortText, unitAmount, wholeNumber } from '../../field-shapes.ts';
import { fileRef, fileRefs, moment, money, oneOf } from '../input-shapes.ts';
import { STATUS_FLOW } from '../record-types.ts';

const text = v.optional(shortText);
/**
 * An absent list passes, and one of more than 100 entries is refused. The type parameter keeps the
 * entry's own type in the inferred result.
 */
const list = <Entry extends v.GenericSchema>(entry: Entry) => v.optional(v.pipe(v.array(entry), v.maxLength(100)));
/**
 * Packages, charges, declarations and milestones must name a job. Ledger entries and permits use
 * an optional field of the same name, so they can stand without one.
 */
const clearingJobId = requiredText(inBoth(['Choose a clearing job.', 'Chagua kazi ya ugomboaji.']));

export const jobInput = v.object({
  jobNumber: text,
  clientId: text,
  clientName: requiredName(inBoth(['Name the client.', 'Taja mteja.'])),
  transportMode: text,
  containerNumber: text,
  blNumber: text,
  awbNumber: text,
  originPort: text,
  portPoint: text,
  carrierName: text,
  vesselFlightTruck: text,
  eta: optionalDay,
  legs: list(v.object({ from: text, to: text, mode: text, eta: text })),
  cargoDescription: text,
  chargeAmount: money,
  clearingAgent: text,
  documentChecklist: list(
    v.object({
      key: text,
      label: text,
      status: oneOf(['missing', 'pending', 'uploaded', 'verified']),
      documentRef: fileRef,
    }),
  ),
});

export const packageInput = v.object({
  clearingJobId,
  packageNumber: text,
  containerNumber: text,
  packageType: text,
  containerSize: text,
  description: text,
  quantity: v.optional(unitAmount),
  gateStatus: oneOf(['not_received', 'gate_in', 'gate_out']),
  warehouseReceiptNumber: text,
  binLocation: text,
  receivedAt: moment,
  gateInAt: moment,
  documentRefs: fileRefs,
  status: oneOf(['expected', 'in_warehouse', 'held', 'released', 'delivered']),
});

/**
 * Not a schema yet: `v.object` wraps it only after other fields have joined it.
 */
const priced = {
  chargeName: requiredName(inBoth(['Name the charge.', 'Taja tozo.'])),
  unitAmount: v.optional(unitAmount),
  category: text,
  chargeType: text,
  taxTreatment: text,
};
/**
 * Both may be left out. `headAmount` then counts a quantity of 1, and `isBillable` takes a missing
 * tick as billable, so a unit amount of 5000 alone is quoted at 5000.
 */
const chargeHead = { ...priced, quantity: v.optional(unitAmount), billableToClient: v.optional(v.boolean()) };

export const rateCardInput = v.object({
  ...priced,
  name: requiredName(),
  chargeCode: text,
  transportMode: text,
  supplierName: text,
  status: oneOf(['active', 'inactive']),
});

export const quotationInput = v.object({
  quotationNumber: text,
  clientId: text,
  clientName: requiredName(inBoth(['Name the client.', 'Taja mteja.'])),
  origin: text,
  destination: text,
  portPoint: text,
  transportMode: text,
  cargoDescription: text,
  lines: list(v.object(chargeHead)),
  status: oneOf(['draft', 'sent', 'accepted', 'rejected']),
});

/**
 * `totalAmount` is taken as entered and not compared with quantity times unit amount.
 */
export const chargeInput = v.object({
  ...chargeHead,
  clearingJobId,
  chargeCode: text,
  totalAmount: money,
  payableToSupplier: v.optional(v.boolean()),
  supplierName: text,
  status: oneOf(['draft', 'approved', 'paid', 'cancelled']),
});

/**
 * `ledgerBalance` passes over `void` entries: a posted debit of 500, a posted credit of 200 and a
 * void debit of 100 leave 300.
 */
export const ledgerInput = v.object({
  entryDate: optionalDay,
  clientName: text,
  clearingJobId: text,
  reference: text,
  entryType: text,
  debitAmount: money,
  creditAmount: money,
  method: text,
  status: oneOf(['posted', 'void']),
});

/**
 * Shared by a declaration and its HS lines, so both hold the same four amounts.
 */
const taxes = { customsValueAmount: money, dutyAmount: money, vatAmount: money, exciseAmount: money };

export const declarationInput = v.object({
  ...taxes,
  clearingJobId,
  declarationNumber: text,
  tansadNumber: text,
  customsOffice: text,
  importerTin: text,
  selectivityChannel: text,
  assessmentStatus: text,
  documentRefs: fileRefs,
});

export const hsLineInput = v.object({
  ...taxes,
  declarationId: text,
  hsCode: requiredName(inBoth(['Enter the HS code.', 'Weka msimbo wa HS.'])),
  description: text,
  countryOfOrigin: text,
  dutyRate: v.optional(unitAmount),
});

export const milestoneInput = v.object({
  clearingJobId,
  milestoneType: requiredName(),
  tansadNumber: text,
  selectivityChannel: text,
  plannedAt: moment,
  completedAt: moment,
  status: oneOf(['pending', 'in_progress', 'blocked', 'completed']),
});

/**
 * The statuses come from the shared flow for `cargo_permit`, so a status added there is accepted
 * here too.
 */
export const permitInput = v.object({
  clearingJobId: text,
  authority: requiredName(),
  permitType: text,
  expiresAt: optionalDay,
  documentRef: fileRef,
  status: oneOf(STATUS_FLOW.cargo_permit),
});

export const bondInput = v.object({
  bondNumber: requiredName(),
  bondType: text,
  guarantorName: text,
  amount: money,
  expiresAt: optionalDay,
});

/**
 * The reminder is a whole number of days from 0 to 3650, and may be left out.
 */
export const credentialInput = v.object({
  credentialType: requiredName(),
  referenceNumber: text,
  expiresAt: optionalDay,
  reminderDays: v.optional(wholeNumber(0, 3650)),
});
