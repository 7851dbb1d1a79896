import {
  ArrowRightLeft,
  CloudDownload,
  LayoutDashboard,
  Link2,
  Mails,
  PackagePlus,
  ReceiptText,
  RefreshCw,
  Repeat,
  Settings,
  ShoppingCart,
  UserPlus,
  Users,
} from 'lucide-preact';
import { isAdministrator } from '#contract/auth/role-access.ts';
import { lang } from '#core/language.ts';
import { actor } from '#core/session/session-store.ts';
import { startModulePage } from '#shell/start-module-page.tsx';
import { WORDS } from '#ui/common-words.ts';
import { isUnconnected } from './frame/connector.ts';
import { openNewClientForm, openNewOrderModal } from './frame/openers.ts';

const isConnected = () => !isUnconnected();

startModulePage({
  module: 'whmcs-connector',
  sections: [
    {
      id: 'dashboard',
      group: WORDS.overview,
      label: WORDS.dashboard,
      icon: LayoutDashboard,
      view: () => import('./dashboard/dashboard.tsx'),
    },
    {
      id: 'clients',
      group: () => lang('Operations', 'Uendeshaji'),
      label: () => lang('Clients', 'Wateja'),
      icon: Users,
      isMainList: true,
      firstReads: ['/whmcs-connector/client-states?tenantId=:tenant'],
      view: () => import('./clients/client-list.tsx'),
    },
    {
      id: 'orders',
      label: () => lang('New Order', 'Oda Mpya'),
      icon: ShoppingCart,
      view: () => import('./orders/latest-order.tsx'),
    },
    {
      id: 'tenant-links',
      label: () => lang('Vexla Tenant Links', 'Viungo vya Kampuni'),
      icon: Link2,
      view: () => import('./tenant-links/link-list.tsx'),
      visible: () => isAdministrator(actor.value),
    },
    {
      id: 'renewals',
      label: () => lang('Upcoming Renewals', 'Upyaji Unaokuja'),
      icon: Repeat,
      view: () => import('./dashboard/renewal-list.tsx'),
    },
    {
      id: 'catalog',
      group: () => lang('Catalog', 'Katalogi'),
      label: () => lang('Catalog Sync', 'Usawazishaji wa Katalogi'),
      icon: CloudDownload,
      view: () => import('./catalog/catalog-sync.tsx'),
    },
    {
      id: 'publish',
      label: () => lang('Inventory Publish', 'Chapisha kwenye Stoki'),
      icon: PackagePlus,
      view: () => import('./catalog/inventory-publish.tsx'),
    },
    {
      id: 'invoices',
      group: () => lang('Billing', 'Malipo'),
      label: () => lang('Unpaid Invoices', 'Ankara Zisizolipwa'),
      icon: ReceiptText,
      view: () => import('./invoices/unpaid-list.tsx'),
    },
    {
      id: 'hosting-transfer',
      group: () => lang('Migrations', 'Uhamishaji'),
      label: () => lang('cPanel Transfer', 'Uhamisho wa cPanel'),
      icon: ArrowRightLeft,
      view: () => import('./migrations/hosting-transfer.tsx'),
    },
    {
      id: 'email-migration',
      label: () => lang('Email Migration', 'Uhamishaji wa Barua Pepe'),
      icon: Mails,
      view: () => import('./migrations/email-migration.tsx'),
    },
    {
      id: 'settings',
      group: () => lang('Configuration', 'Usanidi'),
      label: WORDS.settings,
      icon: Settings,
      view: () => import('./settings/settings.tsx'),
    },
  ],
  published: () => import('./published.ts'),
  actions: {
    newClient: {
      label: () => lang('New Client', 'Mteja Mpya'),
      icon: UserPlus,
      run: openNewClientForm,
      visible: isConnected,
    },
    newOrder: {
      label: () => lang('New Order', 'Oda Mpya'),
      icon: ShoppingCart,
      run: openNewOrderModal,
      visible: isConnected,
    },
    syncCatalog: {
      label: () => lang('Sync catalog', 'Sawazisha katalogi'),
      icon: RefreshCw,
      run: async () => (await import('./catalog/catalog.ts')).syncCatalog(),
      visible: isConnected,
    },
  },
  searchRecords: async (query) => (await import('./search-records.ts')).searchRecords(query),
  phoneHome: {
    section: 'dashboard',
    rail: [
      { action: 'newClient', label: () => lang('Client', 'Mteja') },
      { action: 'newOrder', label: () => lang('Order', 'Oda') },
      { action: 'syncCatalog', noPlus: true },
    ],
    tiles: [
      'clients',
      'tenant-links',
      'renewals',
      'catalog',
      'publish',
      'invoices',
      'hosting-transfer',
      'email-migration',
      'settings',
    ],
    load: () => import('./dashboard/stats.ts'),
  },
  // Nothing here belongs to a branch.
  reloadData: () => undefined,
});
