/*
 * Waits in the desktop app for a sign-in that happens in the system's browser. Three routes end
 * the wait: a link back to the app carrying a code, a code typed by hand, and polling that finds a
 * connection changed since the start. The first two confirm through the form, and each route
 * closes the dialog with a connection id that waitForSignIn returns.
 */
import { signal } from '@preact/signals';
import { ExternalLink } from 'lucide-preact';
import { useEffect } from 'preact/hooks';
import { type AdsConnection, platformLabel } from '#contract/ads-manager/account.ts';
import { lang } from '#core/language.ts';
import { openExternal } from '#core/outside-text/safe-url.ts';
import { desktopBridge } from '#core/surface/surface.ts';
import { usePolling } from '#core/time/polling.ts';
import { Button } from '#ui/actions/button.tsx';
import { FormDialog } from '#ui/form/form-dialog.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { adsData } from '../ads-data.ts';
import { worded } from '../frame/failures.ts';

const LOOK_EVERY_MS = 3000;

const linkedCode = signal('');
// Registered once, when this module is first loaded, not per dialog. A link ending in ?code=AB12
// stores AB12; a link of another shape stores the empty string, which Wait ignores.
desktopBridge().onAppLink?.((link) => {
  linkedCode.value = /^vexla-business:\/\/ads-connected\/?\?code=([\w-]{1,12})/.exec(link)?.[1] ?? '';
});

const readConnections = () => adsData.rows('GET /ads-manager/connections', 'connections?', { cache: 'no-store' });
/**
 * Joins id and update time, so a renewed connection counts as new: "c1 T1" is in the old set, "c1
 * T2" is not.
 */
const versionOf = ({ connectionId, updatedAt }: AdsConnection) => `${connectionId} ${updatedAt}`;

interface WaitProps {
  platform: string;
  address: string;
  /** The connections as they stood before; unknown when they could not be read. */
  before: Set<string> | undefined;
  close: (connectionId: string) => void;
}

function Wait({ platform, address, before, close }: WaitProps) {
  const form = useForm({
    initial: { code: '' },
    submit: ({ code }) =>
      worded(adsData.call('POST /ads-manager/connections/confirm', { body: { code: code.trim() } })),
    onSaved: ({ connectionId }) => close(connectionId),
  });

  useEffect(() => {
    // Runs on mounting too, when the code is still empty. A later code is put into the form and
    // submitted as if it had been typed.
    if (!linkedCode.value) return;
    form.set({ code: linkedCode.value });
    void form.submit();
  }, [linkedCode.value]);

  // A browser that is signed in finishes the connection without a code.
  usePolling(async () => {
    const now = await readConnections();
    // The strict comparison with false matters: when before is unknown the test gives undefined,
    // so no old connection is mistaken for the new one and the wait relies on a code.
    const renewed =
      now.ok &&
      now.data.find(
        (one) => one.platform === platform && one.status === 'connected' && before?.has(versionOf(one)) === false,
      );
    if (renewed) close(renewed.connectionId);
  }, LOOK_EVERY_MS);

  const name = platformLabel(platform);
  return (
    <FormDialog
      form={form}
      size="small"
      columns={1}
      title={lang(`Finish signing in to ${name}`, `Maliza kuingia ${name}`)}
      submitLabel={lang('Finish', 'Maliza')}
    >
      <p>
        {lang(
          'Sign in in your browser. This window goes on by itself; if it does not, type the code that the browser shows.',
          'Ingia kwenye kivinjari chako. Dirisha hili litaendelea lenyewe; lisipoendelea, andika namba inayoonyeshwa kwenye kivinjari.',
        )}
      </p>
      <TextField
        field={form.fields.code}
        label={lang('Code', 'Namba')}
        required
        maxLength={12}
        autoComplete="one-time-code"
      />
      <Button variant="link" icon={ExternalLink} onClick={() => openExternal(address)}>
        {lang('Open the sign-in again', 'Fungua tena ukurasa wa kuingia')}
      </Button>
    </FormDialog>
  );
}

/** Opens the sign-in in the system's browser, and answers with the connection once it is finished. */
export async function waitForSignIn(platform: string, address: string): Promise<string | undefined> {
  // Read before the browser opens, since a sign-in finished earlier than this snapshot would look
  // as if it had been there from the start.
  const known = await readConnections();
  const before = known.ok ? new Set(known.data.map(versionOf)) : undefined;
  // Clears the code of an earlier sign-in, which Wait would otherwise submit on mounting. Doing it
  // before the browser opens keeps a quick reply from being wiped.
  linkedCode.value = '';
  openExternal(address);
  return openDialog<string>((close) => <Wait platform={platform} address={address} before={before} close={close} />);
}
