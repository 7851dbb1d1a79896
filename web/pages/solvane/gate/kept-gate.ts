import { tenantId } from '#core/session/session-store.ts';
import { storedKeys } from '#core/storage/storage.ts';
import { companyTextCopy } from '#core/storage/tenant-storage.ts';

/** Followed by the event, the member and the company. */
export const QUEUE_KEY = 'solvane.gate.queue:';

/** The places of what this company's members have yet to send, for one event or for all. */
export function waitingKeys(eventId = ''): string[] {
  const start = QUEUE_KEY + (eventId && `${eventId}:`);
  return storedKeys().filter((key) => key.startsWith(start) && key.endsWith(`:${tenantId()}`));
}

export const hasWaitingAdmissions = () => waitingKeys().length > 0;

/** The title of an event whose gate this device can open without the network. */
export const keptTitle = (eventId: string) => companyTextCopy(`solvane.gate.event:${eventId}:`);
