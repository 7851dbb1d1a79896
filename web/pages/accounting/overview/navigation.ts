import { LayoutDashboard } from 'lucide-preact';
import { lang } from '#core/language.ts';
import type { FolderNavigation } from '#shell/sections/join-navigation.ts';
import { WORDS } from '#ui/common-words.ts';

const RAIL: [action: string, english: string, swahili: string][] = [
  ['openNewInvoiceModal', 'Invoice', 'Ankara'],
  ['openNewQuoteModal', 'Quotation', 'Nukuu'],
  ['openNewExpenseModal', 'Expense', 'Matumizi'],
  ['openNewReceiptModal', 'Payment', 'Malipo'],
  ['openNewSalesReceiptModal', 'Sales receipt', 'Risiti ya mauzo'],
  ['openNewBillModal', 'Bill', 'Bili'],
  ['openNewPurchaseOrderModal', 'Purchase order', 'Agizo la ununuzi'],
  ['openNewCustomerModal', 'Customer', 'Mteja'],
  ['openNewVendorModal', 'Supplier', 'Msambazaji'],
  ['openNewSalesOrderModal', 'Sales order', 'Agizo la mauzo'],
  ['openNewCreditNoteModal', 'Credit note', 'Hati ya mkopo'],
  ['openNewRecurringInvoiceModal', 'Recurring invoice', 'Ankara ya kujirudia'],
  ['openNewJournalEntryModal', 'Journal', 'Jarida'],
  ['openNewContractSale', 'Contract sale', 'Mauzo kwa mkataba'],
  ['openNewLoan', 'Loan', 'Mkopo'],
];

export const navigation: FolderNavigation = {
  sections: [
    {
      id: 'dashboard',
      aliases: ['overview'],
      label: WORDS.dashboard,
      icon: LayoutDashboard,
      view: () => import('./overview.tsx'),
    },
  ],
  phoneHome: {
    load: () => import('./home-figures.ts'),
    rail: RAIL.map(([action, english, swahili]) => ({ action, label: () => lang(english, swahili) })),
    tiles: ['invoices', 'quotes', 'customers', 'expenses'],
    moreTiles: [
      'bills',
      'payments-received',
      'vendors',
      'sales-receipts',
      'purchase-orders',
      'credit-notes',
      'contract-sales',
      'loans',
      'journals',
      'coa',
      'reports',
    ],
  },
};
