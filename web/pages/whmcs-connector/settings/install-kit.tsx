/*
 * Offers what a WHMCS installation needs: the generated hook file, a password file fetched from
 * this site, the endpoint and the inbound secret. A stored secret is read from the server only
 * when a button needs it, and until then the card shows just a text about its state. Downloading
 * the hook and copying the secret share one lookup with three outcomes: a secret, an empty string
 * when there is none, and undefined when the read gave nothing.
 */
import { saveFile } from '#core/files/save-file.ts';
import { lang } from '#core/language.ts';
import { ActionButtons } from '#ui/actions/action-buttons.tsx';
import { copyText } from '#ui/actions/copy-text.ts';
import { Card } from '#ui/display/card.tsx';
import { Facts } from '#ui/display/facts.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { Row, Stack } from '#ui/screen/layout.tsx';
import { act, tell, warn } from '../frame/act.ts';
import { connector } from '../frame/connector.ts';
import { buildWhmcsHookContent, type InstallKit } from './hook-file.ts';

/**
 * Shared by both downloads. A Blob made from strings is encoded as UTF-8, which agrees with the
 * charset stated here.
 */
const PHP = { type: 'application/x-httpd-php; charset=utf-8' };

interface KitProps {
  kit: InstallKit;
  /**
   * The server holds a secret. kit.inboundSecret can be empty while this is true, and then the
   * text has to be fetched.
   */
  hasSavedSecret: boolean;
}

/** A typed secret goes before the stored one. Nothing, when the stored one could not be read. */
async function secretOf({ kit, hasSavedSecret }: KitProps, failed: string): Promise<string | undefined> {
  // With nothing typed and nothing stored, this returns the empty string without a request.
  // Callers rely on that to tell a secret that does not exist from one that could not be read.
  if (kit.inboundSecret || !hasSavedSecret) return kit.inboundSecret;
  const reply = await act({
    request: () => connector.call('GET /whmcs-connector/connection/inbound-secret'),
    failed,
  });
  return reply?.secret;
}

async function downloadWhmcsHook(props: KitProps) {
  // The base URL becomes sourceUrl in the hook and the start of its payment links, so the check
  // comes before the secret is fetched.
  if (!props.kit.baseUrl)
    return warn(
      lang(
        'Save the WHMCS base URL before downloading the hook file.',
        'Hifadhi anwani ya WHMCS kabla ya kupakua faili.',
      ),
    );
  const inboundSecret = await secretOf(
    props,
    lang('Failed to load the saved hook secret for download', 'Imeshindwa kupakia siri ya kuweka kwenye faili'),
  );
  // Compares with undefined on purpose: an empty secret must go on, since the file is still saved
  // then and a warning follows. After a failed read no file is made, so nobody installs a hook
  // that lacks a secret which does exist.
  if (inboundSecret === undefined) return;
  // The looked-up secret comes after the spread so that it replaces the one in the kit, which is
  // empty when the stored secret is used.
  await saveFile(new Blob([buildWhmcsHookContent({ ...props.kit, inboundSecret })], PHP), 'vexla_connector.php');
  if (inboundSecret)
    tell(lang('WHMCS hook file downloaded with the saved hook secret.', 'Faili limepakuliwa pamoja na siri.'));
  else
    warn(
      lang(
        'WHMCS hook file downloaded, but the shared secret is still missing.',
        'Faili limepakuliwa, lakini siri bado haipo.',
      ),
    );
}

async function downloadWhmcsPasswordFile() {
  // fetch rejects when no response arrives, and the catch turns that into undefined, reported
  // below as HTTP 0. A 404 still resolves, so ok has to be tested as well. The no-store setting
  // keeps an older copy in the browser cache from being handed out.
  const reply = await fetch('/whmcs-connector/whmcs-files/vexla-user-password.php.txt', { cache: 'no-store' }).catch(
    () => undefined,
  );
  if (!reply?.ok)
    return toast(
      `${lang('Could not download the password file', 'Imeshindwa kupakua faili la nenosiri')}: HTTP ${reply?.status ?? 0}`,
      'error',
    );
  // The file is served with a .txt ending and read as text. The saved name drops that ending, so
  // what gets uploaded is a PHP file.
  await saveFile(new Blob([await reply.text()], PHP), 'vexla-user-password.php');
  tell(
    lang(
      'Password file downloaded. Upload it to the WHMCS folder, next to vexla-registrars.php.',
      'Faili limepakuliwa. Liweke kwenye folda ya WHMCS, kando ya vexla-registrars.php.',
    ),
  );
}

