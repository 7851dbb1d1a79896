/*
 * Starts a backup on the server, follows it until it ends, and lists and downloads the copies.
 * triggerBackup notes the newest name, starts the run and hands over to followBackup, which
 * reloads the list through announceNewBackup until a new name or an error turns up. Loading the
 * list also sets lastError, so that variable is meaningful only right after a successful reload.
 */
import { signal } from '@preact/signals';
import type { ServerBackup } from '#contract/backup/server-backup.ts';
import { lang } from '#core/language.ts';
import { addressOf } from '#core/requests/call.ts';
import { mapResult, type Result } from '#core/requests/request.ts';
import { createResource } from '#core/requests/resource.ts';
import { serverData } from '#core/requests/server-data.ts';
import { downloadAuthenticatedFile, linkFailure } from '#core/session/authenticated-links.ts';
import { poll } from '#core/time/polling.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { toast } from '#ui/feedback/toast.tsx';

/**
 * Together these allow about sixty looks: one every five seconds for five minutes.
 */
const POLL_MS = 5000;
const PATIENCE_MS = 300_000;
const NOTICE_MS = 8000;

/** Why the last run has left no backup. */
let lastError: string | undefined;

/** Newest first. */
export const serverBackups = createResource(async () =>
  mapResult(await serverData.call('GET /backup/list'), (reply) => {
    // Overwritten by every reply, so one without an error clears what an earlier run left behind.
    lastError = reply.lastError;
    // The name may come under any of four fields. || also passes over an empty string, which ??
    // would keep.
    return (reply.backups ?? []).map(({ filename, objectKey, key, name, createdAt = '', size = 0 }): ServerBackup => ({
      filename: filename || objectKey || key || name || '',
      createdAt,
      size,
    }));
  }),
);

/** A run is followed even while another section is on show. */
export const isBackupRunning = signal(false);

export async function downloadBackup(filename: string): Promise<void> {
  try {
    await downloadAuthenticatedFile(addressOf('GET /backup/download/:filename', { params: { filename } }), filename);
  } catch (error) {
    toast(lang('Backup download failed: ', 'Imeshindwa kupakua nakala: ') + linkFailure(error), 'error');
  }
}

/** Answers whether the run has ended. Looks for a new name, not a longer list: the server lets an old backup go for each new one. */
async function announceNewBackup(newestBefore: string | undefined): Promise<boolean> {
  const listed = await serverBackups.reload();
  // Checked only after a successful listing, as otherwise the message would date from an earlier
  // reply. A failed run counts as ended too, hence true.
  if (listed.ok && lastError) {
    toast(lastError, 'error');
    return true;
  }
  const newest = listed.ok ? listed.data[0]?.filename : undefined;
  // A failed or empty listing gives no name and the wait goes on. If "a" was newest before, "a"
  // means keep looking and "b" means done; with no backup before, the first name suffices.
  if (!newest || newest === newestBefore) return false;
  toast(lang('Backup complete! Click to download.', 'Nakala imekamilika! Bofya kupakua.'), 'success', {
    duration: NOTICE_MS,
    action: { label: WORDS.download(), run: () => downloadBackup(newest) },
  });
  return true;
}

async function followBackup(newestBefore: string | undefined): Promise<void> {
  const look = () => announceNewBackup(newestBefore);
  // Looks once at once, then at intervals. An end that was seen has already been announced, so
  // only running out of time needs a message here.
  if ((await look()) || (await poll(look, { everyMs: POLL_MS, forMs: PATIENCE_MS }))) return;
  toast(
    lang(
      'Backup is taking longer than expected. Check back later.',
      'Nakala inachukua muda mrefu kuliko kawaida. Angalia tena baadaye.',
    ),
    'error',
  );
}

export async function triggerBackup(): Promise<void> {
  // Set before the first await, so the button is busy from the click on.
  isBackupRunning.value = true;
  // Must come before the trigger: a list read afterwards could already hold the new backup, which
  // would then pass for an old one.
  const before = await serverBackups.reload();
  const failed = lang('Failed to start backup. Please try again.', 'Imeshindwa kuanza nakala. Jaribu tena.');
  const started = await runRequest({
    // If the list could not be read there is nothing to compare with, so no run is started and the
    // failed listing is returned as the result, to be reported like a failed start.
    request: async (): Promise<Result> => (before.ok ? serverData.call('POST /backup/trigger') : before),
    success: lang('Backup started. You will be notified when complete.', 'Nakala imeanza. Utajulishwa ikikamilika.'),
    failure: { fallback: failed, unreachable: failed },
  });
  if (started && before.ok) await followBackup(before.data[0]?.filename);
  isBackupRunning.value = false;
}
