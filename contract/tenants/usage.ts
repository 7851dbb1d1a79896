import type { ModuleSlug } from '#contract/company/module-keys.ts';
import type { Channel } from '../documents/sending.ts';

export interface StorageUsage {
  totalUsedMb?: number;
  totalQuotaMb?: number;
}

export const USAGE_MODULES = [
  'accounting',
  'inventory',
  'hr-payroll',
  'crm',
  'messaging',
] as const satisfies ModuleSlug[];
export type UsageModule = (typeof USAGE_MODULES)[number];

export interface ModuleUsage {
  module: UsageModule;
  actions: number;
  created: number;
  lastUsedAt?: string | undefined;
}

export interface ChannelUsage {
  channel: Channel;
  sent: number;
  /** These two are absent when no delivery reports come. */
  delivered?: number;
  failed?: number;
  /** Absent when no message carried a cost. */
  costTzs?: number | undefined;
}

export interface MonthUsage {
  /** As 2026-03. */
  month: string;
  modules: ModuleUsage[];
  channels: ChannelUsage[];
}

const ENTITY_TYPES: Record<UsageModule, RegExp> = {
  accounting:
    /^(invoice|customer|reconciliation|journal|journal_entry|account|payment|receipt|quotation|credit_note|delivery_note|packing_slip|purchase_order)$/,
  inventory: /^item$|inventory|stock/,
  'hr-payroll': /^(employee|payroll|payroll_run|payslip)$|leave/,
  crm: /^(lead|deal|contact)$|crm/,
  messaging: /notification|message|sms|whatsapp|email|campaign/,
};

/** The module that an audit record counts for: the first whose kinds of record include its own. */
export function usageAuditModuleKey(entityType: string): UsageModule | undefined {
  return USAGE_MODULES.find((module) => ENTITY_TYPES[module].test(entityType.toLowerCase()));
}
