import { computed, effect } from '@preact/signals';
import { storedTenantId } from '#core/session/session-keys.ts';
import { tenantId } from '#core/session/session-store.ts';
import { writeStored } from '#core/storage/storage.ts';
import { tenantSettings } from '#core/tenant-settings.ts';
import { BRAND_COLOUR_KEY, LOGO_KEY } from './brand-keys.ts';

/** Keeps the page and the next page's first paint in the colour of the settings, in either theme. */
export function followTenantBrand(): void {
  const colour = computed(() => tenantSettings.data?.brandColor);
  effect(() => globalThis.__vexlaPaintBrand?.(colour.value));

  effect(() => {
    const settings = tenantSettings.data;
    // Another tab may have switched company, and the cache with it.
    if (!settings || storedTenantId() !== tenantId()) return;
    writeStored(BRAND_COLOUR_KEY, settings.brandColor || null);
    writeStored(LOGO_KEY, settings.logoUrl || null);
  });

  const repaint = () => globalThis.__vexlaPaintBrand?.(globalThis.__vexlaBrand?.hex);
  new MutationObserver(repaint).observe(document.documentElement, { attributeFilter: ['data-theme'] });
}
