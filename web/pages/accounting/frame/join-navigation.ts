import { lang } from '#core/language.ts';
import type { Label, PageDeclaration, Section } from '#shell/page-declaration.ts';
import { WORDS } from '#ui/common-words.ts';

/** One folder's share of the page's declaration. */
export interface AccountingNavigation extends Pick<PageDeclaration, 'actions' | 'recordOpeners' | 'phoneHome'> {
  sections?: Section[];
}

/** The sidebar's headings, each with its sections in order. */
const SIDEBAR: [heading: Label | undefined, sectionIds: string][] = [
  [undefined, 'dashboard'],
  [
    () => lang('Sales', 'Mauzo'),
    `customers quotes sales-orders invoices recurring-invoices contract-sales sales-receipts
     payments-received paid-advances credit-notes delivery-notes packing-slips`,
  ],
  [
    () => lang('Purchases', 'Manunuzi'),
    'vendors expenses purchase-orders bills recurring-bills payments-made vendor-credits',
  ],
  [
    () => lang('Accountant', 'Mhasibu'),
    'loans journals bulk-update currency-adjustments coa transaction-locking trash',
  ],
  [() => WORDS.reports(), 'reports'],
];

export function joinNavigation(folders: AccountingNavigation[]): Omit<PageDeclaration, 'module'> {
  const declared = folders.flatMap((folder) => folder.sections ?? []);
  const sections = SIDEBAR.flatMap(([group, ids]) =>
    ids
      .split(/\s+/)
      .flatMap((id) => declared.filter((section) => section.id === id).map((section) => ({ ...section, group }))),
  );
  return {
    sections,
    actions: Object.fromEntries(folders.flatMap((folder) => Object.entries(folder.actions ?? {}))),
    recordOpeners: Object.fromEntries(folders.flatMap((folder) => Object.entries(folder.recordOpeners ?? {}))),
    phoneHome: folders.find((folder) => folder.phoneHome)?.phoneHome,
  };
}
