import { rolesSettingKey } from '#contract/hotel/roles.ts';
import type { TenantSettings } from '#contract/tenants/settings.ts';
import { requireRoleManager } from '#server/hotel/hotel-rights.ts';
import { CATALOG_MODULES } from '#server/inventory/inventory-modules.ts';
import { requireAdmin, requireModule } from '#server/platform/company/rights.ts';
import type { MemberContext } from '#server/platform/context.ts';

/** Saving an invoice moves the counter on, whoever saves it. */
const ACCOUNTING_KEYS = /^(invoiceNextNumber$|inv-next-number$|accounting)/;

/** What speaks for the whole company: who it is, where it is paid, how it signs, and what is switched on. */
const ADMINISTRATOR_KEYS = [
  /^(companyName|legalName|tin|brn|vrn|phone|email|website|address|city|currency)$/,
  /^(paymentDetails|brandColor|logoUrl|faviconUrl|ogImageUrl|customDomain|templateSettings|supportAccessEnabled)$/,
  /^(seal|signature|mf[A-Z]|onboardingWizard)/,
  /^(invoice|quote|quotation)[A-Z]/,
  /^(inv|quo|modules|currencies|online-payments|ec)-/,
];

/** Any other key is a preference that a module keeps for itself, which its users may change. */
export function requireSettingRights(context: MemberContext, changes: TenantSettings): void {
  for (const key of Object.keys(changes)) {
    if (ACCOUNTING_KEYS.test(key)) requireModule(context, ['accounting']);
    else if (key === rolesSettingKey(context.tenantId)) requireRoleManager(context, changes[key]);
    else if (key === 'taxTypes') requireModule(context, CATALOG_MODULES);
    else if (ADMINISTRATOR_KEYS.some((pattern) => pattern.test(key))) requireAdmin(context.member);
  }
}
