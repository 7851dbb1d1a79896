/*
 * Declares the dashboard section and the phone's home screen. The section lists the requests that
 * its first view needs, while the home screen gets its figures from a module loaded separately,
 * its quick actions from `RAIL` and its tiles by name. All of it is plain data built once on
 * import, so screens and wording sit behind functions.
 */
import { LayoutDashboard } from 'lucide-preact';
import { lang } from '#core/language.ts';
import type { FolderNavigation } from '#shell/sections/join-navigation.ts';
import { WORDS } from '#ui/common-words.ts';

/**
 * The rail keeps this order. The first entry is the name of an action, which has to match a key
 * declared under `actions` in a folder's navigation, as the string alone ties them together. The
 * words are shorter than the actions' own labels, and stand in the order that `lang` takes them.
 */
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
  ['openNewCreditNoteModal', 'Credit note', 'Hati ya krediti'],
  ['openNewRecurringInvoiceModal', 'Recurring invoice', 'Ankara ya kujirudia'],
  ['openNewJournalEntryModal', 'Journal', 'Jarida'],
  ['openNewContractSale', 'Contract sale', 'Mauzo kwa mkataba'],
  ['openNewLoan', 'Loan', 'Mkopo'],
];

/**
 * `phoneHome.section` refers to the section by its `id`, so the two have to change together.
 */
export const navigation: FolderNavigation = {
  sections: [
    {
      id: 'dashboard',
      aliases: ['overview'],
      label: WORDS.dashboard,
      icon: LayoutDashboard,
      // The reads below cover both this year and the last for profit and loss and for the balance
      // sheet, so that the two years can be compared.
      view: () => import('./overview.tsx'),
      firstReads: [
        '/accounting/journal-entries?tenantId=:tenant&periodStart=:weekAgoT00:00:00.000Z&periodEnd=:year-12-31T23:59:59.999Z&limit=100',
        '/accounting/accounts?tenantId=:tenant',
        '/accounting/trial-balance?tenantId=:tenant',
        '/accounting/reports/profit-loss?tenantId=:tenant&periodStart=:year-01-01T00:00:00.000Z&periodEnd=:year-12-31T23:59:59.999Z',
        '/accounting/reports/balance-sheet?tenantId=:tenant&periodStart=:year-01-01T00:00:00.000Z&periodEnd=:year-12-31T23:59:59.999Z',
        '/accounting/reports/profit-loss?tenantId=:tenant&periodStart=:lastYear-01-01T00:00:00.000Z&periodEnd=:lastYear-12-31T23:59:59.999Z',
        '/accounting/reports/balance-sheet?tenantId=:tenant&periodStart=:lastYear-01-01T00:00:00.000Z&periodEnd=:lastYear-12-31T23:59:59.999Z',
      ],
    },
  ],
  phoneHome: {
    section: 'dashboard',
    // Fetched separately, so the figures' code isn't loaded along with the navigation.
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
