/*
 * Gathers portal actions under a second set of names, with plain arguments in place of the
 * portal's own types. Each one passes straight on to the modules that do the work.
 */
import type { PortalInvoice } from '#contract/customer-portal/invoice-requests.ts';
import { MODE_KEYS } from '#contract/customer-portal/session-requests.ts';
import { BASE_CURRENCY } from '#contract/money.ts';
import { downloadDocument } from './cases/shared-documents.tsx';
import { openMode } from './frame/modes.ts';
import { showMode, showTab } from './invoices/accounting-tabs.ts';
import { account, pay } from './invoices/invoice-data.ts';

export { openDocument as downloadDoc } from './invoices/open-document.ts';
export { signOut as portalLogout } from './session/visit.ts';

export const loadAccountingDocs = () => account.reload();
export const switchTab = showTab;

export const PortalModes = {
  current: () => openMode.value,
  enter(mode: string) {
    // The search turns a plain string into a known mode key. Any other name is taken for an
    // accounting tab.
    const known = MODE_KEYS.find((key) => key === mode);
    if (known) showMode(known);
    else showTab(mode);
  },
  showAccountingTab: showTab,
};

export const PortalAttorneys = { downloadDocument };

export function openPayModal(
  invoiceId: string,
  invoiceNumber: string,
  amount: number,
  currencyCode = BASE_CURRENCY,
): Promise<void> {
  // Built from the arguments alone; the loaded invoices are not consulted.
  const invoice: PortalInvoice = { invoiceId, invoiceNumber, currencyCode };
  return pay(invoice, amount);
}
