import * as v from 'valibot';
import { documentDay, optionalText as text, trimmedText, unitAmount, wholeNumber } from '../field-shapes.ts';
import { roundMoney } from '../money.ts';

const day = v.optional(documentDay);
const flag = v.optional(v.boolean());
const between = (least: number, most: number) => v.pipe(v.number(), v.minValue(least), v.maxValue(most));
const amount = v.pipe(unitAmount, v.transform(roundMoney));
const percent = between(0, 100);
const days = wholeNumber(0, 3650);

const category = v.picklist([
  'general_goods',
  'phones',
  'electronics',
  'appliances',
  'furniture',
  'solar',
  'machinery',
  'building_materials',
  'land',
]);
export const frequency = v.picklist(['daily', 'weekly', 'biweekly', 'monthly', 'quarterly', 'custom_days']);
const pricingMethod = v.picklist(['fixed_price', 'markup', 'fixed_installment']);
export const method = v.picklist(['cash', 'mobile_money', 'bank_transfer', 'card', 'cheque']);
const deliveryTerms = v.picklist(['on_signing', 'after_deposit', 'on_completion', 'scheduled']);

/** What a plan fixes in advance, and a contract may change. */
const terms = {
  frequency: v.optional(frequency, 'monthly'),
  intervalDays: v.optional(days),
  installmentCount: v.optional(v.number()),
  pricingMethod: v.optional(pricingMethod, 'fixed_price'),
  markupPercent: v.optional(between(0, 1000)),
  installmentAmount: v.optional(amount),
  skipSundays: flag,
};

export const planInput = v.object({
  ...terms,
  name: v.optional(trimmedText, ''),
  notes: text,
  category: v.optional(v.union([category, v.literal('any')]), 'any'),
  minimumDepositPercent: v.optional(percent),
  /** Extra days before the first instalment. */
  graceDays: v.optional(days),
  status: v.optional(v.picklist(['active', 'inactive']), 'active'),
});

const contractItem = v.object({
  description: trimmedText,
  category: v.optional(category, 'general_goods'),
  quantity: v.optional(v.pipe(between(0, 1e6), v.gtValue(0)), 1),
  unitCashPrice: amount,
  /** A serial number, an IMEI or a plot number. */
  identifier: text,
  details: text,
  productId: text,
  notAVehicle: flag,
});

export const contractInput = v.object({
  ...terms,
  items: v.optional(v.pipe(v.array(contractItem), v.maxLength(200)), []),
  category: v.optional(category, 'general_goods'),
  customerId: text,
  customerName: text,
  customerPhone: text,
  customerNationalId: text,
  customerEmail: text,
  customerAddress: text,
  customerOccupation: text,
  customerEmployer: text,
  guarantorName: text,
  guarantorPhone: text,
  guarantorNationalId: text,
  guarantorRelationship: text,
  guarantorAddress: text,
  title: text,
  planId: text,
  contractPrice: v.optional(amount),
  depositAmount: v.optional(amount),
  depositPaidNow: v.optional(amount),
  depositMethod: v.optional(method, 'cash'),
  depositReference: text,
  allowLowDeposit: flag,
  processingFee: v.optional(amount),
  agreementDate: day,
  firstDueDate: day,
  deliveryTerms: v.optional(deliveryTerms, 'on_signing'),
  deliveryDate: day,
  ownershipRetained: flag,
  salesPersonName: text,
  specialTerms: text,
  notes: text,
});

export const receiptInput = v.object({
  amount,
  method: v.optional(method, 'cash'),
  paidAt: day,
  provider: text,
  reference: text,
  payerName: text,
});

export const reasonInput = v.object({ reason: text, restock: flag });

export const settingsInput = v.object({
  requireGuarantor: v.boolean(),
  /** For a contract whose plan names none. */
  minimumDepositPercent: percent,
  processingFee: amount,
  /** Charged once, on the part of an instalment that is still unpaid after the grace days. */
  lateFeePercent: percent,
  lateFeeGraceDays: days,
  /** 0 for never. */
  defaultAfterDays: days,
  remindBeforeDue: v.boolean(),
  reminderDaysBefore: days,
  remindOnDueDate: v.boolean(),
  remindWhenOverdue: v.boolean(),
  paymentInstructions: v.pipe(trimmedText, v.maxLength(300)),
});

