/**
 * Gives the clearing side's records their field shapes and, at the end, adds them to the shared
 * `RecordFields` map, so that a record type such as `clearing_job` leads to its interface. The
 * records join by plain string ids: packages, charges, ledger entries, declarations, HS lines,
 * milestones and permits can carry a `clearingJobId`, and an HS line can name its declaration as
 * well. A record requires its own id and leaves its other fields optional, so a reader has to cope
 * with a job that has no status, route or client. These are types alone and check nothing at run
 * time.
 */
export interface ChecklistItem {
  key?: string;
  label?: string;
  /** `missing`, `pending`, `uploaded` or `verified`. */
  status?: string;
  documentRef?: string;
  ref?: string;
}

export interface ClearingJob {
  clearingJobId: string;
  jobNumber?: string;
  clientId?: string;
  clientName?: string;
  transportMode?: string;
  containerNumber?: string;
  blNumber?: string;
  awbNumber?: string;
  originPort?: string;
  portPoint?: string;
  carrierName?: string;
  vesselFlightTruck?: string;
  eta?: string;
  legs?: { from?: string; to?: string; mode?: string; eta?: string }[];
  cargoDescription?: string;
  chargeAmount?: number;
  clearingAgent?: string;
  assignedOfficerName?: string;
  assignedClearingOfficerName?: string;
  documentChecklist?: ChecklistItem[];
  /**
   * The link can be held from both ends: the quotation has a `clearingJobId` of its own. A change
   * to one end has to keep the other in step.
   */
  quotationId?: string;
  status?: string;
}

export interface ClearingPackage {
  packageId: string;
  packageNumber?: string;
  containerNumber?: string;
  clearingJobId?: string;
  packageType?: string;
  containerSize?: string;
  description?: string;
  quantity?: number;
  gateStatus?: string;
  warehouseReceiptNumber?: string;
  binLocation?: string;
  receivedAt?: string;
  gateInAt?: string;
  createdAt?: string;
  documentRefs?: string[];
  status?: string;
}

export interface ChargeHead {
  chargeName?: string;
  quantity?: number;
  unitAmount?: number;
  category?: string;
  /** `revenue`, `disbursement` for what is passed through, or `expense` for an internal cost. */
  chargeType?: string;
  taxTreatment?: string;
  billableToClient?: boolean;
}

/**
 * Narrows two optional fields to required ones, so a line of a quotation has a name and a unit
 * price. `quantity` stays optional, and code that multiplies must decide what a missing one counts
 * as.
 */
export interface QuotedCharge extends ChargeHead {
  chargeName: string;
  unitAmount: number;
}

/**
 * A price to copy from, not a charge made: it drops `quantity` and `billableToClient`, which
 * belong to a particular job. A field added to `ChargeHead` appears here too unless it is added to
 * the omitted names.
 */
export interface ClearingRateCard extends Omit<ChargeHead, 'quantity' | 'billableToClient'> {
  rateCardId: string;
  name?: string;
  chargeCode?: string;
  transportMode?: string;
  supplierName?: string;
  status?: string;
}

export interface ClearingQuotation {
  quotationId: string;
  quotationNumber?: string;
  clientId?: string;
  clientName?: string;
  origin?: string;
  destination?: string;
  portPoint?: string;
  transportMode?: string;
  cargoDescription?: string;
  lines?: QuotedCharge[];
  totalAmount?: number;
  clearingJobId?: string;
  status?: string;
}

export interface ClearingCharge extends ChargeHead {
  chargeId: string;
  clearingJobId?: string;
  chargeCode?: string;
  /**
   * Held beside `quantity` and `unitAmount`, and the type does not tie the three together: whoever
   * changes one has to bring the total along.
   */
  totalAmount?: number;
  payableToSupplier?: boolean;
  supplierName?: string;
  status?: string;
}

export interface ClientLedgerEntry {
  ledgerEntryId: string;
  entryDate?: string;
  clientName?: string;
  clearingJobId?: string;
  reference?: string;
  entryType?: string;
  /**
   * Debit and credit are two optional fields rather than one signed sum, so a balance has to read
   * both and allow for either being absent.
   */
  debitAmount?: number;
  creditAmount?: number;
  /** Of a payment: where the money went. */
  method?: string;
  /** The advance that holds a payment for the client until it is used or refunded. */
  advanceId?: string;
  /** What of it is left. */
  heldAmount?: number;
  /** The charge that made the entry, and that it follows. */
  chargeId?: string;
  /** The invoice in Accounting whose payments it sums up. */
  invoiceId?: string;
  status?: string;
}

/**
 * Shared by the declaration and its HS lines, so the same four sums can be compared or added up
 * field by field. The overall total is not among them: `totalTaxesAmount` exists on the
 * declaration alone.
 */
export interface Taxed {
  customsValueAmount?: number;
  dutyAmount?: number;
  vatAmount?: number;
  exciseAmount?: number;
}

export interface CustomsDeclaration extends Taxed {
  declarationId: string;
  declarationNumber?: string;
  tansadNumber?: string;
  clearingJobId?: string;
  customsOffice?: string;
  importerTin?: string;
  selectivityChannel?: string;
  assessmentStatus?: string;
  totalTaxesAmount?: number;
  documentRefs?: string[];
}

export interface CustomsHsLine extends Taxed {
  hsLineId: string;
  declarationId?: string;
  clearingJobId?: string;
  hsCode?: string;
  description?: string;
  countryOfOrigin?: string;
  dutyRate?: number;
  status?: string;
}

export interface CustomsMilestone {
  milestoneId: string;
  clearingJobId?: string;
  milestoneType?: string;
  tansadNumber?: string;
  selectivityChannel?: string;
  plannedAt?: string;
  completedAt?: string;
  status?: string;
}

export interface CargoPermit {
  cargoPermitId: string;
  clearingJobId?: string;
  authority?: string;
  permitType?: string;
  expiresAt?: string;
  documentRef?: string;
  status?: string;
}

export interface CustomsBond {
  customsBondId: string;
  bondNumber?: string;
  bondType?: string;
  guarantorName?: string;
  amount?: number;
  expiresAt?: string;
  status?: string;
}

export interface BrokerCredential {
  brokerCredentialId: string;
  credentialType?: string;
  referenceNumber?: string;
  expiresAt?: string;
  reminderDays?: number;
  status?: string;
}

/**
 * Declaration merging: these keys join those that other files add to the same interface. The key
 * is the record type's name, and the same key declared elsewhere with a different type is a
 * compile error.
 */
declare module '#contract/fleet/record-types.ts' {
  interface RecordFields {
    clearing_job: ClearingJob;
    clearing_package: ClearingPackage;
    clearing_rate_card: ClearingRateCard;
    clearing_quotation: ClearingQuotation;
    clearing_charge: ClearingCharge;
    client_ledger_entry: ClientLedgerEntry;
    customs_declaration: CustomsDeclaration;
    customs_hs_line: CustomsHsLine;
    customs_milestone: CustomsMilestone;
    customs_bond: CustomsBond;
    cargo_permit: CargoPermit;
    broker_credential: BrokerCredential;
  }
}
