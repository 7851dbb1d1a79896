import { effect, untracked } from '@preact/signals';
import type { TenantSettings } from '#contract/tenants/settings.ts';
import { readStored, writeStored } from '#core/storage/storage.ts';
import { announceStored, tenantJson } from '#core/storage/tenant-storage.ts';
import { tenantSettings } from '#core/tenant-settings.ts';
import { companyInQuery } from './company-data.ts';
import { tenantId } from './session-store.ts';

const SYNCED_LS_KEYS = ['vexla-invoice-style'];

/** Each is followed by the tenant id. */
const SYNCED_LS_PREFIXES = [
  'vexla-fy-start-month:',
  'vexla-hotel-roles:',
  'vexla-mfg-default-mode:',
  'vexla-crushing-in-use-',
];

const LONGEST_SYNCED_VALUE = 100_000;
const DEBOUNCE_MS = 2000;

/** Keys changed here that the server has not confirmed. They outlive the page, and the server's copy never replaces them. */
const unsentKeys = tenantJson<string[]>('vexla-unsent-preferences:');

const timers = new Map<string, ReturnType<typeof setTimeout>>();
let applyingServerCopy = false;

/** Whole keys are compared, so that the company `t-1` never uploads what this browser holds for `t-12`. */
function syncedKeys(): string[] {
  return tenantId() ? [...SYNCED_LS_KEYS, ...SYNCED_LS_PREFIXES.map((prefix) => prefix + tenantId())] : [];
}

const settingsKey = (localKey: string) => `pref:${localKey}`;

function markUnsent(key: string, unsent: boolean): void {
  const others = (unsentKeys.read() ?? []).filter((other) => other !== key);
  unsentKeys.write(unsent ? [...others, key] : others);
}

async function send(key: string): Promise<void> {
  const value = readStored(key);
  if (value === null || value.length > LONGEST_SYNCED_VALUE) return;
  const changes = { [settingsKey(key)]: value };
  const result = await companyInQuery.call('PATCH /tenants/settings', { body: changes });
  if (!result.ok || readStored(key) !== value) return;
  tenantSettings.update((settings) => ({ ...settings, ...changes }));
  markUnsent(key, false);
}

function sendSoon(key: string): void {
  markUnsent(key, true);
  clearTimeout(timers.get(key));
  timers.set(
    key,
    setTimeout(() => void send(key), DEBOUNCE_MS),
  );
}

function applyServerCopy(settings: TenantSettings): void {
  const unsent = unsentKeys.read() ?? [];
  for (const key of syncedKeys()) {
    const value = settings[settingsKey(key)];
    if (typeof value !== 'string' || unsent.includes(key) || value === readStored(key)) continue;
    applyingServerCopy = true;
    writeStored(key, value);
    applyingServerCopy = false;
    announceStored(key);
  }
}

/** Makes a few stored preferences follow the company from device to device, through its settings. */
export function mirrorPreferences(): void {
  const { setItem } = Storage.prototype;
  Storage.prototype.setItem = function (this: Storage, key, value) {
    setItem.call(this, key, value);
    untracked(() => {
      if (this === localStorage && !applyingServerCopy && syncedKeys().includes(key)) sendSoon(key);
    });
  };

  for (const key of unsentKeys.read() ?? []) sendSoon(key);
  effect(() => {
    const settings = tenantSettings.data;
    if (settings) untracked(() => applyServerCopy(settings));
  });
}
