import { INSTALMENT_REFUSALS, type InstalmentRefusal } from '#contract/accounting/instalment-refusals.ts';
import { DEFAULT_SETTINGS } from '#contract/accounting/instalment-rules.ts';
import type {
  ContractPayment,
  InstalmentContract,
  InstalmentSettings,
  PaymentPlan,
} from '#contract/accounting/instalment-sale.ts';
import { recordAudit } from '#server/platform/audit.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { defineCollection } from '#server/platform/store/collection.ts';
import { defineCompanyValue } from '#server/platform/store/company-value.ts';

/** The late-payment terms are those in force at signing: a later change of the settings leaves them alone. */
export interface StoredContract
  extends
    Omit<InstalmentContract, 'status' | 'position'>,
    Pick<InstalmentSettings, 'lateFeePercent' | 'lateFeeGraceDays' | 'defaultAfterDays'> {
  /** Every other status follows from the receipts and the day. */
  status: 'active' | 'returned' | 'cancelled';
  accountingInvoiceId: string;
  /** Names the last automatic reminder, so that it goes out once. */
  lastReminder?: string;
  /** The next one of that kind keeps a week away from it, also where others came in between. */
  lastOverdueReminder?: string | undefined;
}

export const contracts = defineCollection<StoredContract, 'contractId'>({
  name: 'instalment-contracts',
  module: 'accounting',
  noun: 'contract',
  idField: 'contractId',
  byBranch: true,
});

export const receipts = defineCollection<ContractPayment, 'paymentId'>({
  name: 'instalment-receipts',
  module: 'accounting',
  noun: 'receipt',
  idField: 'paymentId',
  byBranch: true,
  indexes: ['contractId'],
});

export const plans = defineCollection<PaymentPlan, 'planId'>({
  name: 'instalment-plans',
  module: 'accounting',
  noun: 'plan',
  idField: 'planId',
});

export const instalmentSettings = defineCompanyValue('instalment-settings', DEFAULT_SETTINGS, { module: 'accounting' });

export function decline(code: InstalmentRefusal, status = 400): never {
  refuse(status, code, INSTALMENT_REFUSALS[code]);
}

export function auditContract(context: TenantContext, contract: StoredContract, action: string): void {
  recordAudit(context, {
    entityType: 'instalment_contract',
    entityId: contract.contractId,
    action,
    summary: contract.contractNumber,
  });
}
