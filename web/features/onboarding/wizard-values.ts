/*
 * Maps a company's stored settings to the values of the setup form and writes them back one step
 * at a time. wizardValuesOf fills the form, STEP_FIELDS says which values belong to which step,
 * and saveStep picks the step's entry in SAVES and runs it. The entries either send plain values
 * through saveTenantSettings or, where the new value depends on what is stored, pass a function to
 * changeTenantSettings. A successful save may also update the session's record, and it marks the
 * letterhead as changed.
 */
import type { Tenant } from '#contract/auth/session.ts';
import type { TenantSettings } from '#contract/tenants/settings.ts';
import { type Result, succeed } from '#core/requests/request.ts';
import { updateTenant } from '#core/session/session-store.ts';
import { writeStored } from '#core/storage/storage.ts';
import { changeTenantSettings, saveTenantSettings, tenantSettings } from '#core/tenant-settings.ts';
import { markLetterheadChanged } from '#documents/letterhead/tenant-context.ts';
import { recordOf, resolveTemplateSettings } from '#documents/templates/template-settings.ts';
import { changedPaymentDetails, companyPaymentDetails } from '../payment-details.ts';
import { paymentHtmlFromPlain, paymentPlainFromHtml } from './payment-text.ts';
import type { StepKey } from './setup-progress.ts';

/** The session's record serves companies that were registered before they had settings. */
export function wizardValuesOf(settings: TenantSettings, tenant: Tenant | null) {
  // With || an empty string counts as missing, so the session's record can fill it: a blank
  // settings.phone gives way to tenant.phone, then to tenant.adminPhone. The logo and the website
  // have no such second source and fall back to a blank.
  return {
    logoUrl: settings.logoUrl ?? '',
    brandColor: settings.brandColor || '#D4273B',
    companyName: settings.companyName || tenant?.displayName || tenant?.companyName || '',
    tin: settings.tin || tenant?.tin || '',
    vrn: settings.vrn || tenant?.vrn || '',
    phone: settings.phone || tenant?.phone || tenant?.adminPhone || '',
    email: settings.email || tenant?.email || tenant?.adminEmail || '',
    currency: settings.currency || 'TZS',
    address: settings.address || tenant?.address || '',
    website: settings.website ?? '',
    paymentText: paymentPlainFromHtml(companyPaymentDetails(settings)),
    template: resolveTemplateSettings(settings, 'invoice').template,
  };
}

export type WizardValues = ReturnType<typeof wizardValuesOf>;

export const STEP_FIELDS: Record<StepKey, readonly (keyof WizardValues)[]> = {
  branding: ['logoUrl', 'brandColor'],
  company: ['companyName', 'tin', 'vrn', 'phone', 'email', 'currency'],
  address: ['address', 'website'],
  bank: ['paymentText'],
  template: ['template'],
  backup: [],
};

/** What was entered also shows on the open page at once. A blank leaves the session's record alone. */
async function saveDetails(changes: TenantSettings, shown: Partial<Tenant>): Promise<Result> {
  // The session's record follows only after a successful save. Blanks are dropped first, so a name
  // with an empty tin changes the name there and keeps the former tin.
  const result = await saveTenantSettings(changes);
  if (result.ok) updateTenant(Object.fromEntries(Object.entries(shown).filter(([, value]) => value)));
  return result;
}

/** Changes the invoice's design, which types without an entry follow, and nothing else of the templates. */
function withInvoiceDesign({ templateSettings }: TenantSettings, template: string): TenantSettings {
  // The spreads at all three levels carry over the other settings, the other document types and
  // the invoice's other options. Leaving one out would drop them from what is stored.
  const stored = recordOf(templateSettings);
  const perDoc = recordOf(stored.perDoc);
  return { templateSettings: { ...stored, perDoc: { ...perDoc, invoice: { ...recordOf(perDoc.invoice), template } } } };
}

const SAVES: Record<StepKey, (values: WizardValues) => Promise<Result>> = {
  // A blank logoUrl spreads to nothing, so the logo is then left out of the changes instead of
  // being sent as an empty value.
  branding: ({ brandColor, logoUrl }) => saveTenantSettings({ brandColor, ...(logoUrl && { logoUrl }) }),
  company: ({ companyName, tin, vrn, phone, email, currency }) =>
    saveDetails(
      { companyName, tin, vrn, phone, email, currency },
      { displayName: companyName, tin, vrn, phone, email },
    ),
  address: ({ address, website }) => saveDetails({ address, website }, { address }),
  bank({ paymentText }) {
    // A copy on the device would print one company's bank details on another's invoices.
    for (const key of ['vexla-setting-paymentDetails', 'vexla-setting-invoicePaymentDetails']) writeStored(key, null);
    // Both sides are compared as plain text, the form in which wizardValuesOf filled the field.
    // With nothing stored this check does not apply, and even a blank text is written.
    const stored = companyPaymentDetails(tenantSettings.data);
    // Written back as plain text, details that nobody touched would lose their formatting.
    if (stored && paymentPlainFromHtml(stored) === paymentText) return Promise.resolve(succeed({}));
    // The change is worked out from the settings handed to the callback, because the list of
    // former details is extended from them.
    return changeTenantSettings((settings) => changedPaymentDetails(settings, paymentHtmlFromPlain(paymentText)));
  },
  template: ({ template }) => changeTenantSettings((settings) => withInvoiceDesign(settings, template)),
  backup: () => Promise.resolve(succeed({})),
};

export async function saveStep(key: StepKey, values: WizardValues): Promise<Result> {
  const result = await SAVES[key](values);
  if (result.ok) markLetterheadChanged();
  return result;
}
