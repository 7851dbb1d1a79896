import { Building2, CreditCard, FileText, Landmark, LayoutGrid, Palette, ReceiptText, SunMoon } from 'lucide-preact';
import { lang } from '#core/language.ts';
import type { Label, Section } from '#shell/page-declaration.ts';
import { isModuleShown, managesWorkspace } from './frame/visibility.ts';

interface SectionGroup {
  label: Label;
  sections: Section[];
}

const ofModule = (appKey: string) => () => managesWorkspace() && isModuleShown(appKey);

/** A section is for administrators unless its own `visible` says otherwise. */
const GROUPS: SectionGroup[] = [
  {
    label: () => lang('General', 'Jumla'),
    sections: [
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
        id: 'appearance',
        label: () => lang('Appearance', 'Mwonekano'),
        icon: SunMoon,
        keywords: ['theme', 'dark', 'density'],
        visible: () => true,
        view: () => import('./workspace/appearance.tsx'),
      },
      {
        id: 'modules',
        label: () => lang('Modules', 'Moduli'),
        icon: LayoutGrid,
        view: () => import('./workspace/modules.tsx'),
      },
    ],
  },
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
    ],
  },
];

/** The page's one list of sections. The first section on show in each group carries the group's heading. */
export function settingsSections(): Section[] {
  return GROUPS.flatMap(({ label, sections }) =>
    sections
      .filter(({ visible = managesWorkspace }) => visible())
      .map((section, index) => (index === 0 ? Object.assign({ group: label }, section) : section)),
  );
}
