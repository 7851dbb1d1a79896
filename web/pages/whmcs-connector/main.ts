import {
  CloudDownload,
  LayoutDashboard,
  Link2,
  PackagePlus,
  ReceiptText,
  RefreshCw,
  Repeat,
  Settings,
  Users,
} from 'lucide-preact';
import { lang } from '#core/language.ts';
import { startModulePage } from '#shell/start-module-page.tsx';
import { WORDS } from '#ui/common-words.ts';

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
      firstReads: ['/whmcs-connector/client-states?tenantId=:tenant'],
      view: () => import('./clients/client-list.tsx'),
    },
    {
      id: 'tenant-links',
      label: () => lang('Vexla Tenant Links', 'Viungo vya Kampuni'),
      icon: Link2,
      view: () => import('./tenant-links/link-list.tsx'),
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
      id: 'settings',
      group: () => lang('Configuration', 'Usanidi'),
      label: WORDS.settings,
      icon: Settings,
      view: () => import('./settings/settings.tsx'),
    },
  ],
  actions: {
    syncCatalog: {
      label: () => lang('Sync catalog', 'Sawazisha katalogi'),
      icon: RefreshCw,
      run: async () => (await import('./catalog/catalog.ts')).syncCatalog(),
    },
  },
  phoneHome: {
    section: 'dashboard',
    rail: [{ action: 'syncCatalog', noPlus: true }],
    tiles: ['clients', 'tenant-links', 'renewals', 'catalog', 'publish', 'invoices', 'settings'],
    load: () => import('./dashboard/stats.ts'),
  },
  // Nothing here belongs to a branch.
  reloadData: () => undefined,
});
