/*
 * Holds what a borrower's own portal reads: profile, dashboard, loans, payments, products and
 * credit reports. Where the server's replies vary in shape, they are brought to one shape here, so
 * screens need not know the variants.
 */
import { withUsualKeys } from '#contract/microfinance/clients/client.ts';
import type { BorrowerInstallment, InstallmentReply } from '#contract/microfinance/portal/borrower-portal.ts';
import { follow } from '#core/requests/changes.ts';
import { createModuleData } from '#core/requests/module-data.ts';
import { type FailureOptions, mapResult } from '#core/requests/request.ts';
import { createResource } from '#core/requests/resource.ts';

/** The borrower's token names the lender, so no request does. */
export const borrowerData = createModuleData({
  changes: { '/mf/client-portal/payment-link': [], '/mf/client-portal/change-password': [] },
});

/**
 * The client may come wrapped in `client` or as the reply itself.
 */
export const borrower = follow(
  createResource(async () =>
    mapResult(await borrowerData.call('GET /mf/client-portal/me'), (reply) => withUsualKeys(reply.client ?? reply)),
  ),
  '/mf/client-portal/me',
);
export const ownDashboard = borrowerData.resource('GET /mf/client-portal/dashboard');
/**
 * An empty `loans` list still counts as the answer; `items` is used only when `loans` is missing.
 */
export const ownLoans = follow(
  createResource(async () =>
    mapResult(await borrowerData.call('GET /mf/client-portal/loans'), ({ loans, items = [] }) => loans ?? items),
  ),
  '/mf/client-portal/loans',
);
export const ownPayments = follow(
  createResource(async () =>
    mapResult(
      await borrowerData.call('GET /mf/client-portal/payments'),
      ({ payments, items = [] }) => payments ?? items,
    ),
  ),
  '/mf/client-portal/payments',
);
export const offeredProducts = borrowerData.list('GET /mf/client-portal/products', 'products?');
export const ownCreditReport = borrowerData.resource('GET /mf/client-portal/credit-report');
export const ownOverview = borrowerData.resource('GET /mf/client-portal/reports/overview');

/**
 * Looks for the server's reason in `detail` first, then `message`, then `error`.
 */
export function reasonOr(fallback: string): FailureOptions {
  return { fallback, order: ['detail', 'message', 'error'] };
}

/**
 * `place` counts from 0. A line of only `amount: 500` at place 2 becomes installment 3 with 500
 * due and 0 paid. A stated 0 is kept, since `??` replaces only null and undefined.
 */
export const installmentOf = (line: InstallmentReply, place: number): BorrowerInstallment => ({
  ...line,
  installmentNumber: line.installmentNumber ?? line.number ?? place + 1,
  dueDate: line.dueDate ?? '',
  principalDue: line.principalDue ?? line.principal ?? 0,
  interestDue: line.interestDue ?? line.interest ?? 0,
  totalDue: line.totalDue ?? line.amount ?? 0,
  totalPaid: line.totalPaid ?? 0,
  status: line.status ?? '',
});
