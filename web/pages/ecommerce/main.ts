/*
 * Declares the store module to the shell in a single call: its sections, actions, record search
 * and phone home. Screens, search and home figures are given as functions around dynamic imports,
 * so their code is fetched when the shell asks for it and not with this entry. The actions are the
 * exception, being imported at the start.
 */
import {
  ChartColumn,
  FileText,
  FolderTree,
  LayoutDashboard,
  Package,
  Palette,
  ShoppingCart,
  Star,
  Store,
  TicketPercent,
  Truck,
  Users,
} from 'lucide-preact';
import { lang } from '#core/language.ts';
import { startModulePage } from '#shell/start-module-page.tsx';
import { WORDS } from '#ui/common-words.ts';
import { ACTIONS } from './actions.ts';
import { STORE_WORDS } from './store-words.ts';

// Section ids are used outside this list: home-figures.ts calls `showSection` with 'setup', and
// the sales tabs call it with 'sales'. Renaming an id means changing those calls as well.
startModulePage({
  module: 'ecommerce',
  sections: [
    {
      id: 'dashboard',
      // Labels and groups are handed over as functions, not as finished text, so the words are
      // chosen when the shell calls them and not when this module loads.
      group: () => lang('Ecommerce', 'Duka la Mtandaoni'),
      label: WORDS.dashboard,
      icon: LayoutDashboard,
      view: () => import('./dashboard/dashboard.tsx'),
      firstReads: [
        '/ecommerce/stores?tenantId=:tenant',
        '/ecommerce/orders?tenantId=:tenant',
        '/ecommerce/products?tenantId=:tenant',
        '/ecommerce/customers?tenantId=:tenant',
      ],
    },
    {
      id: 'products',
      label: STORE_WORDS.products,
      icon: Package,
      createAction: 'openAddProductModal',
      // The action name 'openAddProductModal' appears again in the phone rail below, as
      // 'ecCreateCoupon' does for coupons, so each pair has to be renamed together.
      view: () => import('./products/product-list.tsx'),
    },
    {
      id: 'orders',
      label: STORE_WORDS.orders,
      icon: ShoppingCart,
      // This section and the dashboard name the same orders path in `firstReads`; a change to that
      // path belongs in both places.
      view: () => import('./orders/order-list.tsx'),
      isMainList: true,
      firstReads: ['/ecommerce/orders?tenantId=:tenant'],
    },
    { id: 'sales', label: STORE_WORDS.sales, icon: ChartColumn, view: () => import('./dashboard/sales.tsx') },
    { id: 'reviews', label: STORE_WORDS.reviews, icon: Star, view: () => import('./reviews/review-list.tsx') },
    {
      id: 'setup',
      group: () => lang('Store Settings', 'Mipangilio ya Duka'),
      label: STORE_WORDS.setup,
      icon: Store,
      keywords: ['domain', 'dns', 'seo'],
      view: () => import('./setup/setup-screen.tsx'),
    },
    {
      id: 'categories',
      label: STORE_WORDS.categories,
      icon: FolderTree,
      createAction: 'ecAddCategory',
      view: () => import('./products/category-list.tsx'),
    },
    { id: 'customers', label: STORE_WORDS.customers, icon: Users, view: () => import('./customers/customer-list.tsx') },
    {
      id: 'coupons',
      label: STORE_WORDS.coupons,
      icon: TicketPercent,
      createAction: 'ecCreateCoupon',
      view: () => import('./coupons/coupon-list.tsx'),
    },
    {
      id: 'shipping',
      label: STORE_WORDS.shipping,
      icon: Truck,
      createAction: 'ecAddShippingZone',
      view: () => import('./shipping/zone-list.tsx'),
    },
    {
      id: 'appearance',
      label: STORE_WORDS.appearance,
      icon: Palette,
      keywords: ['theme'],
      view: () => import('./appearance/appearance-screen.tsx'),
    },
    {
      id: 'pages',
      label: STORE_WORDS.pages,
      icon: FileText,
      createAction: 'ecAddPage',
      view: () => import('./content/page-list.tsx'),
    },
  ],
  actions: ACTIONS,
  // The search code is imported with the first query. Later queries get the same module back
  // without loading it again.
  searchRecords: async (query) => (await import('./search-records.ts')).searchRecords(query),
  phoneHome: {
    // Resolves to the module that exports `figures` and `nextStep`.
    load: () => import('./dashboard/home-figures.ts'),
    rail: [
      { action: 'openAddProductModal', label: WORDS.product },
      { action: 'importFromInventory', label: WORDS.import, noPlus: true },
      { action: 'ecCreateCoupon', label: () => lang('Coupon', 'Kuponi') },
      { action: 'ecPreviewStore', label: () => lang('Preview', 'Angalia'), noPlus: true },
    ],
  },
  published: () => import('./published.ts'),
  // The store belongs to the whole company, so a switch of branch changes nothing here.
  reloadData: () => undefined,
});
