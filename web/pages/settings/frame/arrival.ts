import { showSection } from '#core/page-navigation.ts';
import { readStored, writeStored } from '#core/storage/storage.ts';

const REQUESTED_SECTION_KEY = 'vexla-settings-section';

/** Another page may leave the name of a section behind. It wins over the address, once. */
export function openRequestedSection(): void {
  const requested = readStored(REQUESTED_SECTION_KEY);
  writeStored(REQUESTED_SECTION_KEY, null);
  if (requested) showSection(requested);
}

/** Earlier releases cached settings without their tenant, where the next company to sign in would find them. */
export function purgeUnscopedSettings(): void {
  const unscoped = /^vexla-(setting-[^:]*|ai-credential-mode|ai-provider)$/;
  for (const key of Object.keys(localStorage)) if (unscoped.test(key)) writeStored(key, null);
}
