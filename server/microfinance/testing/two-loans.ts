/*
 * Gives tests a pair of loans in different states. The loans are inserted directly, but the
 * payments and the reversal go through the API, so they take the same path as a user's.
 */
import { today } from '#contract/calendar-day.ts';
import type { Payment } from '#contract/microfinance/loans/loan.ts';
import type { ApiClient } from '#server/platform/api-client.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { lateBy, paidOutLoan } from './paid-out-loan.ts';

/** Two loans of 600,000. One has repaid 212,000 and had 50,000 reversed; the other is unpaid and 40 days late. */
export async function twoLoans({ api, context }: { api: ApiClient; context: TenantContext }) {
  const paying = paidOutLoan(context, { daysAgo: 20 });
  const late = paidOutLoan(context, { ...lateBy(40), lastName: 'Kileo' });
  const receipt = { loanId: paying.loanId, paymentDate: today(), method: 'cash' };
  await api.post('/api/mf/payments', { ...receipt, amount: 212_000 });
  // The reversal needs this payment's id. Once it is reversed, only the 212,000 still counts as
  // repaid.
  const { payment } = await api.post<{ payment: Payment }>('/api/mf/payments', { ...receipt, amount: 50_000 });
  await api.post(`/api/mf/payments/${payment.paymentId}/reverse`, { reason: 'Entered twice' });
  return { paying, late };
}
