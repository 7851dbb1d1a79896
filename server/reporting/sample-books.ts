import { today } from '#contract/calendar-day.ts';
import { ACCOUNT } from '#contract/ledger/account-codes.ts';
import { toMinorUnits } from '#contract/money.ts';
import { credit, debit, postEntry } from '#server/ledger/posting.ts';
import type { SignedIn } from '#server/platform/signed-in.ts';

export function postTransfer(
  { context }: SignedIn,
  debited: string,
  credited: string,
  shillings: number,
  date?: string,
) {
  const amount = toMinorUnits(shillings);
  postEntry(context, { date, narration: 'Sample', lines: [debit(debited, amount), credit(credited, amount)] });
}

/** For tests: 5,000,000 of capital, a paid invoice of 1,000,000 plus VAT and 400,000 of rent, all today. */
export async function keepSampleBooks(company: SignedIn): Promise<void> {
  postTransfer(company, ACCOUNT.bank, ACCOUNT.capital, 5_000_000);
  postTransfer(company, '6100', ACCOUNT.bank, 400_000);
  const { invoiceId } = await company.api.post<{ invoiceId: string }>('/api/accounting/invoices', {
    customerName: 'Mwanza Fresh Fish',
    status: 'sent',
    issueDate: today(),
    lines: [{ description: 'Cold room service', unitPrice: 1_000_000, taxRate: 0.18 }],
  });
  await company.api.post(`/api/accounting/invoices/${invoiceId}/pay`, { paidAmount: 1_180_000 });
}
