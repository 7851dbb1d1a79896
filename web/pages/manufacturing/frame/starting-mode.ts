import { untracked } from '@preact/signals';
import { tenantId } from '#core/session/session-store.ts';
import { readStored } from '#core/storage/storage.ts';
import { tenantText } from '#core/storage/tenant-storage.ts';
import { MODE_ORDER, plantModes } from './plant-mode.ts';

/** Where the last mode is remembered, with the tenant's id behind it. */
export const MODE_KEY = 'vexla-mfg-mode:';

export const starredMode = tenantText('vexla-mfg-default-mode:');

export const isQuarryInUse = () => readStored(`vexla-crushing-in-use-${tenantId()}`) === '1';

const asMode = (stored: string | null) => MODE_ORDER.find((id) => id === stored);

/** A role's own mode, the starred one, the last one used, then what an earlier version left on this device. */
export function startingMode(remembered: string | null): string | undefined {
  // Modes that come later must not move the page that is open, nor must starring one.
  const modes = plantModes.peek();
  const claimed = modes.find(({ visible, claimsStart }) => visible?.() !== false && claimsStart?.())?.id;
  const starred = asMode(untracked(starredMode.read));
  const older = asMode(readStored('vexla-mfg-mode'));
  const crushes = isQuarryInUse() && (older ?? 'factory') === 'factory';
  return claimed ?? starred ?? asMode(remembered) ?? (crushes ? 'crushing-minerals' : older);
}
