import { MODULE_KEYS } from '#contract/company/module-keys.ts';
import { rolesSettingKey } from '#contract/hotel/roles.ts';
import type { TenantSettings } from '#contract/tenants/settings.ts';
import { requireRoleManager } from '#server/hotel/hotel-rights.ts';
import { CATALOG_MODULES } from '#server/inventory/inventory-modules.ts';
import { requireAdmin, requireModule } from '#server/platform/company/rights.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { keepsTaxRates } from './blob-rights.ts';

/** Saving an invoice moves the counter on, whoever saves it. */
const ACCOUNTING_KEYS = /^(invoiceNextNumber$|inv-next-number$|accounting)/;

/** Preferences that follow their users from device to device. */
const INVOICE_STYLE = 'pref:vexla-invoice-style';
const FACTORY_PREFERENCES = /^pref:vexla-(mfg-default-mode:|crushing-in-use-)/;

/** Any other key speaks for the whole company: who it is, where it is paid, how it signs, and what is switched on. */
export function requireSettingRights(context: MemberContext, changes: TenantSettings): void {
  for (const key of Object.keys(changes)) {
    if (ACCOUNTING_KEYS.test(key)) requireModule(context, ['accounting']);
    else if (key === rolesSettingKey(context.tenantId)) requireRoleManager(context, changes[key]);
    else if (key === 'taxTypes')
      requireModule(context, keepsTaxRates(context, changes[key]) ? CATALOG_MODULES : ['accounting']);
    else if (FACTORY_PREFERENCES.test(key)) requireModule(context, ['manufacturing']);
    else if (key === INVOICE_STYLE) requireModule(context, MODULE_KEYS);
    else requireAdmin(context.member);
  }
}
