/** Nobody says in which language a borrower reads, so each word of their papers stands in both. */
export const BORROWER_WORDS: Partial<Record<string, string>> = {
  cash: 'Cash / Taslimu',
  mobile_money: 'Mobile money / Simu',
  bank_transfer: 'Bank transfer / Benki',
  cheque: 'Cheque / Hundi',
  standing_order: 'Standing order / Agizo la kudumu',
  direct_debit: 'Direct debit / Makato ya benki',
  pending: 'Pending / Inasubiri',
  partial: 'Part paid / Sehemu',
  overdue: 'Overdue / Imechelewa',
  paid: 'Paid / Imelipwa',
  active: 'Active / Hai',
  rescheduled: 'Rescheduled / Umepangwa upya',
  completed: 'Repaid / Umelipwa wote',
  written_off: 'Written off / Umefutwa',
};
