/*
 * Lists the modules by label and slug, with further words that people may use for them in English
 * or Swahili. It is plain data, built once when the module loads.
 */
import type { ModuleSlug } from '#contract/company/module-keys.ts';

export interface KnownModule {
  label: string;
  slug: string;
  /** Lower case, with Swahili synonyms. */
  keywords: readonly string[];
}

/**
 * Narrows the slug to a known module or `settings`, so a misspelt one fails the type check,
 * although `KnownModule` itself takes any string.
 */
function known(label: string, slug: ModuleSlug | 'settings', ...keywords: string[]): KnownModule {
  return { label, slug, keywords };
}

/**
 * The Payments row becomes the slug `payments` with the keywords `pay`, `malipo` and `collection`.
 * A label's own word is not always repeated: `accounting` is missing from its keywords, so
 * matching on keywords alone would not find it.
 */
export const knownModules: readonly KnownModule[] = [
  known('Dashboard', 'dashboard', 'home', 'overview', 'dashibodi'),
  known('Accounting', 'accounting', 'finance', 'ledger', 'uhasibu'),
  known('Procurement', 'procurement', 'purchase', 'buying', 'manunuzi'),
  known('Payments', 'payments', 'pay', 'malipo', 'collection'),
  known('TRA / VFD', 'tra-vfd', 'tax', 'vfd', 'tra', 'fiscal'),
  known('Inventory', 'inventory', 'stock', 'products', 'hifadhi', 'bidhaa'),
  known('CRM', 'crm', 'contacts', 'leads', 'sales', 'pipeline'),
  known('HR & Payroll', 'hr-payroll', 'employees', 'salary', 'staff', 'mishahara'),
  known('Messaging', 'messaging', 'sms', 'email', 'whatsapp', 'notifications'),
  known('Social Media', 'social-media', 'facebook', 'instagram', 'twitter', 'post'),
  known('Ecommerce', 'ecommerce', 'shop', 'store', 'online'),
  known('Microfinance', 'microfinance', 'loans', 'mkopo', 'savings', 'saccos'),
  known('Teamwork', 'teamwork', 'tasks', 'projects', 'team'),
  known('Attorneys', 'attorneys', 'law', 'legal', 'matter', 'hearing', 'sheria', 'advocate'),
  known('AI CPA', 'ai-cpa', 'ai', 'assistant', 'cpa', 'accountant'),
  known(
    'Dezero Vev',
    'filing-pro',
    'files',
    'documents',
    'filing',
    'letter',
    'resolution',
    'affidavit',
    'nyaraka',
    'barua',
    'azimio',
    'board',
    'bank',
    'loan',
  ),
  known('Reporting', 'reporting', 'reports', 'analytics', 'data'),
  known('Settings', 'settings', 'config', 'preferences', 'mipangilio'),
];
