export type EntryStatus = 'posted' | 'draft' | 'voided';

export interface JournalLine {
  accountId: string;
  accountCode: string;
  accountName: string;
  description: string;
  debitAmount: number;
  creditAmount: number;
}

export interface JournalEntry {
  journalEntryId: string;
  journalEntryNumber: string;
  /** The calendar day on which it counts. */
  postedAt: string;
  narration: string;
  status: EntryStatus;
  branchId: string;
  projectId: string | null;
  /** The record that posted the entry; null on a manual one. */
  referenceType: string | null;
  referenceId: string | null;
  totalDebit: number;
  totalCredit: number;
  lines: JournalLine[];
  /** For one that stands for so many lines, and holds their sums. */
  summedCount?: number;
}
