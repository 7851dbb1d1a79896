import type { BrowserContext } from '@playwright/test';
import type { SignedIn } from '#server/platform/signed-in.ts';

/** What a browser stores of a member who has signed in. */
export async function storedSession(member: SignedIn): Promise<Record<string, string>> {
  const { actor, tenant } = await member.api.get('/api/auth/session');
  return {
    'vexla-auth-token': member.token,
    'vexla-auth-actor': JSON.stringify(actor),
    'vexla-auth-tenant': JSON.stringify(tenant),
    'vexla-auth-expires-at': member.expiresAt,
    // Otherwise the set-up wizard would open over the dashboard of every fresh company.
    [`vexla-onboarding-done:${member.tenantId}`]: '1',
    // Otherwise the events pages would ask for a mode.
    'vexla-events-mode': 'events',
  };
}

/** Gives a browser the member's session, as signing in would. `stored` adds other local-storage keys. */
export async function storeSession(
  browser: BrowserContext,
  origin: string,
  member: SignedIn,
  stored: Record<string, string> = {},
): Promise<void> {
  const entries = { ...(await storedSession(member)), ...stored };
  const localStorage = Object.entries(entries).map(([name, value]) => ({ name, value }));
  await browser.setStorageState({ cookies: [], origins: [{ origin, localStorage }] });
}
