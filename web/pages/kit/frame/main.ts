/*
 * Declares a demonstration page for the module frame, with plain, grouped and nested sections,
 * actions, search and phone home figures. Sections, the create action and the phone rail refer to
 * actions by key, so renaming a key means changing it there too. The actions, record openers and
 * search results only show alerts, so trying them changes no data.
 */
import {
  Banknote,
  ChartColumn,
  Download,
  FilePlus,
  FileText,
  House,
  Landmark,
  Receipt,
  Scale,
  ShoppingCart,
  Trash2,
  UserPlus,
  Users,
} from 'lucide-preact';
import { lang } from '#core/language.ts';
import { startModulePage } from '#shell/start-module-page.tsx';
import { WORDS } from '#ui/common-words.ts';
import { vxAlert } from '#ui/overlay/questions.tsx';

/**
 * The import runs only when the view is asked for. Many sections share this one view, which names
 * the active section in its title.
 */
const view = () => import('./sample-section.tsx');
/**
 * Labels are functions throughout, so that the language is read when a label is drawn and not once
 * when the module loads.
 */
const sales = () => lang('Sales', 'Mauzo');
const customers = ['Mwanza Builders', 'Zanzibar Spice Traders'];

// Every feature of a declaration, on a page that needs no module's data.
startModulePage({
  module: 'kit/frame',
  title: () => lang('Page frame', 'Fremu ya ukurasa'),
  sections: [
    { id: 'home', label: WORDS.overview, icon: House, view },
    {
      id: 'invoices',
      label: () => lang('Invoices', 'Ankara'),
      icon: FileText,
      group: sales,
      view,
      createAction: 'openNewInvoiceModal',
    },
    { id: 'customers', label: () => lang('Customers', 'Wateja'), icon: Users, view, badge: () => customers.length },
    { id: 'payments', label: () => lang('Payments', 'Malipo'), icon: Banknote, view },
    {
      id: 'purchases',
      label: () => lang('Purchases', 'Manunuzi'),
      icon: ShoppingCart,
      group: () => lang('Books', 'Vitabu'),
      children: [
        { id: 'bills', label: () => lang('Bills', 'Bili'), icon: Receipt, view },
        { id: 'loans', label: () => lang('Loans', 'Mikopo'), icon: Landmark, view: () => import('./sample-form.tsx') },
      ],
    },
    {
      id: 'reports',
      label: WORDS.reports,
      icon: ChartColumn,
      view,
      children: [
        {
          id: 'rcat:statements',
          label: () => lang('Statements', 'Taarifa za fedha'),
          icon: Scale,
          children: [
            { id: 'rpt:balance', label: () => lang('Balance sheet', 'Mizania') },
            { id: 'rpt:profit', label: () => lang('Profit and loss', 'Faida na hasara') },
          ],
        },
        { id: 'rpt:tax', label: () => lang('VAT return', 'Ritani ya VAT'), icon: Receipt },
      ],
    },
  ],
  actions: {
    openNewInvoiceModal: {
      label: () => lang('New Invoice', 'Ankara Mpya'),
      icon: FilePlus,
      // Marked linkable, as is the new customer action; exporting and emptying the trash are not.
      run: () => vxAlert('Invoice editor'),
      linkable: true,
    },
    openNewCustomerModal: {
      label: () => lang('New Customer', 'Mteja Mpya'),
      icon: UserPlus,
      run: () => vxAlert('Customer editor'),
      linkable: true,
    },
    exportBooks: { label: WORDS.export, icon: Download, run: () => vxAlert('Exported') },
    emptyTrash: {
      label: () => lang('Empty trash', 'Safisha Tupio'),
      icon: Trash2,
      run: () => vxAlert('Trash emptied'),
    },
  },
  recordOpeners: { customer: (id) => vxAlert(`Customer ${id}`) },
  // Only the names are put in lower case, so the query must already be lower case: "spice" finds
  // Zanzibar Spice Traders, while "Spice" would find nothing. An empty query matches both names.
  searchRecords: (query) =>
    customers
      .filter((name) => name.toLowerCase().includes(query))
      .map((title) => ({ title, badge: WORDS.customer(), open: () => vxAlert(`Customer ${title}`) })),
  phoneHome: {
    // Imported on demand, like the views, so the figures are not part of the page's first load.
    // Each rail entry names a key from the actions above, either as a plain string or as an object
    // with options.
    load: () => import('./sample-figures.ts'),
    rail: [
      'openNewInvoiceModal',
      'openNewCustomerModal',
      { action: 'exportBooks', noPlus: true },
      { action: 'emptyTrash', noPlus: true },
    ],
  },
});
