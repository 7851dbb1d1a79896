import type { TenantSettings } from '#contract/tenants/settings.ts';
import type { RawSealSpec } from './seal-spec.ts';

/** Whether a stored design bears a date: that of the day on which it was saved, whatever paper it is printed on. */
export function isDated(design: RawSealSpec | null | undefined): boolean {
  return Boolean(design?.date?.show) || (design?.lines ?? []).some(({ kind }) => kind?.endsWith('date'));
}

/** The settings with a company seal that bears no date. An uploaded picture has no design from which to draw it anew. */
export async function withUndatedSeal(settings: TenantSettings): Promise<TenantSettings> {
  if (!settings.sealImageUrl || !isDated(settings.sealSpec)) return settings;
  const { drawUndated } = await import('./undated-seal.ts');
  return { ...settings, ...(await drawUndated(settings.sealSpec)) };
}
