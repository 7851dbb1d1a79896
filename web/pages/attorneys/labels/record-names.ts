/*
 * Turns clients, parties and cases into the names shown on screen, using a dash where a single
 * name has nothing to show. Clients are looked up by id in a map that is rebuilt when the client
 * list changes.
 */
import { computed } from '@preact/signals';
import type { FirmClient, Party } from '#contract/attorneys/firm.ts';
import type { Matter } from '#contract/attorneys/matter.ts';
import { dotted } from '#core/dotted.ts';
import { clients } from '../firm-data.ts';
import { humanLabel, shownName } from './human-label.ts';

/**
 * Empty until the clients have loaded, so a lookup then finds nothing instead of failing.
 */
export const clientsById = computed(() => new Map(clients.data?.map((client) => [client.clientId, client])));

/**
 * May still return a stored code when the name is nothing else.
 */
export function clientName(client: FirmClient | undefined): string {
  return shownName(client?.displayName || client?.name);
}

/** A dash for a client who is not in the list, or has no readable name. */
export function clientLabel(clientId: string | undefined): string {
  // The second cleaning matters: clientName falls back to the stored text, and humanLabel empties
  // it again if it is only an id, which leads to the dash.
  return (clientId && humanLabel(clientName(clientsById.value.get(clientId)))) || '—';
}

export const partyName = ({ name, displayName }: Party) => shownName(name || displayName) || '—';

type NamedCase = Pick<Matter, 'matterNo'> & { title?: string | undefined };

/**
 * A title that is only a code gives way to the case number.
 */
export function caseTitle({ title, matterNo }: NamedCase): string {
  return humanLabel(title) || matterNo || '—';
}

/** The number and the title. */
export function caseLabel({ title, matterNo }: NamedCase): string {
  return dotted(matterNo, humanLabel(title));
}
