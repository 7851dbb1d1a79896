import { refuse } from '#server/platform/refuse.ts';

/** The answer for an outside service that has no sandbox, such as an AI provider or a social network. */
export function refuseAsNotConfigured(service: string): never {
  refuse(409, 'not_configured', [
    `${service} is not configured on this server.`,
    `${service} haijawekwa kwenye seva hii.`,
  ]);
}
