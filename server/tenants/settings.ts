import * as v from 'valibot';
import type { TenantSettings } from '#contract/tenants/settings.ts';
import { companies, companyOf } from '#server/platform/company/members.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { defineCompanyValue } from '#server/platform/store/company-value.ts';

const text = v.optional(v.string());

/** The keys that live on the company's own record, so that the session and the settings never disagree. */
const profile = v.object({
  companyName: text,
  email: text,
  phone: text,
  address: text,
  tin: text,
  vrn: text,
  website: text,
  logoUrl: text,
  brandColor: text,
});

export const settingsChanges = v.looseObject({ ...profile.entries, mfCrbApiKey: text });

const stored = defineCompanyValue<TenantSettings>('tenant-settings', {});

/** Kept sealed and apart from the settings, which every member may read. */
const creditBureauKey = defineCompanyValue('credit-bureau-key', { sealed: '' }, { inBackups: false });

const SUPPORT_ACCESS_MS = 30 * 60 * 1000;
const supportGrant = defineCompanyValue('support-access', { until: 0 }, { inBackups: false });

export function readSettings(context: TenantContext): TenantSettings {
  const company = companyOf(context);
  const settings = stored.read(context);
  if (settings.supportAccessEnabled) settings.supportAccessEnabled = supportGrant.read(context).until > Date.now();
  return { ...settings, ...v.parse(profile, company), companyName: company.displayName };
}

/** Each key that is sent replaces its whole value; the others stay. */
export function mergeSettings(context: TenantContext, { mfCrbApiKey, ...changes }: TenantSettings): TenantSettings {
  if (typeof mfCrbApiKey === 'string' && mfCrbApiKey) {
    creditBureauKey.merge(context, { sealed: context.secrets.seal(mfCrbApiKey) });
  }
  const { companyName, ...details } = v.parse(profile, changes);
  companies.update(context, context.tenantId, { ...details, ...(companyName?.trim() && { displayName: companyName }) });
  if (changes.supportAccessEnabled) supportGrant.merge(context, { until: Date.now() + SUPPORT_ACCESS_MS });
  stored.merge(context, Object.fromEntries(Object.entries(changes).filter(([key]) => !(key in profile.entries))));
  return readSettings(context);
}
