/*
 * Gives the stored shapes of instalment sales, from the unit in stock through plan and agreement
 * to payments and repossession. The types build on each other: schedule terms and buyer details
 * make up a sale request, and an agreement is that request with its numbers, schedule and position
 * added. Enums and payment details come from the accounting module, so both sides share one
 * definition. The records refer to each other by id.
 */
import type {
  ContractPayment,
  Frequency,
  PaymentType,
  Position,
  ReceiptMethod,
  ScheduleLine,
} from '../../accounting/instalment-sale.ts';

export type SalePricing = 'fixed_price' | 'markup' | 'fixed_installment' | 'none';

/** A unit of the sales stock, which is no vehicle of the fleet. */
export interface SalesVehicle {
  salesVehicleId: string;
  stockNumber: string;
  category?: string;
  make?: string;
  model?: string;
  year?: number;
  color?: string;
  chassisNumber?: string;
  engineNumber?: string;
  plateNumber?: string;
  logbookStatus?: string;
  cashPrice?: number;
  contractPrice?: number;
  minimumDepositAmount?: number;
  notes?: string;
  /**
   * `isForSale` accepts `in_stock` and `repossessed`. With another value, or none, the unit isn't
   * offered.
   */
  status?: string;
  currentAgreementId?: string;
}

export interface ScheduleTerms {
  frequency?: Frequency;
  intervalDays?: number;
  installmentCount?: number;
  pricingMethod?: SalePricing;
  markupPercent?: number;
  installmentAmount?: number;
  skipSundays?: boolean;
}

export interface InstallmentPlan extends ScheduleTerms {
  planId: string;
  name: string;
  category?: string;
  minimumDepositPercent?: number;
  status?: string;
}

export interface Buyer {
  customerId?: string;
  customerName?: string;
  customerPhone?: string;
  customerNationalId?: string;
  customerAddress?: string;
  guarantorName?: string;
  guarantorPhone?: string;
  guarantorNationalId?: string;
}

/**
 * Serves both as the body of a quote request and as the base of the stored agreement, so a field
 * added here appears in both.
 */
export interface SaleRequest extends ScheduleTerms, Buyer {
  saleType: 'contract' | 'cash';
  salesVehicleId: string;
  planId?: string;
  cashPrice?: number;
  contractPrice?: number;
  depositAmount?: number;
  depositPaidNow?: number;
  depositMethod?: ReceiptMethod;
  depositReference?: string;
  handoverDate?: string;
  firstDueDate?: string;
  notes?: string;
}

export interface SalePosition extends Position {
  agingBucket?: string;
  /** What ends the contract today. */
  settlementAmount: number;
}

export interface SaleLine extends ScheduleLine {
  status?: string;
}

export interface SalesAgreement extends SaleRequest {
  agreementId: string;
  agreementNumber: string;
  /**
   * The rules sort agreements by this text. `active`, `in_arrears` and `defaulted` are live,
   * `draft` takes payments without being live, and `completed` and `settled` are paid off. A new
   * status falls outside all of these until it is added there.
   */
  status?: string;
  vehicleLabel?: string;
  schedule?: SaleLine[];
  /**
   * May be absent, and any figure in it may be too, so check a figure before calculating with it.
   * An unknown balance isn't a zero balance.
   */
  position?: Partial<SalePosition>;
  lateFeePercent?: number;
  lateFeeGraceDays?: number;
  defaultAfterDays?: number;
  lateFeeAdjustment?: number;
  accountingInvoiceId?: string;
  accountingInvoiceNumber?: string;
  /** Takes the balance off after a repossession. */
  creditNoteId?: string;
  signedByName?: string;
  signedAt?: string;
  buyerSignatureRef?: string;
  ownershipTransferredAt?: string;
}

/**
 * The picked fields keep the accounting module's types but become optional here, so a payment may
 * lack its split into penalty and deposit.
 */
export interface SalesPayment extends Partial<
  Pick<ContractPayment, 'penaltyAmount' | 'depositAmount' | 'allocations' | 'accountingSync'>
> {
  paymentId: string;
  receiptNumber: string;
  agreementId: string;
  paidAt: string;
  amount: number;
  paymentType?: PaymentType;
  method?: ReceiptMethod;
  fromAgreementId?: string;
  /** In Accounting, money held for the buyer was used on the contract's invoice. */
  isFromHeld?: boolean;
  provider?: string;
  reference?: string;
  payerName?: string;
  receivedByName?: string;
  status?: string;
  reversalReason?: string;
}

export interface Repossession {
  repossessionId: string;
  repossessionNumber: string;
  agreementId: string;
  status?: string;
  reason?: string;
  noticeDate?: string;
  noticeDays?: number;
  balanceAtRepossession?: number;
  recoveredByName?: string;
  notes?: string;
}

/**
 * Merges the sales types into the same map that the rental records extend, so a key must be unique
 * across both or have an identical type.
 */
declare module '#contract/fleet/record-types.ts' {
  interface RecordFields {
    sales_vehicle: SalesVehicle;
    installment_plan: InstallmentPlan;
    sales_agreement: SalesAgreement;
    sales_payment: SalesPayment;
    repossession: Repossession;
  }
}
