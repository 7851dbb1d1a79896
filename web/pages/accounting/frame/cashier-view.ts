import { isCashierInBooks } from '#contract/auth/role-access.ts';
import { actor } from '#core/session/session-store.ts';
import type { PageAction, Section } from '#shell/page-declaration.ts';

/** Sales receipts come first: the page opens on them. */
const SECTIONS = ['sales-receipts', 'invoices', 'payments-received', 'customers'];

const ACTIONS = [
  'openNewSalesReceiptModal',
  'openNewInvoiceModal',
  'openNewReceiptModal',
  'openRecordPaymentModal',
  'openNewCustomerModal',
];

/** Whether the member only sells and takes payments here. The server refuses them the rest. */
export const isCashierHere = () => isCashierInBooks(actor.value);

export function sectionsForMember(sections: Section[]): Section[] {
  if (!isCashierHere()) return sections;
  return SECTIONS.flatMap((id) => sections.filter((section) => section.id === id));
}

export function actionsForMember(actions: Record<string, PageAction>): Record<string, PageAction> {
  return Object.fromEntries(
    Object.entries(actions).map(([name, action]) => [
      name,
      {
        ...action,
        visible: () => (!isCashierHere() || ACTIONS.includes(name)) && action.visible?.() !== false,
      },
    ]),
  );
}