export type GoodsCategory = v.InferOutput<typeof category>;
export type Frequency = v.InferOutput<typeof frequency>;
export type PricingMethod = v.InferOutput<typeof pricingMethod>;
export type ReceiptMethod = v.InferOutput<typeof method>;
export type DeliveryTerms = v.InferOutput<typeof deliveryTerms>;
export type PlanInput = v.InferOutput<typeof planInput>;
export type ContractItem = v.InferOutput<typeof contractItem>;
export type ContractInput = v.InferOutput<typeof contractInput>;
export type ReceiptInput = v.InferOutput<typeof receiptInput>;
export type ReasonInput = v.InferOutput<typeof reasonInput>;
export type InstalmentSettings = v.InferOutput<typeof settingsInput>;

export type ContractStatus =
  | 'draft'
  | 'active'
  | 'in_arrears'
  | 'defaulted'
  | 'returned'
  | 'cancelled'
  | 'completed'
  | 'settled';

export type PaymentType = 'deposit' | 'installment' | 'penalty' | 'settlement';
export type ReminderKind = 'before_due' | 'on_due' | 'overdue';

export interface PaymentPlan extends PlanInput {
  planId: string;
}

export interface ScheduleLine {
  installmentNo: number;
  dueDate: string;
  amount: number;
  paidAmount?: number;
}

export interface Quote {
  currency: string;
  cashPrice: number;
  contractPrice: number;
  /** The price difference for paying over time. */
  totalCharge: number;
  depositAmount: number;
  processingFee: number;
  installmentCount: number;
  installmentAmount: number;
  frequency: Frequency;
  firstDueDate: string;
  lastDueDate: string;
  totalPayable: number;
  schedule: ScheduleLine[];
}

/** Late fees stand apart: they are in neither `totalPaid` nor `balance`. */
export interface Position {
  totalPaid: number;
  progressPercent: number;
  balance: number;
  /** What is left of the deposit and the contract fee, which are due at signing. */
  depositOutstanding?: number;
  arrearsAmount: number;
  daysPastDue: number;
  nextDueDate?: string | undefined;
  nextDueAmount: number;
  penaltyOutstanding: number;
}

export interface InstalmentContract extends Omit<ContractInput, keyof Quote>, Quote {
  contractId: string;
  contractNumber: string;
  branchId: string;
  agreementDate: string;
  customerName: string;
  title: string;
  status: ContractStatus;
  accountingInvoiceId?: string;
  accountingInvoiceNumber: string;
  closingReason?: string | undefined;
  position?: Position;
}

export interface ContractPayment extends Omit<ReceiptInput, 'method'> {
  paymentId: string;
  /** “held” paid the invoice from money that was held for the buyer, and nothing came in. */
  method: ReceiptMethod | 'held';
  receiptNumber: string;
  branchId: string;
  contractId: string;
  contractNumber: string;
  customerName: string;
  title: string;
  paidAt: string;
  paymentType: PaymentType;
  currency: string;
  status: 'posted' | 'reversed';
  reversalReason?: string | undefined;
  depositAmount: number;
  penaltyAmount: number;
  allocations: { installmentNo: number; amount: number }[];
  receivedByName: string;
  accountingSync?: {
    status: 'posted' | 'not_posted' | 'reversed' | 'reversal_required';
    error?: string;
    invoiceNumber?: string;
  };
}

export interface ContractDetail {
  contract: InstalmentContract;
  payments: ContractPayment[];
}

export type CollectionRow = Pick<
  InstalmentContract,
  | 'contractId'
  | 'contractNumber'
  | 'title'
  | 'customerName'
  | 'customerPhone'
  | 'guarantorName'
  | 'guarantorPhone'
  | 'currency'
> &
  Pick<Position, 'arrearsAmount' | 'daysPastDue' | 'nextDueAmount' | 'balance'>;

/** Its figures are in shillings. */
export interface InstalmentDashboard {
  openCount: number;
  outstanding: number;
  arrears: number;
  collectedThisMonth: number;
  dueThisWeek: number;
  remindersOn?: ReminderKind[];
  overdue: CollectionRow[];
  dueToday: CollectionRow[];
}
