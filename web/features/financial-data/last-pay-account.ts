import { tenantText } from '#core/storage/tenant-storage.ts';

/** The account last used in each direction, which the next payment starts with. */
export const lastPayAccount = { in: tenantText('vexla-pay-account-in:'), out: tenantText('vexla-pay-account-out:') };
