import { lang } from '#core/language.ts';
import type { Sidebar } from '#shell/sections/join-navigation.ts';
import { WORDS } from '#ui/common-words.ts';

export const SIDEBAR: Sidebar = [
  [undefined, 'dashboard'],
  [
    () => lang('Sales', 'Mauzo'),
    `customers quotes sales-orders invoices recurring-invoices contract-sales sales-receipts
     payments-received paid-advances credit-notes delivery-notes packing-slips`,
  ],
  [
    () => lang('Purchases', 'Manunuzi'),
    'vendors expenses purchase-orders bills recurring-bills payments-made vendor-credits',
  ],
  [
    () => lang('Accountant', 'Mhasibu'),
    'loans journals bulk-update currency-adjustments coa transaction-locking trash',
  ],
  [() => WORDS.reports(), 'reports'],
];
