export interface EodRun {
  eodRunId: string;
  runDate?: string;
  status?: string;
  loansProcessed?: number;
  arrearsUpdated?: number;
  /** How many penalties were charged; `penaltyAmount` is their sum. */
  penaltiesAccrued?: number;
  penaltyAmount?: number;
  savingsInterestAccrued?: number;
  remindersTriggered?: number;
  collectionCasesCreated?: number;
  errors?: string[];
  startedAt?: string;
  completedAt?: string;
}

export interface AuditEntry {
  auditId: string;
  entityType: string;
  entityId?: string;
  /** The record's number or name. */
  entityLabel?: string;
  action: string;
  /** A member, `client:` and a borrower's id, or `system`. */
  userId: string;
  userName?: string;
  userRole?: string;
  reason?: string;
  /** Both are JSON texts of an object, from a field's name to its value. */
  previousValues?: string;
  newValues?: string;
  createdAt?: string;
}

/** Its stamps say who deleted the record, and when. */
export interface TrashItem {
  resourceType: string;
  resourceId: string;
  label?: string;
  reason?: string;
  createdAt?: string;
  createdByUserId?: string;
}
