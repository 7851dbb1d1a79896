/*
 * Gathers events in memory and posts them in batches. Recording restarts a shared timer, so a
 * burst goes out as one request once it pauses. A flush takes the whole queue, and `sending` keeps
 * a second one from running beside it.
 */
import type { DiagnosticReport } from '#contract/app/diagnostics-requests.ts';
import { readStoredJson } from '#core/storage/storage.ts';
import { diagnosticValue, withoutQueryValues } from './diagnostic-value.ts';
import { getOrCreateDeviceId } from './keychain.ts';
import { shellPlatform } from './surface.ts';

type DiagnosticEvent = DiagnosticReport['events'][number];
type MemberIds = Pick<DiagnosticReport, 'tenantId' | 'userId'>;

const QUEUE_CAP = 40;
const UPLOAD_DELAY_MS = 1600;

let queue: DiagnosticEvent[] = [];
let sending = false;
let uploadTimer: ReturnType<typeof setTimeout> | undefined;

export function scheduleDiagnosticsUpload(delayMs: number): void {
  clearTimeout(uploadTimer);
  uploadTimer = setTimeout(() => void flushDiagnostics(), delayMs);
}

export function recordDiagnostic(type: string, detail?: unknown): void {
  try {
    const event = {
      at: new Date().toISOString(),
      type: type.slice(0, 120),
      href: withoutQueryValues(location.href).slice(0, 600),
      detail: diagnosticValue(detail),
    };
    // With 40 events waiting, one more pushes out the oldest.
    queue = [...queue, event].slice(-QUEUE_CAP);
    scheduleDiagnosticsUpload(UPLOAD_DELAY_MS);
  } catch {
    // Recording must never change what the app does.
  }
}

function memberIds(): MemberIds {
  const actor = readStoredJson<MemberIds>('vexla-auth-actor') ?? readStoredJson<MemberIds>('vexla-actor');
  // Empty ids become undefined, which `JSON.stringify` leaves out.
  return { tenantId: actor?.tenantId || undefined, userId: actor?.userId || undefined };
}

async function upload(events: DiagnosticEvent[]): Promise<boolean> {
  const report: DiagnosticReport = {
    platform: shellPlatform(),
    href: withoutQueryValues(location.href),
    userAgent: navigator.userAgent,
    deviceId: await getOrCreateDeviceId().catch(() => ''),
    ...memberIds(),
    events,
  };
  const reply = await fetch('/api/diagnostics/app', {
    method: 'POST',
    credentials: 'omit',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify(report),
  });
  return reply.ok;
}

export async function flushDiagnostics(): Promise<{ ok: boolean }> {
  if (sending || queue.length === 0) return { ok: false };
  sending = true;
  const events = queue;
  // Emptied before the wait, so that events recorded during the upload gather in a new queue.
  queue = [];
  // A rejection has to become false here, or `sending` would stay true and block every later
  // flush.
  const ok = await upload(events).catch(() => false);
  // The failed batch goes in front to keep the order of time. With 30 failed and 15 new events,
  // the oldest 5 are dropped.
  if (!ok) queue = [...events, ...queue].slice(-QUEUE_CAP);
  sending = false;
  return { ok };
}
