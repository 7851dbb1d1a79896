import { isAdministrator } from '#contract/auth/role-access.ts';
import { companyInQuery } from '#core/session/company-data.ts';
import { actor } from '#core/session/session-store.ts';
import { tenantSettings } from '#core/tenant-settings.ts';
import { withUndatedSeal } from '#documents/seal/dated-seal.ts';

/** Seals of earlier designs bear the day on which they were saved. They are drawn anew without it, for good by an administrator. */
export async function renewDatedSeal(): Promise<void> {
  const stored = await tenantSettings.load();
  if (!stored.ok) return;
  const renewed = await withUndatedSeal(stored.data);
  if (renewed === stored.data) return;
  const { sealImageUrl, sealSpec, sealUrl, mfCompanySeal } = renewed;
  const seal = { sealImageUrl, sealSpec, sealUrl, mfCompanySeal };
  tenantSettings.update((settings) => ({ ...settings, ...seal }));
  const member = actor.peek();
  if (member && isAdministrator(member))
    await companyInQuery.call('PATCH /tenants/settings', { body: seal, unasked: true });
}
