/*
 * Answers the two messages by which an installed app copies the session out of this origin's
 * storage or into it. The origin is checked before the message is looked at, and an unknown type
 * gets undefined, which the listener treats as no reply.
 */
import { DESKTOP_APP_SCHEME, IPHONE_APP_SCHEME } from '#contract/app/app-schemes.ts';
import { AUTH_KEYS, snapshotFromStorage } from '#contract/app/auth-snapshot.ts';
import { readStored, writeStored } from '#core/storage/storage.ts';

type BridgeMessage = { type?: unknown; snapshot?: unknown } | null | undefined;

function isInstalledApp(origin: string): boolean {
  return [DESKTOP_APP_SCHEME, IPHONE_APP_SCHEME].some((scheme) => origin.startsWith(`${scheme}://`));
}

/**
 * Replaces and does not merge: a session key that the snapshot lacks is written as null, so no old
 * value stays beside the new ones. Other keys in the snapshot are ignored.
 */
function overwriteSession(snapshot: object): void {
  const values = snapshotFromStorage((key) => Reflect.get(snapshot, key));
  for (const key of AUTH_KEYS) writeStored(key, values[key] ?? null);
}

/** Lets an installed app read or replace this origin's session. No web page, not even ours, gets an answer. */
export function answerBridgeMessage(origin: string, message: BridgeMessage): object | undefined {
  if (!isInstalledApp(origin)) return undefined;
  if (message?.type === 'vexla-auth-get')
    return { type: 'vexla-auth-snapshot', snapshot: snapshotFromStorage(readStored) };
  if (message?.type !== 'vexla-auth-put') return undefined;

  // A snapshot that is not an object leaves the session as it was, yet gets the same ok.
  if (typeof message.snapshot === 'object' && message.snapshot) overwriteSession(message.snapshot);
  return { type: 'vexla-auth-put-ok' };
}
