import type { ModeSettings } from '#contract/manufacturing/shared-mode/mode-settings.ts';
import { fail, type Result } from '#core/requests/request.ts';
import { createResource, type Resource } from '#core/requests/resource.ts';

/**
 * The keys to replace. A function gets the stored settings, for a change of one entry in a list. A text is why nothing
 * is saved.
 */
type Patch<Settings> = Partial<Settings> | ((stored: Settings) => Partial<Settings> | string);

export interface SettingsStore<Settings extends ModeSettings = ModeSettings> {
  resource: Resource<Settings>;
  patch(changes: Patch<Settings>): Promise<Result<Settings>>;
}

/** What the shared editors need of any mode's store. */
export interface SharedSettings {
  resource: Pick<Resource<ModeSettings>, 'data' | 'state' | 'reload'>;
  patch(changes: (stored: ModeSettings) => ModeSettings | string): Promise<Result>;
}

/**
 * The server replaces a mode's settings whole, so a patch is laid over a fresh read, and patches wait for one another.
 * Nothing is saved while that read fails.
 */
export function createModeSettings<Settings extends ModeSettings>(
  read: () => Promise<Result<Settings>>,
  write: (settings: Settings) => Promise<Result<Settings>>,
): SettingsStore<Settings> {
  const resource = createResource(read);
  let latest: Promise<Result<Settings>> | undefined;

  async function save(changes: Patch<Settings>): Promise<Result<Settings>> {
    const stored = await read();
    if (!stored.ok) return stored;
    const changed = typeof changes === 'function' ? changes(stored.data) : changes;
    if (typeof changed === 'string') return fail(changed);
    const saved = await write({ ...stored.data, ...changed });
    if (saved.ok && resource.data) resource.update(() => saved.data);
    else if (saved.ok) resource.invalidate();
    return saved;
  }

  return { resource, patch: (changes) => (latest = latest?.then(() => save(changes)) ?? save(changes)) };
}
