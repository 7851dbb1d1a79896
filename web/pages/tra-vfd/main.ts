/*
 * Registers the module's page with the shell: its sections, its actions, the record search and the
 * phone home panel. Views and action code are imported inside functions, so they load when first
 * called for. Actions are known by their keys, which the receipts section, the phone rail and
 * runPageAction calls in other files repeat as strings, so a renamed key must change in all of
 * those places.
 */
import { FileText, LayoutDashboard, ListChecks, ReceiptText, RefreshCw, Smartphone } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { startModulePage } from '#shell/start-module-page.tsx';
import { WORDS } from '#ui/common-words.ts';

startModulePage({
  module: 'tra-vfd',
  sections: [
    {
      id: 'dashboard',
      group: () => 'TRA / VFD',
      label: WORDS.dashboard,
      icon: LayoutDashboard,
      view: () => import('./dashboard/dashboard.tsx'),
    },
    {
      id: 'invoices',
      // Wrapped in a function so that the language is read when the label is asked for, not once
      // as this module loads.
      group: () => lang('Fiscal', 'Kodi'),
      label: () => lang('Invoices', 'Ankara'),
      icon: FileText,
      view: () => import('./invoices/invoice-list.tsx'),
      firstReads: [
        '/accounting/invoices?tenantId=:tenant&limit=500&documentType=invoice&includeLines=0',
        '/accounting/invoices?tenantId=:tenant&summed=fiscal&documentType=invoice&includeLines=0',
      ],
    },
    {
      id: 'receipts',
      label: () => lang('Receipts', 'Risiti'),
      icon: ReceiptText,
      // The reads below match two queries of receipt-data.ts: the joined list, and the monthly
      // sums with the five most recent receipts. A change to those queries should be carried over
      // here.
      view: () => import('./receipts/receipt-list.tsx'),
      firstReads: [
        '/tra-vfd/receipts?tenantId=:tenant&limit=500&joined=1',
        '/tra-vfd/receipts?tenantId=:tenant&summed=month&limit=5',
      ],
      createAction: 'openIssueReceiptModal',
    },
    {
      id: 'devices',
      group: () => lang('Devices', 'Vifaa'),
      label: () => lang('VFD Devices', 'Vifaa vya VFD'),
      icon: Smartphone,
      view: () => import('./devices/device-list.tsx'),
      keywords: ['efd', 'z-report', 'totalvfd'],
    },
    {
      id: 'synclog',
      label: () => lang('Sync Log', 'Kumbukumbu za usawazishaji'),
      icon: ListChecks,
      view: () => import('./sync-log/sync-log.tsx'),
    },
  ],
  actions: {
    openIssueReceiptModal: {
      // This action can hand over to openRegisterDeviceModal, as the dialog does so when no device
      // is connected.
      label: () => lang('Issue receipt', 'Toa risiti'),
      icon: ReceiptText,
      run: async () => (await import('./issue-receipt/issue-dialog.tsx')).openIssueReceiptModal(),
      linkable: true,
    },
    openRegisterDeviceModal: {
      label: () => lang('VFD vendor', 'Mtoa huduma wa VFD'),
      icon: Smartphone,
      // Also started by name from the issue dialog and from the connect button.
      run: async () => (await import('./devices/vendor-picker.tsx')).openRegisterDeviceModal(),
      linkable: true,
    },
    syncWithTRA: {
      label: () => lang('Sync with TRA', 'Sawazisha na TRA'),
      icon: RefreshCw,
      // Leads to the same function as syncAction in page-buttons.tsx, which imports it directly
      // instead of going through this key.
      run: async () => (await import('./receipts/sync-with-tra.ts')).syncWithTRA(),
    },
  },
  // The search code is fetched with the first query, and later queries reuse the loaded module.
  searchRecords: async (query) => (await import('./search-records.ts')).searchRecords(query),
  phoneHome: {
    load: () => import('./dashboard/home-figures.ts'),
    rail: [
      { action: 'openIssueReceiptModal', label: WORDS.receipt },
      'openRegisterDeviceModal',
      { action: 'syncWithTRA', noPlus: true },
    ],
  },
});
