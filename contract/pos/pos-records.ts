export const POS_PAYMENT_METHODS = ['cash', 'mobile_money', 'card', 'bank_transfer'] as const;

export type PosPaymentMethod = (typeof POS_PAYMENT_METHODS)[number];

export interface SaleLine {
  description: string;
  productId?: string;
  quantity: number;
  unitPrice: number;
  lineTotal?: number;
}

export interface SaleEdit {
  action: string;
  reason?: string;
  editedAt: string;
  editedByUserId?: string;
  beforeLines?: { quantity: number; name?: string; productId?: string }[];
  afterLines?: { quantity: number; name?: string; productId?: string }[];
  beforeTotalAmount?: number;
  afterTotalAmount?: number;
  notes?: string;
}

/** A sale as the selling app recorded it. */
export interface PosSale {
  invoiceId: string;
  referenceNumber: string;
  /** The number on the till's receipt. */
  sourceReference?: string;
  customerName?: string;
  /** Completed when absent. A pending sale is waiting at the cash desk. */
  status?: 'completed' | 'voided' | 'pending' | 'cancelled';
  createdAt: string;
  issueDate: string;
  sellerUserId?: string;
  deviceName?: string;
  branchId: string;
  totalAmount: number;
  /** The VAT within the total, where the till tells it. */
  vatAmount?: number;
  /** To date: at the counter, and every debt payment since. */
  paidAmount?: number;
  outstandingAmount: number;
  paymentMethod: string;
  /** How the part paid at the counter was paid, when the method alone does not say. */
  paymentDetails?: string;
  lines: SaleLine[];
  editHistory?: SaleEdit[];
  /** Why the seller took the money instead of the cash desk. */
  bypassReason?: string;
  cancelReason?: string;
}

/** What a customer paid later against a sale on credit. */
export interface DebtPayment {
  collectionId: string;
  invoiceId: string;
  invoiceNumber: string;
  customerName?: string;
  branchId: string;
  amount: number;
  paymentMethod: PosPaymentMethod;
  paidAt: string;
  pendingAmendment?: Pick<Amendment, 'amendmentId' | 'proposedAmount' | 'reason'>;
}

/** A correction of one debt payment. The books change only when it is approved. */
export interface Amendment {
  amendmentId: string;
  collectionId: string;
  branchId: string;
  status: 'pending' | 'approved' | 'rejected';
  customerName?: string;
  invoiceNumber: string;
  originalAmount: number;
  originalPaymentMethod: PosPaymentMethod;
  proposedAmount: number;
  proposedPaymentMethod: PosPaymentMethod;
  reason?: string;
  submittedByUserId: string;
}

/** A payout at the counter. */
export interface PosExpense {
  expenseId: string;
  branchId: string;
  description: string;
  amount: number;
  status: 'approved' | 'pending' | 'rejected';
  /** Cash when absent. */
  paymentMethod?: PosPaymentMethod;
  spentAt: string;
  recordedByUserId?: string;
}

export interface PosReport {
  sales: PosSale[];
  /** Those made in the period, whenever the sale was. */
  debtPayments: DebtPayment[];
  /** Every payment against the period's sales, whenever it was made. */
  debtActivity: DebtPayment[];
  expenses: PosExpense[];
  /** The pending ones, of any period. */
  amendments: Amendment[];
  /** Names by user id. */
  members: Record<string, string>;
  autoCancelMinutes: number | null;
}
