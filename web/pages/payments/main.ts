/*
 * Starts the payments page by describing it to startModulePage: its sections, actions, record
 * search and home screen on the phone. The code behind them is brought in by dynamic imports
 * inside functions, so loading this module does not load the screens. The parts refer to each
 * other by name: a `createAction` and an entry of the rail must match a key under `actions`, and
 * other modules open sections by their ids.
 */
import { ArrowLeftRight, Banknote, Download, Landmark, Link, Webhook } from 'lucide-preact';
import { isAdministrator } from '#contract/auth/role-access.ts';
import { lang } from '#core/language.ts';
import { actor } from '#core/session/session-store.ts';
import { startModulePage } from '#shell/start-module-page.tsx';

startModulePage({
  module: 'payments',
  sections: [
    {
      id: 'transactions',
      // A function, so that the language is consulted when the label is needed and not while the
      // page starts.
      label: () => lang('Transactions', 'Miamala'),
      icon: ArrowLeftRight,
      view: () => import('./transactions/transaction-list.tsx'),
      createAction: 'openRecordPaymentModal',
    },
    {
      id: 'links',
      label: () => lang('Payment links', 'Viungo vya malipo'),
      icon: Link,
      // The import gives the whole module, and the section is drawn by its export named View.
      view: () => import('./links/link-list.tsx'),
      createAction: 'openCreateCheckoutSessionModal',
    },
    {
      id: 'gateways',
      label: () => lang('Gateways', 'Njia za malipo'),
      icon: Landmark,
      view: () => import('./gateways/gateway-list.tsx'),
      keywords: ['azampay', 'pesapal', 'selcom', 'clickpesa'],
    },
    {
      id: 'webhooks',
      label: () => lang('Webhook logs', 'Kumbukumbu za webhook'),
      icon: Webhook,
      view: () => import('./gateways/webhook-log.tsx'),
    },
  ],
  actions: {
    openRecordPaymentModal: {
      label: () => lang('Record payment', 'Rekodi malipo'),
      icon: Banknote,
      run: async () => (await import('./transactions/record-payment.tsx')).openRecordPaymentModal(),
      linkable: true,
    },
    openCreateCheckoutSessionModal: {
      label: () => lang('Payment link', 'Kiungo cha malipo'),
      icon: Link,
      // Two steps: the module is loaded, then its function is called. A failed import rejects the
      // promise before any dialog opens.
      run: async () => (await import('./links/link-dialog.tsx')).openCreateCheckoutSessionModal(),
      linkable: true,
    },
    openGatewaySetupModal: {
      label: () => lang('Set up a gateway', 'Sanidi njia ya malipo'),
      icon: Landmark,
      // The same test as for the buttons in the gateway list, read at each call since the actor
      // can change.
      visible: () => isAdministrator(actor.value),
      // Passes no provider, so the user is asked to choose a gateway.
      run: async () => (await import('./gateways/gateway-setup.tsx')).openGatewaySetupModal(),
      linkable: true,
    },
    exportPayments: {
      label: () => lang('Export payments', 'Pakua malipo'),
      icon: Download,
      run: async () => (await import('./transactions/export-payments.ts')).exportPayments(),
    },
  },
  // The search code, too, is loaded with the first query. Later queries get the module already
  // loaded.
  searchRecords: async (query) => (await import('./search-records.ts')).searchRecords(query),
  phoneHome: {
    // In the rail, a plain string names an action alone, while an object adds a label of its own,
    // such as "Payment" where the action says "Record payment".
    load: () => import('./transactions/home-figures.ts'),
    rail: [
      { action: 'openRecordPaymentModal', label: () => lang('Payment', 'Malipo') },
      'openCreateCheckoutSessionModal',
      { action: 'openGatewaySetupModal', label: () => lang('Gateway', 'Njia ya malipo') },
      { action: 'exportPayments', label: () => lang('Export', 'Pakua'), noPlus: true },
    ],
  },
});
