/*
 * Declares the sections of the settings page and works out which of them the present user gets to
 * see. The groups are a fixed table, while labels, visibility and views are functions, evaluated
 * only when they are called. `settingsSections` flattens the table into one list, drops what is
 * hidden and puts each group's heading on the first section left. The order in the table is
 * therefore the order on the page.
 */
import {
  BookOpenText,
  Building2,
  Coins,
  Contact,
  CreditCard,
  DatabaseBackup,
  FileText,
  HardDrive,
  Landmark,
  LayoutDashboard,
  LayoutGrid,
  LayoutTemplate,
  Palette,
  Plug,
  ReceiptText,
  ShoppingBag,
  ShoppingCart,
  SunMoon,
  TriangleAlert,
  Truck,
  Upload,
} from 'lucide-preact';
import { lang } from '#core/language.ts';
import type { Label, Section } from '#shell/page-declaration.ts';
import { WORDS } from '#ui/common-words.ts';
import { ACCESS_SECTIONS, WORKSPACE_SECTIONS } from './access-sections.ts';
import { isModuleShown, managesWorkspace } from './frame/visibility.ts';

/**
 * A group exists only in this table. In the flat list its label survives as the `group` of one
 * section, so a group with nothing to show leaves no trace.
 */
interface SectionGroup {
  label: Label;
  sections: Section[];
}

/**
 * Returns a test instead of a result, so rights and modules are checked each time the list is
 * built, not once when the table is created. It repeats `managesWorkspace` because a section's own
 * `visible` replaces the administrator default instead of adding to it.
 */
const ofModule = (appKey: string) => () => managesWorkspace() && isModuleShown(appKey);