async function copyInboundSecret(props: KitProps) {
  const secret = await secretOf(
    props,
    lang('Failed to load the saved hook secret', 'Imeshindwa kupakia siri iliyohifadhiwa'),
  );
  // The strict comparison singles out the case where no secret exists. Undefined matches neither
  // branch, because the text for a failed read was already given to act.
  if (secret === '')
    warn(
      lang(
        'No inbound hook secret is saved yet. Generate one and save the connection first.',
        'Bado hakuna siri. Itengeneze na uhifadhi muunganisho kwanza.',
      ),
    );
  else if (secret) await copyText(secret);
}

/**
 * Looks at the typed secret before the stored one, in the same order as secretOf, so the text
 * describes the secret that a download would use.
 */
function secretState({ kit, hasSavedSecret }: KitProps): string {
  if (kit.inboundSecret) return lang('Ready for download', 'Tayari kupakuliwa');
  return hasSavedSecret
    ? lang(
        'Saved in Vexla and available for secure copy/download.',
        'Imehifadhiwa Vexla; inaweza kunakiliwa au kupakuliwa.',
      )
    : lang('Not configured', 'Haijawekwa');
}

/**
 * Follows the order in which things are needed. The base URL comes first because downloadWhmcsHook
 * refuses to run without it, and only then does the state of the secret matter.
 */
function hint({ kit, hasSavedSecret }: KitProps): string {
  if (!kit.baseUrl)
    return lang(
      'Save the WHMCS base URL first so the generated files use the correct source binding.',
      'Hifadhi anwani ya WHMCS kwanza ili mafaili yatumie chanzo sahihi.',
    );
  if (kit.inboundSecret)
    return lang(
      'The downloaded hook file will include the current inbound hook secret.',
      'Faili litakalopakuliwa litakuwa na siri iliyopo sasa.',
    );
  return hasSavedSecret
    ? lang(
        'The saved hook secret can be copied or downloaded without retyping it.',
        'Siri iliyohifadhiwa inaweza kunakiliwa au kupakuliwa bila kuiandika tena.',
      )
    : lang(
        'Generate and save the inbound hook secret before downloading the hook file.',
        'Tengeneza na uhifadhi siri ya matukio kabla ya kupakua faili.',
      );
}

export function InstallKitCard(props: KitProps) {
  const { kit } = props;
  return (
    <Card title={lang('Install kit', 'Vifaa vya kusakinisha')} description={hint(props)}>
      <Stack>
        <Facts
          facts={[
            { label: lang('Inbound hook endpoint', 'Anwani ya kupokea matukio'), value: kit.endpoint, wide: true },
            { label: lang('Tenant ID', 'Namba ya kampuni'), value: kit.tenantId },
            { label: lang('Source', 'Chanzo'), value: kit.baseUrl || lang('Not configured', 'Haijawekwa') },
            { label: lang('Hook secret', 'Siri ya matukio'), value: secretState(props) },
          ]}
        />
        <Row>
          <ActionButtons
            actions={[
              { label: lang('Download hook file', 'Pakua faili la matukio'), run: () => downloadWhmcsHook(props) },
              { label: lang('Download password file', 'Pakua faili la nenosiri'), run: downloadWhmcsPasswordFile },
              { label: lang('Copy endpoint', 'Nakili anwani'), run: () => copyText(kit.endpoint) },
              { label: lang('Copy secret', 'Nakili siri'), run: () => copyInboundSecret(props) },
            ]}
          />
        </Row>
      </Stack>
    </Card>
  );
}
