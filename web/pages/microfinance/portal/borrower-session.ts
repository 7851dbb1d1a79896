/*
 * Keeps a borrower's portal session for the tab and works out, as the module loads, whether the
 * page was entered by a registration link, by a hand-over code or plainly. Either of the first two
 * clears the earlier session and its lenders. Replies to a login, a code or a switch of lender go
 * through `applyLoginResult`, which stores the lenders and the switch token first and the session
 * token last.
 */
import { computed, signal } from '@preact/signals';
import type { LenderChoice } from '#contract/microfinance/portal/borrower-portal-requests.ts';
import {
  aliasInPath,
  PORTAL_ADDRESS,
  type PortalLoginResult,
  type PortalProvider,
} from '#contract/microfinance/portal/borrower-portal.ts';
import { lang } from '#core/language.ts';
import { failureText } from '#core/requests/request.ts';
import { readStored, writeStored } from '#core/storage/storage.ts';
import { borrowerData, reasonOr } from '#features/microfinance/borrower/borrower-data.ts';
import { createPortalSession } from '#shell/portal/portal-session.ts';
import { toast } from '#ui/feedback/toast.tsx';

const LAST_LENDER_KEY = 'mf_portal_tenant';

export const PORTAL_BRAND = { name: 'Vexla Microfinance', icon: '/icon.svg' };

const query = new URLSearchParams(location.search);
const signupToken = query.get('signup') ?? undefined;
const alias = aliasInPath(location.pathname) || undefined;
/**
 * A registration link takes precedence: with one in the address, an `sso` code beside it is
 * ignored.
 */
const handOverCode = signupToken || alias ? null : query.get('sso');
const startsAfresh = Boolean(signupToken || alias || handOverCode);

/** The registration link by which the page was opened, if it was. */
export const signUpLink =
  signupToken || alias ? { token: signupToken, alias: signupToken ? undefined : alias } : undefined;
export const isSigningUp = signal(Boolean(signUpLink));
/** Inside another page, which has a header of its own. */
export const isEmbedded = !signupToken && query.get('embed') === '1';

export const session = createPortalSession({
  key: 'mf_portal_token',
  keptFor: 'tab',
  handOver: startsAfresh ? undefined : 'token',
});
const switchToken = createPortalSession({ key: 'mf_portal_switch_token', keptFor: 'tab' });
const storedLenders = createPortalSession({ key: 'mf_portal_providers', keptFor: 'tab' });
/** A switch loads the page afresh, which then says that it has happened. */
export const switchNotice = createPortalSession({ key: 'mf_portal_switched', keptFor: 'tab' });

export const lenders = computed((): PortalProvider[] => JSON.parse(storedLenders.token.value ?? '[]'));

export function forgetLenders(): void {
  switchToken.forget();
  storedLenders.keep('[]');
}

if (startsAfresh) {
  session.forget();
  forgetLenders();
}
// Runs after the query has been read, since it strips the address. Only `embed=1` survives, so a
// reload does not present the same token or code again.
if (signupToken || handOverCode) history.replaceState(null, '', location.pathname + (isEmbedded ? '?embed=1' : ''));

export function lenderChoice(): LenderChoice {
  return alias ? { tenantAlias: alias } : { tenantId: readStored(LAST_LENDER_KEY) ?? undefined };
}

export function providerLabel({ institutionName, tenantId }: PortalProvider): string {
  return institutionName || tenantId;
}

/** Opens the session, unless the borrower must first choose among `lenders`. */
export function applyLoginResult({ token, client, providers, switchToken: granted }: PortalLoginResult): void {
  // A reply with neither field leaves the stored lenders and switch token as they were. An empty
  // list of providers still counts and replaces the old one.
  if (providers ?? granted) {
    storedLenders.keep(JSON.stringify(providers ?? []));
    if (granted) switchToken.keep(granted);
    else switchToken.forget();
  }
  if (!token) return;
  if (client) writeStored(LAST_LENDER_KEY, client.tenantId);
  // Left in the path, the alias would make a reload start afresh and forget the session that is
  // kept next.
  if (alias) history.replaceState(null, '', PORTAL_ADDRESS);
  session.keep(token);
}

export async function switchProvider(tenantId: string): Promise<void> {
  const granted = switchToken.token.peek();
  if (!tenantId || !granted) return;
  const result = await borrowerData.call('POST /mf/client-portal/switch-provider', {
    body: { tenantId, switchToken: granted },
  });
  if (!result.ok)
    return toast(
      failureText(result, reasonOr(lang('Could not switch provider', 'Imeshindikana kubadilisha taasisi'))),
      'error',
    );
  // Stored before the result is applied, so the notice is already kept once the new session takes
  // effect.
  switchNotice.keep('1');
  applyLoginResult(result.data);
}

export async function exchangeHandOverCode(): Promise<void> {
  if (!handOverCode) return;
  const result = await borrowerData.call('POST /mf/client-portal/consume-sso', { body: { code: handOverCode } });
  // A successful reply without a token opens nothing, so it is reported with the general text
  // below.
  if (result.ok && result.data.token) return applyLoginResult(result.data);
  const fallback = lang('Could not open loan portal', 'Imeshindikana kufungua portal ya mkopo');
  toast(result.ok ? fallback : failureText(result, reasonOr(fallback)), 'error');
}
