// Whether this device may alert, and whether the person wants it to.
import { signal } from '@preact/signals';
import { readStored, writeStored } from '#core/storage/storage.ts';
import { isInShell } from '../shell/mail-shell.ts';
import { type Permission, permissionState, requestPermission } from '../shell/shell-permission.ts';

const MUTED_KEY = 'vexla_mail_alerts_muted';
const SHELL_PERMISSION_KEY = 'vexla_mail_native_perm_v1';

export const isMuted = signal(readStored(MUTED_KEY) === '1');
export const permission = signal<Permission | 'pending'>('pending');

/**
 * Holds the request under way, and is emptied when it ends. The flag below is never reset, which
 * is what limits the unprompted request to one.
 */
let asking: Promise<void> | undefined;
let hasAsked = false;

export const shellHasGranted = () => readStored(SHELL_PERMISSION_KEY) === 'granted';

export function setMuted(muted: boolean): void {
  isMuted.value = muted;
  writeStored(MUTED_KEY, muted ? '1' : null);
}

function remember(answer: Permission): void {
  // Only the app's answer is stored; in a browser the permission is read anew.
  if (isInShell()) writeStored(SHELL_PERMISSION_KEY, answer);
  permission.value = answer;
}

export const refreshPermission = () => permissionState().then(remember);

export function askPermission(): Promise<void> {
  hasAsked = true;
  // Calls made while a request is open share its promise, so the person is not asked twice at
  // once.
  asking ??= requestPermission()
    .then(remember)
    .finally(() => (asking = undefined));
  return asking;
}

/** Asks unprompted at most once in the life of the page. */
export async function startWatching(): Promise<void> {
  await refreshPermission();
  // The refresh above must finish first, since the initial 'pending' would never count as open.
  // Inside the app, 'unsupported' is still worth asking about.
  const isOpen = permission.value === 'default' || (isInShell() && permission.value === 'unsupported');
  if (isOpen && !hasAsked && !isMuted.value) await askPermission();
}
