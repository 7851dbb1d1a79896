/**
 * Lists the kinds of loan document and gives the shape of a generated one. The type of a kind is
 * derived from the list, so the two cannot drift apart.
 */
export const LOAN_DOCUMENT_TYPES = [
  'loan_agreement',
  'disbursement_voucher',
  'payment_receipt',
  'demand_letter_1',
  'demand_letter_2',
  'demand_letter_final',
  'legal_notice',
  'noc_certificate',
  'loan_statement',
  'guarantor_agreement',
] as const;

export type LoanDocumentType = (typeof LOAN_DOCUMENT_TYPES)[number];

export interface GeneratedDocument {
  generatedDocId: string;
  documentNumber: string;
  documentType: LoanDocumentType;
  title?: string;
  /** Laid out in lines, for a fixed-width face. */
  content?: string;
  generatedAt?: string;
  createdAt?: string;
}