/** A section is for administrators unless its own `visible` says otherwise. */
const GROUPS: SectionGroup[] = [
  {
    // Wrapped in a function so that the language is looked up when the label is needed. A plain
    // `lang` call would fix the wording at the moment this module loads. `WORDS.overview` below is
    // passed uncalled for the same reason.
    label: () => lang('General', 'Jumla'),
    sections: [
      {
        id: 'dashboard',
        label: WORDS.overview,
        icon: LayoutDashboard,
        // The import sits inside the function, so a section's code is requested when its view is
        // called for, not together with the whole page.
        view: () => import('./dashboard/dashboard.tsx'),
      },
      {
        id: 'company',
        label: () => lang('Company Profile', 'Wasifu wa Kampuni'),
        icon: Building2,
        keywords: ['tin', 'vrn', 'address'],
        view: () => import('./business/company-profile.tsx'),
      },
      {
        id: 'branding',
        label: () => lang('Branding', 'Chapa'),
        icon: Palette,
        keywords: ['logo', 'colour', 'color'],
        view: () => import('./branding/branding.tsx'),
      },
      {
        id: 'templates',
        label: () => lang('Document Templates', 'Violezo vya Hati'),
        icon: LayoutTemplate,
        keywords: ['design', 'print', 'footer'],
        view: () => import('./templates/templates.tsx'),
      },
      {
        id: 'integrations',
        label: () => lang('Integrations', 'Miunganisho'),
        icon: Plug,
        keywords: ['sms', 'whatsapp', 'email', 'smtp', 'domain', 'ai'],
        view: () => import('./integrations/integrations.tsx'),
      },
      {
        id: 'appearance',
        label: () => lang('Appearance', 'Mwonekano'),
        icon: SunMoon,
        keywords: ['theme', 'dark', 'density'],
        // Overrides the administrator default, so everybody can set their own appearance. For
        // someone who does not manage the workspace, the sections above are filtered out and this
        // one becomes the first in the group, carrying the "General" heading.
        visible: () => true,
        view: () => import('./workspace/appearance.tsx'),
      },
      {
        id: 'modules',
        label: () => lang('Modules', 'Moduli'),
        icon: LayoutGrid,
        view: () => import('./workspace/modules.tsx'),
      },
      ...WORKSPACE_SECTIONS,
    ],
  },
  { label: () => lang('Users & Access', 'Watumiaji na Ruhusa'), sections: ACCESS_SECTIONS },
  {
    label: () => lang('Sales & Accounting', 'Mauzo na Uhasibu'),
    sections: [
      {
        id: 'invoices',
        label: () => lang('Invoices', 'Ankara'),
        icon: ReceiptText,
        keywords: ['numbering', 'prefix', 'payment terms'],
        visible: ofModule('accounting'),
        view: () => import('./business/invoice-settings.tsx'),
      },
      {
        id: 'quotations',
        label: () => lang('Quotations', 'Nukuu'),
        icon: FileText,
        visible: ofModule('accounting'),
        view: () => import('./business/quotation-settings.tsx'),
      },
      {
        id: 'payment-details',
        label: () => lang('Payment Details', 'Maelezo ya Malipo'),
        icon: Landmark,
        keywords: ['bank', 'mobile money'],
        // Has no module condition, unlike its neighbours. With accounting, payments and messaging
        // all hidden, an administrator still sees this section and the currencies, and this one
        // then carries the group's heading.
        view: () => import('./business/payment-details.tsx'),
      },
      {
        id: 'online-payments',
        label: () => lang('Online Payments', 'Malipo ya Mtandaoni'),
        icon: CreditCard,
        keywords: ['gateway'],
        visible: ofModule('payments'),
        view: () => import('./gateways/online-payments.tsx'),
      },
      {
        id: 'currencies',
        label: () => lang('Currencies', 'Sarafu'),
        icon: Coins,
        keywords: ['exchange rates'],
        view: () => import('./currencies/currencies.tsx'),
      },
      {
        id: 'accounts',
        label: () => lang('Chart of Accounts', 'Orodha ya Akaunti'),
        icon: BookOpenText,
        visible: ofModule('accounting'),
        view: () => import('./data/chart-of-accounts.tsx'),
      },
      {
        id: 'customer-groups',
        label: () => lang('Customer Groups', 'Makundi ya Wateja'),
        icon: Contact,
        visible: ofModule('messaging'),
        view: () => import('./data/customer-groups.tsx'),
      },
    ],
  },
  {
    // All three sections depend on the `ecommerce` module. When it is hidden the filter leaves
    // none of them, so the heading disappears as well.
    label: () => lang('Ecommerce', 'Duka la Mtandaoni'),
    sections: [
      {
        id: 'ec-store',
        label: () => lang('Store', 'Duka'),
        icon: ShoppingBag,
        visible: ofModule('ecommerce'),
        view: () => import('./store/store-settings.tsx'),
      },
      {
        id: 'ec-checkout',
        label: () => lang('Checkout', 'Malipo ya Duka'),
        icon: ShoppingCart,
        visible: ofModule('ecommerce'),
        view: () => import('./store/checkout-settings.tsx'),
      },
      {
        id: 'ec-delivery',
        label: () => lang('Delivery Zones', 'Maeneo ya Kufikisha'),
        icon: Truck,
        keywords: ['shipping'],
        visible: ofModule('ecommerce'),
        view: () => import('./data/delivery-zones.tsx'),
      },
    ],
  },
  {
    // No section here has a `visible` of its own, so the whole group is for those who manage the
    // workspace.
    label: () => lang('Data', 'Data'),
    sections: [
      {
        id: 'backups',
        // The id `backups` is also the value an outside sign-in returns with in the address, so
        // renaming it would break that return.
        label: () => lang('Backups', 'Nakala Rudufu'),
        icon: DatabaseBackup,
        keywords: ['google drive'],
        view: () => import('./backups/backups.tsx'),
      },
      {
        id: 'import',
        label: () => lang('Import Data', 'Ingiza Data'),
        icon: Upload,
        keywords: ['csv'],
        view: () => import('./data/csv-import.tsx'),
      },
      {
        id: 'usage-stats',
        label: () => lang('Storage & Usage', 'Nafasi na Matumizi'),
        icon: HardDrive,
        view: () => import('./usage/usage.tsx'),
      },
      {
        id: 'danger-zone',
        label: () => lang('Danger Zone', 'Eneo la Hatari'),
        icon: TriangleAlert,
        keywords: ['delete organization', 'transfer ownership'],
        view: () => import('./danger-zone/danger-zone.tsx'),
      },
    ],
  },
];

/** The page's one list of sections. The first section on show in each group carries the group's heading. */
export function settingsSections(): Section[] {
  // Filtering comes before numbering, so index 0 is the first section on show and not the first in
  // the table. The heading goes onto a new object: writing it to the section itself would leave it
  // there for later calls, when another section may come first. As the section is copied over the
  // heading, a `group` of its own would win.
  return GROUPS.flatMap(({ label, sections }) =>
    sections
      .filter(({ visible = managesWorkspace }) => visible())
      .map((section, index) => (index === 0 ? Object.assign({ group: label }, section) : section)),
  );
}
