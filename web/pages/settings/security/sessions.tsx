/*
 * Lists the sessions of the signed-in person and lets them end one or all of the others. The
 * shared sessions resource feeds SessionsCard, which draws one SessionItem per entry. Both ways of
 * signing out ask for confirmation, send their request through runRequest and report the outcome
 * there. The list is marked stale when the card leaves the screen.
 */
import { KeyRound, MonitorSmartphone } from 'lucide-preact';
import { useEffect } from 'preact/hooks';
import type { SessionEntry } from '#contract/auth/account-security.ts';
import { lang } from '#core/language.ts';
import { serverData } from '#core/requests/server-data.ts';
import { companyData } from '#core/session/company-data.ts';
import { tenantId } from '#core/session/session-store.ts';
import { formatDateTime } from '#core/time/dates.ts';
import { Button } from '#ui/actions/button.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { Badge } from '#ui/display/badge.tsx';
import { Card } from '#ui/display/card.tsx';
import { IconBox } from '#ui/display/icon-box.tsx';
import { Item, ItemList } from '#ui/display/item-list.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Row } from '#ui/screen/layout.tsx';

/**
 * Held at module level, so the list outlives a single mounting of the card, which is why
 * SessionsCard has to invalidate it.
 */
export const sessions = serverData.list('GET /auth/sessions', 'sessions');

/**
 * Takes the whole entry but sends just its sessionId. SessionItem offers this for sessions other
 * than the current one, as the wording of the question assumes.
 */
function revokeSession({ sessionId }: SessionEntry) {
  return runRequest({
    confirm: lang(
      'Sign out that session? Whoever is using it will have to sign in again.',
      'Ondoa kipindi hicho? Anayekitumia atalazimika kuingia upya.',
    ),
    request: () => companyData.call('POST /auth/sessions/revoke', { body: { sessionId } }),
    success: lang('Session signed out.', 'Kipindi kimeondolewa.'),
    failure: lang('Could not sign out that session.', 'Imeshindikana kuondoa kipindi hicho.'),
  });
}

/**
 * Shared by the button on the card and by the password form after a change, so the confirmation
 * lives here and both callers get it.
 */
export function revokeAllSessions() {
  return runRequest({
    confirm: lang(
      'Sign out everywhere else? You stay signed in on this device.',
      'Ondoa vipindi vingine vyote? Utabaki umeingia kwenye kifaa hiki.',
    ),
    // Sends no list of sessions: which ones end is left to the server, so sessions that this page
    // has not loaded yet need no handling here.
    request: () => companyData.call('POST /auth/sessions/revoke-all'),
    success: lang('All other sessions signed out.', 'Vipindi vingine vyote vimeondolewa.'),
    failure: lang('Could not sign out the other sessions.', 'Imeshindikana kuondoa vipindi vingine.'),
  });
}

/**
 * The API key label is tested first, so an entry with a label is named after its key even if it is
 * also the current one. An empty label counts as none.
 */
function titleOf({ current, apiKeyLabel }: SessionEntry): string {
  if (apiKeyLabel) return `${lang('API key', 'Ufunguo wa API')}: ${apiKeyLabel}`;
  return current ? lang('This device', 'Kifaa hiki') : lang('Another device or browser', 'Kifaa au kivinjari kingine');
}

/**
 * Three marks are independent of each other: the icon tells a key from a device, the tone and the
 * trailing part tell the current session from the rest, and the company badge needs a tenantId
 * that differs from the present one. An entry without a tenantId gets no such badge.
 */
function SessionItem({ entry }: { entry: SessionEntry }) {
  // Each prefix ends in a space because the formatted date is appended directly.
  const times = [
    lang('Signed in ', 'Aliingia ') + formatDateTime(entry.createdAt),
    lang('expires ', 'inaisha ') + formatDateTime(entry.expiresAt),
  ];
  return (
    <Item
      leading={
        <IconBox icon={entry.apiKeyLabel ? KeyRound : MonitorSmartphone} tone={entry.current ? 'success' : 'neutral'} />
      }
      title={
        <Row>
          {titleOf(entry)}
          {entry.tenantId && entry.tenantId !== tenantId() && (
            <Badge>{lang('Other company', 'Kampuni nyingine')}</Badge>
          )}
        </Row>
      }
      detail={times.join(' · ')}
      trailing={
        entry.current ? (
          <Badge tone="success">{lang('Current', 'Sasa hivi')}</Badge>
        ) : (
          <Button size="small" onClick={() => revokeSession(entry)}>
            {lang('Revoke', 'Batilisha')}
          </Button>
        )
      }
    />
  );
}

export function SessionsCard() {
  // The effect does nothing on mounting; the inner function is its cleanup. With the empty
  // dependency list it runs once, on unmounting, so a later visit does not rely on the old list.
  useEffect(() => () => sessions.invalidate(), []);
  return (
    <Card
      id="security-sessions"
      title={lang('Where you are signed in', 'Mahali ulipoingia')}
      actions={
        <Button size="small" onClick={revokeAllSessions}>
          {lang('Sign out everywhere else', 'Ondoa vipindi vingine')}
        </Button>
      }
    >
      <Loaded
        resource={sessions}
        failed={lang(
          'Could not load your sessions. Reload the page to try again.',
          'Imeshindikana kupakia vipindi vyako. Pakia ukurasa upya.',
        )}
      >
        {(entries) => (
          <ItemList>
            {entries.map((entry) => (
              <SessionItem key={entry.sessionId} entry={entry} />
            ))}
          </ItemList>
        )}
      </Loaded>
    </Card>
  );
}
