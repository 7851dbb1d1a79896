import type { ModuleKey } from '#contract/company/module-keys.ts';
import { deployment } from '#core/deployment.ts';
import { lang } from '#core/language.ts';

/** The launcher's groups, in the order in which it shows them. */
export const appGroups = {
  Workspace: 'Eneo la kazi',
  Finance: 'Fedha',
  Operations: 'Uendeshaji',
  'Sales & Marketing': 'Mauzo na Masoko',
  Industries: 'Sekta',
  More: 'Zaidi',
};

export type AppGroup = keyof typeof appGroups;

/** A module, or an entry that opens with one. */
export type AppKey = ModuleKey | 'pos_app' | 'projects';

export interface App {
  appKey: AppKey;
  name: string;
  swahiliName: string;
  /** The caption of the phone tab, where the name is too long for it. */
  shortLabel?: () => string;
  href: string;
  group: AppGroup;
  /** Pinned apps lead every list, smaller first. */
  pinOrder?: number;
  /** The address of an app that lives outside this client; empty where the deployment has none. */
  external?: string;
  /** The module whose access opens it, where that is not its own key. */
  opensWith?: ModuleKey;
  /** The second module of an entry that covers two; a member may hold either. */
  otherHalf?: { appKey: ModuleKey; href: string };
  /** Shown only in the operator's own workspace. */
  ownerOnly?: boolean;
  /** Shown only to a company that works with projects. */
  projectsOnly?: boolean;
}

function app(appKey: AppKey, name: string, swahiliName: string, group: AppGroup, rest: Partial<App> = {}): App {
  return { appKey, name, swahiliName, group, href: `/${appKey.replaceAll('_', '-')}/`, ...rest };
}

export const appCatalogue: readonly App[] = [
  app('dashboard', 'Dashboard', 'Dashibodi', 'Workspace', { pinOrder: 1, shortLabel: () => lang('Home', 'Mwanzo') }),
  app('accounting', 'Accounting', 'Uhasibu', 'Finance', { pinOrder: 2 }),
  app('payments', 'Payments', 'Malipo', 'Finance'),
  app('tra_vfd', 'TRA / VFD', 'TRA / VFD', 'Finance'),
  app('reporting', 'Tools', 'Zana', 'Finance', { otherHalf: { appKey: 'ai_cpa', href: '/ai-cpa/' } }),
  app('inventory', 'Inventory', 'Stoki', 'Operations', { shortLabel: () => lang('Inventory', 'Stoki') }),
  app('pos', 'POS', 'POS', 'Operations'),
  app('pos_app', 'POS App', 'Programu ya Mauzo', 'Operations', { external: deployment.posAppUrl, opensWith: 'pos' }),
  app('procurement', 'Procurement', 'Manunuzi', 'Operations', { shortLabel: () => lang('Buying', 'Manunuzi') }),
  app('hr_payroll', 'HR & Payroll', 'Wafanyakazi na Mishahara', 'Operations', {
    shortLabel: () => lang('HR', 'Wafanyakazi'),
  }),
  app('teamwork', 'Teamwork', 'Kazi za Timu', 'Workspace', { shortLabel: () => lang('Teamwork', 'Timu') }),
  app('projects', 'Projects', 'Miradi', 'Workspace', {
    href: '/teamwork/?mode=projects',
    projectsOnly: true,
    opensWith: 'teamwork',
  }),
  app('filing_pro', 'Dezero Vev', 'Dezero Vev', 'Workspace', { shortLabel: () => lang('Filings', 'Nyaraka') }),
  app('messaging', 'Bulk SMS & CRM', 'SMS kwa Wingi na CRM', 'Sales & Marketing', {
    otherHalf: { appKey: 'crm', href: '/crm/' },
    shortLabel: () => 'SMS & CRM',
  }),
  app('social_media', 'Social Media', 'Mitandao ya Kijamii', 'Sales & Marketing', {
    shortLabel: () => lang('Social', 'Mitandao'),
  }),
  app('ads_manager', 'Ads Manager', 'Usimamizi wa Matangazo', 'Sales & Marketing', {
    shortLabel: () => lang('Ads', 'Matangazo'),
  }),
  app('ecommerce', 'Ecommerce', 'Duka la Mtandaoni', 'Sales & Marketing', { shortLabel: () => lang('Store', 'Duka') }),
  app('microfinance', 'Microfinance', 'Mikopo Midogo', 'Industries', { shortLabel: () => lang('Loans', 'Mikopo') }),
  app('manufacturing', 'Manufacturing', 'Uzalishaji', 'Industries'),
  app('contract_farming', 'Farming', 'Kilimo', 'Industries'),
  app('tarvolt360', 'Tarvolt 360', 'Tarvolt 360', 'Industries', { shortLabel: () => lang('Fleet', 'Magari') }),
  app('attorneys', 'Attorneys', 'Mawakili', 'Industries'),
  app('hotel', 'Hotel', 'Hoteli', 'Industries'),
  app('solvane', 'Events', 'Matukio', 'Industries'),
  app('web_hosting', 'Hosting', 'Hosting ya Tovuti', 'More', { shortLabel: () => lang('Hosting', 'Tovuti') }),
  app('whmcs_connector', 'WHMCS', 'WHMCS', 'More', { ownerOnly: true }),
];

export function appLabel({ name, swahiliName }: App): string {
  return lang(name, swahiliName);
}

export function groupLabel(group: AppGroup): string {
  return lang(group, appGroups[group]);
}
