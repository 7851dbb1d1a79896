/*
 * Turns a raw table name into a module and a readable label in the current language. The first
 * matching prefix decides the module, and what follows it becomes the label, with a Swahili record
 * name looked up beside it. The type check on the prefix list asks for an entry for each
 * `DataOwner`, so a new owner without one does not compile.
 */
import type { DataOwner } from '#contract/company/module-keys.ts';
import { tableInSwahili } from '#contract/record-names.ts';
import { capitalise, type Words } from '#contract/wording.ts';
import { lang } from '#core/language.ts';

/** Longer prefixes stand before the shorter ones that they contain; the first match wins. */
const modulesByPrefix = Object.entries({
  contract_farming_: ['Farming', 'Kilimo'],
  filing_pro_: ['Dezero Vev', 'Dezero Vev'],
  whmcs_connector_: ['WHMCS', 'WHMCS'],
  web_hosting_: ['Web Hosting', 'Hosting ya Tovuti'],
  hr_payroll_: ['HR & Payroll', 'Wafanyakazi na Mishahara'],
  social_media_: ['Social Media', 'Mitandao ya Kijamii'],
  bulk_sms_: ['Bulk SMS', 'SMS kwa Wingi'],
  ai_cpa_: ['AI CPA', 'AI CPA'],
  ai_agent_: ['AI Agent', 'Wakala wa AI'],
  ai_provider_: ['AI', 'AI'],
  ai_system_: ['AI', 'AI'],
  tra_vfd_: ['TRA / VFD', 'TRA / VFD'],
  accounting_: ['Accounting', 'Uhasibu'],
  crm_: ['CRM', 'CRM'],
  inventory_: ['Inventory', 'Stoki'],
  pos_: ['POS', 'POS'],
  ecommerce_: ['Ecommerce', 'Duka la Mtandaoni'],
  mf_: ['Microfinance', 'Mikopo Midogo'],
  microfinance_: ['Microfinance', 'Mikopo Midogo'],
  hotel_: ['Hotel', 'Hoteli'],
  manufacturing_: ['Manufacturing', 'Uzalishaji'],
  filing_: ['Filing', 'Mawasilisho'],
  payments_: ['Payments', 'Malipo'],
  procurement_: ['Procurement', 'Manunuzi'],
  compliance_: ['Compliance', 'Uzingatiaji'],
  messaging_: ['Messaging', 'Ujumbe'],
  teamwork_: ['Teamwork', 'Kazi za Timu'],
  portals_: ['Portals', 'Portal'],
  audit_: ['Audit', 'Ukaguzi'],
  auth_: ['Auth', 'Kuingia'],
  ai_: ['AI', 'AI'],
  automation_: ['Automation', 'Otomatiki'],
  reporting_: ['Reporting', 'Ripoti'],
  workspace_: ['Workspace', 'Eneo la kazi'],
  tenant_: ['Tenant', 'Kampuni'],
  referrals_: ['Referrals', 'Uelekezaji'],
  user_: ['User', 'Watumiaji'],
  google_: ['Google', 'Google'],
  billing_: ['Billing', 'Malipo ya Vexla'],
  generated_: ['Generated', 'Zilizotengenezwa'],
  attorneys_: ['Attorneys', 'Mawakili'],
  tarvolt360_: ['Tarvolt 360', 'Tarvolt 360'],
  solvane_: ['Events', 'Matukio'],
  ads_manager_: ['Ads Manager', 'Usimamizi wa Matangazo'],
  dashboard_: ['Dashboard', 'Dashibodi'],
  mail_: ['Mail', 'Barua Pepe'],
} satisfies Record<`${DataOwner}_`, Words> & Record<string, Words>);

/**
 * Holds finished text in the language of the moment, so a kept value does not follow a later
 * change of language.
 */
export interface TableName {
  module: string;
  label: string;
}

/** Some names tell their module once more: `contract_farming_farming_visits`. */
const SAID_TWICE = /^(farming|mf|tarvolt)_(?=.)/;

/** `mf_loan_repayments` reads "Loan Repayments" under "Microfinance". */
export function describeTable(name: string): TableName {
  // Without a match the prefix is empty, so nothing is cut off: `sessions` keeps its whole name
  // under "Other".
  const [prefix, module] = modulesByPrefix.find(([start]) => name.startsWith(start)) ?? ['', ['Other', 'Nyingine']];
  // `contract_farming_farming_visits` loses its prefix, then the repeated `farming_`, and leaves
  // "visits".
  const words = name.slice(prefix.length).replace(SAID_TWICE, '').replaceAll('_', ' ').trim();
  // `accounting_` has no words left after its prefix, so the raw name stands in for an empty
  // label.
  const label = words.split(' ').map(capitalise).join(' ') || name;
  // The shortened words are looked up first, then the full name with its module; the English label
  // is the last resort.
  const swahili = tableInSwahili(words) ?? tableInSwahili(name.replaceAll('_', ' ')) ?? label;
  return { module: lang(...module), label: lang(label, capitalise(swahili)) };
}
