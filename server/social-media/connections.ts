import type { SocialConnection } from '#contract/social-media/whatsapp.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { defineCollection } from '#server/platform/store/collection.ts';

export const connections = defineCollection<SocialConnection & { sealedSecret?: string }, 'connectionId'>({
  name: 'social-connections',
  module: 'social_media',
  noun: 'connection',
  idField: 'connectionId',
  inBackups: false,
});

/** A connected WhatsApp number. */
export interface Line {
  connectionId: string;
  phoneNumberId: string;
}

export function connectedLines(context: TenantContext): Line[] {
  return connections
    .list(context, { provider: 'whatsapp', status: 'connected' })
    .map(({ connectionId, phoneNumberId = '' }) => ({ connectionId, phoneNumberId }));
}

/** The named number, or the company's first when none is named. */
export function findLine(
  context: TenantContext,
  named: Partial<Record<keyof Line, string | undefined>>,
): Line | undefined {
  return connectedLines(context).find(
    ({ connectionId, phoneNumberId }) =>
      connectionId === (named.connectionId ?? connectionId) && phoneNumberId === (named.phoneNumberId ?? phoneNumberId),
  );
}

export function lineLabel(phoneNumberId: string): string {
  return `WhatsApp ${phoneNumberId.slice(-4)} (sandbox)`;
}
