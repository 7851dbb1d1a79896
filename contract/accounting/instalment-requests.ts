import type { OfTenant } from '../requests.ts';
import type {
  ContractInput,
  ContractPayment,
  InstalmentContract,
  InstalmentDashboard,
  InstalmentSettings,
  PaymentPlan,
  PlanInput,
  Quote,
  ReasonInput,
  ReceiptInput,
} from './instalment-sale.ts';

type Optional<Type, Names extends keyof Type> = Omit<Type, Names> & Partial<Pick<Type, Names>>;

/** The terms that were worked out at signing may be left to the schedule. */
export type ServedContract = Optional<
  InstalmentContract,
  | 'branchId'
  | 'cashPrice'
  | 'totalCharge'
  | 'depositAmount'
  | 'installmentCount'
  | 'installmentAmount'
  | 'firstDueDate'
  | 'lastDueDate'
  | 'totalPayable'
>;

export type ServedReceipt = Optional<ContractPayment, 'branchId' | 'depositAmount' | 'penaltyAmount' | 'allocations'>;

/** Production: the figures that only the overview shows are our own. */
export type ServedDashboard = Partial<InstalmentDashboard>;

export interface ServedDetail {
  contract: ServedContract;
  payments: ServedReceipt[];
}

/** Enough to open the new contract. */
type CreatedContract = Pick<InstalmentContract, 'contractId' | 'contractNumber' | 'accountingInvoiceNumber'>;

declare module '#contract/requests.ts' {
  interface Requests {
    'GET /accounting/contract-sales/dashboard': { query: OfTenant; reply: ServedDashboard };
    'GET /accounting/contract-sales/contracts': { query: OfTenant; reply: { contracts?: ServedContract[] } };
    'GET /accounting/contract-sales/plans': { query: OfTenant; reply: { plans?: PaymentPlan[] } };
    'GET /accounting/contract-sales/settings': {
      query: OfTenant;
      reply: { settings?: Partial<InstalmentSettings>; defaults?: Partial<InstalmentSettings> };
    };
    'GET /accounting/contract-sales/payments': {
      query: OfTenant & { from?: string; to?: string };
      reply: { payments?: ServedReceipt[] };
    };

    /** Changes nothing. */
    'POST /accounting/contract-sales/quote': { body: OfTenant & ContractInput; reply: { quote: Quote } };
    /** Production: a buyer who is new to the customer book has the invoices that were typed to their name. */
    'POST /accounting/contract-sales/contracts': {
      body: OfTenant & ContractInput;
      reply: { contract: CreatedContract };
    };
    'POST /accounting/contract-sales/payments/:paymentId/reverse': {
      body: OfTenant & { reason: string };
      reply: { payment: Pick<ContractPayment, 'accountingSync'> };
      updates: true;
    };
    'POST /accounting/contract-sales/plans': { body: OfTenant & PlanInput };
    /** Replaces the plan: a number that is not sent is cleared. */
    'PUT /accounting/contract-sales/plans/:planId': { body: OfTenant & PlanInput };

    'GET /accounting/contract-sales/contracts/:contractId': { query: OfTenant; reply: ServedDetail; own: true };
    'POST /accounting/contract-sales/contracts/:contractId/payments': {
      body: OfTenant & ReceiptInput;
      reply: { payment: ServedReceipt };
      own: true;
    };
    /** Sends the buyer an SMS at once. A refusal's code is `reminder_not_sent:` and the reason. */
    'POST /accounting/contract-sales/contracts/:contractId/remind': { body: OfTenant; own: true; sends: true };
    /** Posts what the books still lack. */
    'POST /accounting/contract-sales/contracts/:contractId/sync': { body: OfTenant; reply: ServedDetail; own: true };
    /** Production: with receipts, credits the invoice and leaves them on their days, so that the buyer's money is held. */
    'POST /accounting/contract-sales/contracts/:contractId/cancel': { body: OfTenant & ReasonInput; own: true };
    'POST /accounting/contract-sales/contracts/:contractId/return': { body: OfTenant & ReasonInput; own: true };
    'DELETE /accounting/contract-sales/plans/:planId': { own: true };
    'PUT /accounting/contract-sales/settings': { body: OfTenant & { settings: InstalmentSettings }; own: true };
  }
}
