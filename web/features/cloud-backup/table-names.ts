import type { DataOwner } from '#contract/company/module-keys.ts';
import { capitalise } from '#contract/wording.ts';

/** Longer prefixes stand before the shorter ones that they contain; the first match wins. */
const modulesByPrefix = Object.entries({
  contract_farming_: 'Farming',
  filing_pro_: 'Dezero Vev',
  whmcs_connector_: 'WHMCS',
  web_hosting_: 'Web Hosting',
  hr_payroll_: 'HR & Payroll',
  social_media_: 'Social Media',
  bulk_sms_: 'Bulk SMS',
  ai_cpa_: 'AI CPA',
  ai_agent_: 'AI Agent',
  ai_provider_: 'AI',
  ai_system_: 'AI',
  tra_vfd_: 'TRA / VFD',
  accounting_: 'Accounting',
  crm_: 'CRM',
  inventory_: 'Inventory',
  pos_: 'POS',
  ecommerce_: 'Ecommerce',
  mf_: 'Microfinance',
  microfinance_: 'Microfinance',
  hotel_: 'Hotel',
  manufacturing_: 'Manufacturing',
  filing_: 'Filing',
  payments_: 'Payments',
  procurement_: 'Procurement',
  compliance_: 'Compliance',
  messaging_: 'Messaging',
  teamwork_: 'Teamwork',
  portals_: 'Portals',
  audit_: 'Audit',
  auth_: 'Auth',
  ai_: 'AI',
  automation_: 'Automation',
  reporting_: 'Reporting',
  workspace_: 'Workspace',
  tenant_: 'Tenant',
  referrals_: 'Referrals',
  user_: 'User',
  google_: 'Google',
  billing_: 'Billing',
  generated_: 'Generated',
  attorneys_: 'Attorneys',
  tarvolt360_: 'Tarvolt 360',
  solvane_: 'Events',
  ads_manager_: 'Ads Manager',
  dashboard_: 'Dashboard',
  mail_: 'Mail',
} satisfies Record<`${DataOwner}_`, string> & Record<string, string>);

export interface TableName {
  module: string;
  label: string;
}

/** `mf_loan_repayments` reads "Loan Repayments" under "Microfinance". */
export function describeTable(name: string): TableName {
  const [prefix, module] = modulesByPrefix.find(([start]) => name.startsWith(start)) ?? ['', 'Other'];
  const label = name.slice(prefix.length).split('_').map(capitalise).join(' ').trim();
  return { module, label: label || name };
}
