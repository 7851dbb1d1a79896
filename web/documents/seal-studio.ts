import type { Result } from '#core/requests/request.ts';
import { serverData } from '#core/requests/server-data.ts';
import { tenantId as sessionTenantId } from '#core/session/session-store.ts';
import { changeTenantSettings, tenantSettings } from '#core/tenant-settings.ts';
import { markLetterheadChanged } from './letterhead/tenant-context.ts';
import type { SealSpec } from './seal/seal-spec.ts';
import type { SealStudioOptions } from './seal/studio/studio-state.ts';
import { withSealShown } from './templates/template-settings.ts';

interface SealSave {
  tenantId?: string;
  token?: string;
  /** Empty removes the seal. */
  dataUrl: string;
  /** Null for an uploaded picture, which has no design to reopen. */
  spec: SealSpec | null;
}

/** Shows the seal designer. Resolves when it closes. */
export async function openSealStudio(options: SealStudioOptions): Promise<void> {
  const { showStudio } = await import('./seal/studio/studio-dialog.tsx');
  await showStudio(options);
}

/** The one way to change the company seal: its four keys are written together, so every module sees the same one. */
export async function saveToTenant({ tenantId = sessionTenantId(), token, dataUrl, spec }: SealSave): Promise<Result> {
  const stored = dataUrl ? await tenantSettings.load() : undefined;
  if (stored?.ok && stored.data.templateSettings?.perDoc && !stored.data.sealImageUrl) {
    const shown = await changeTenantSettings(withSealShown);
    if (!shown.ok) return shown;
  }
  const seal = { sealImageUrl: dataUrl, sealSpec: spec, sealUrl: dataUrl, mfCompanySeal: dataUrl };
  const result = await serverData.call('PATCH /tenants/settings', {
    query: { tenantId },
    body: seal,
    headers: token ? { Authorization: `Bearer ${token}` } : {},
  });
  if (result.ok) {
    tenantSettings.update((settings) => ({ ...settings, ...seal }));
    markLetterheadChanged();
  }
  return result;
}

/** @public */
export const VexlaSealStudio = { open: openSealStudio, saveToTenant };

Object.assign(globalThis, { VexlaSealStudio });
