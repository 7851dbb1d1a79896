import { tenantText } from '#core/storage/tenant-storage.ts';

/** Followed by the event and the company. */
export const QUEUE_KEY = 'solvane.gate.queue:';

export const hasWaitingAdmissions = () => Object.keys(localStorage).some((key) => key.startsWith(QUEUE_KEY));

/** The title of an event whose gate this device can open without the network. */
export const keptTitle = (eventId: string) => tenantText(`solvane.gate.event:${eventId}:`);
