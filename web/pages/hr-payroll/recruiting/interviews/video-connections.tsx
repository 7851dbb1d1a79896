/*
 * Connects a company's account at a video service and shows how that connection stands.
 * ProviderStatus reads the shared connections list and picks a message: not set up, not connected
 * or connected. Connecting asks the server for a sign-in address, opens it in a window, polls
 * until the sign-in has ended and then reloads the list, which changes the message wherever it is
 * shown. Disconnecting posts its request and reloads the same list.
 */
import { useState } from 'preact/hooks';
import type { VideoConnection, VideoProvider } from '#contract/recruiting/interview.ts';
import { lang } from '#core/language.ts';
import { safeWebUrl } from '#core/outside-text/safe-url.ts';
import { failureText } from '#core/requests/request.ts';
import { tenantId } from '#core/session/session-store.ts';
import { poll } from '#core/time/polling.ts';
import { hrData } from '#features/hr/hr-data.ts';
import { openAnsweredPage } from '#ui/actions/answered-page.ts';
import { Button } from '#ui/actions/button.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { Text } from '#ui/display/text.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Row, Stack } from '#ui/screen/layout.tsx';
import { failed } from '../recruiting-terms.ts';

const POLL_EVERY_MS = 2000;
/**
 * Together with the interval this limits the wait: 61 × 2000 ms = 122,000 ms, just over two
 * minutes.
 */
const MOST_POLLS = 61;

/**
 * The key matches a connection's provider field, while service is the name in the request path.
 * They can differ: google_meet is started and removed under "google". The "as const" keeps the
 * literal values, from which the Provider type is derived.
 */
export const PROVIDERS = [
  { key: 'zoom', name: 'Zoom', account: 'Zoom', service: 'zoom' },
  { key: 'google_meet', name: 'Google Meet', account: 'Google', service: 'google' },
] as const;

type Provider = (typeof PROVIDERS)[number];

export const connections = hrData.list('GET /hr-payroll/integrations/video/connections', 'connections?');

/** The sign-in ends at the server, which tells this page nothing, so the page keeps asking. */
async function waitForSignIn(key: VideoProvider, signInWindow: () => Window | null): Promise<void> {
  // Ends on either sign: the server reports this provider as connected, or the window has been
  // closed. A failed request counts as not connected yet, so one bad reply doesn't stop the wait.
  // With no window to look at, only the connection or the time limit ends it.
  async function hasEnded() {
    const result = await hrData.rows('GET /hr-payroll/integrations/video/connections', 'connections?');
    const isConnected = result.ok && result.data.some(({ provider, connected }) => provider === key && connected);
    return isConnected || signInWindow()?.closed;
  }
  await poll(hasEnded, { everyMs: POLL_EVERY_MS, forMs: MOST_POLLS * POLL_EVERY_MS });
}

/** Resolves with what went wrong, if anything did, without a full stop. */
async function connect({ key, service }: Provider): Promise<string> {
  const result = await hrData.call('GET /hr-payroll/integrations/:service/start', { params: { service } });
  const address = result.ok && safeWebUrl(result.data.authorizationUrl);
  // Covers both a refused request and a reply whose address safeWebUrl does not accept.
  if (!address) {
    // Some servers refuse with an `error` in a reply that says 200.
    const reason = failureText({ ...result, ok: false, data: { ...result.data } }, { fallback: '', unreachable: '' });
    return lang('Could not start sign-in', 'Imeshindwa kuanza kuingia') + (reason && ` (${reason})`);
  }
  let signInWindow: Window | null = null;
  openAnsweredPage(address, {}, (url) => {
    signInWindow = window.open(url, 'vexla-video-oauth', 'width=520,height=680');
    return signInWindow !== null;
  });
  // The window is passed as a function because it is assigned inside the callback above; passing
  // the value would fix whatever it was at this moment.
  await waitForSignIn(key, () => signInWindow);
  await connections.reload();
  // Means only that the sign-in could be started. Whether it succeeded shows in the list reloaded
  // just before.
  return '';
}

async function disconnect({ service }: Provider): Promise<void> {
  const body = { tenantId: tenantId() };
  await runRequest({
    request: () => hrData.call('DELETE /hr-payroll/integrations/:service', { params: { service }, body }),
    failure: failed(),
  });
  // Runs without looking at the outcome of the request, so the status shown comes from the server
  // rather than from an assumption.
  await connections.reload();
}

interface ProviderProps {
  provider: Provider;
  /** Shown while the sign-in window is open. */
  signingIn: string;
  /** Ends a problem with a full stop. */
  fullStop?: boolean;
}

function NotConnected({ provider, signingIn, fullStop }: ProviderProps) {
  // Each attempt overwrites the text, and an empty answer from connect removes an earlier problem.
  const [problem, setProblem] = useState('');
  return (
    <Stack gap="small">
      <Row justify="between">
        {lang('Not connected. ', 'Haijaunganishwa. ')}
        <Button size="small" busyLabel={signingIn} onClick={async () => setProblem(await connect(provider))}>
          {lang('Connect ', 'Unganisha ') + provider.name}
        </Button>
      </Row>
      {problem && <Text tone="danger">{problem + (fullStop ? '.' : '')}</Text>}
    </Stack>
  );
}

function Status({ connection, ...props }: ProviderProps & { connection: VideoConnection | undefined }) {
  const { provider } = props;
  const { name } = provider;
  // Compares with false on purpose: a missing connection, or one that doesn't say, falls through
  // to the Connect button instead of blaming the administrator.
  if (connection?.configured === false) {
    return (
      <Text tone="warning">
        ⚠ {lang(`${name} is not set up by the administrator yet.`, `${name} bado haijasanidiwa na msimamizi.`)}
      </Text>
    );
  }
  // The key gives each provider its own component state. Without it, a problem met with Zoom would
  // still be showing after switching to Google Meet in the interview dialog.
  if (!connection?.connected) return <NotConnected key={provider.key} {...props} />;
  const account = connection.accountEmail ? lang(' as ', ' kama ') + connection.accountEmail : '';
  return (
    <p>
      <Text tone="success">{`${lang('✓ Connected', '✓ Imeunganishwa')}${account}.`}</Text>
      {lang(` A real ${name} link is created when you schedule. `, ` Kiungo halisi cha ${name} huundwa unapopanga. `)}
      <Button variant="link" size="small" onClick={() => disconnect(provider)}>
        {lang('Disconnect', 'Tenganisha')}
      </Button>
    </p>
  );
}

export function ProviderStatus({ id, ...props }: ProviderProps & { id: string }) {
  return (
    <div id={id} role="status">
      <Loaded
        resource={connections}
        loading={lang('Checking connection…', 'Inakagua muunganisho…')}
        failed={lang('Could not load integration status.', 'Imeshindwa kupakia hali ya miunganisho.')}
      >
        {(all) => <Status {...props} connection={all.find((each) => each.provider === props.provider.key)} />}
      </Loaded>
    </div>
  );
}
