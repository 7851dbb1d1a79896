import { createModuleData } from '#core/module-data.ts';
import type { FailureOptions } from '#core/request.ts';

/** The borrower's token names the lender, so no request does. */
export const borrowerData = createModuleData({
  changes: { '/mf/client-portal/payment-link': [], '/mf/client-portal/change-password': [] },
});

export const borrower = borrowerData.resource('GET /mf/client-portal/me');
export const ownDashboard = borrowerData.resource('GET /mf/client-portal/dashboard');
export const ownLoans = borrowerData.list('GET /mf/client-portal/loans', 'loans?');
export const ownPayments = borrowerData.list('GET /mf/client-portal/payments', 'payments?');
export const offeredProducts = borrowerData.list('GET /mf/client-portal/products', 'products?');
export const ownCreditReport = borrowerData.resource('GET /mf/client-portal/credit-report');
export const ownOverview = borrowerData.resource('GET /mf/client-portal/reports/overview');

export function reasonOr(fallback: string): FailureOptions {
  return { fallback, order: ['detail', 'message', 'error'] };
}
