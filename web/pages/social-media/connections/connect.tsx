/*
 * Connects a social media profile, or renews one, by the way that its network needs.
 * openConnectDialog() asks for the network and connectPlatform() picks the route: WhatsApp has a
 * second dialog with two ways in, and the other networks send the browser to a consent page. The
 * dialogs only return a choice, and the chosen step starts after they have answered. Failures end
 * in a toast, and a new WhatsApp signup also rebuilds the inbox.
 */
import { KeyRound, Smartphone } from 'lucide-preact';
import { isAdministrator } from '#contract/auth/role-access.ts';
import { providerLabel, PROVIDERS } from '#contract/social-media/connection.ts';
import { lang } from '#core/language.ts';
import { safeWebUrl } from '#core/outside-text/safe-url.ts';
import { failureText } from '#core/requests/request.ts';
import { actingUserId, actor } from '#core/session/session-store.ts';
import { goToUnasked } from '#core/unsaved-work.ts';
import { absoluteUrl } from '#documents/output/addresses.ts';
import { askMeta, isSignupConfigured, loadMetaSdk } from '#features/whatsapp/meta-signup.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { Tile } from '#ui/display/card.tsx';
import { Item, ItemList } from '#ui/display/item-list.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { PasswordField, TextField } from '#ui/form/text-field.tsx';
import { Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { Stack } from '#ui/screen/layout.tsx';
import { rebuildInbox } from '../inbox/inbox-store.ts';
import { confirmedBy, failedAs, socialData } from '../social-data.ts';
import { ProviderIcon } from './providers.tsx';

/**
 * A function and not a constant, so the language is the one in use when the failure is worded.
 */
const failedOpening = () => lang('Failed: ', 'Imeshindwa: ');

/**
 * Asks the server for a connection intent and then leaves for the address in its answer. The way
 * back is the current page by its path alone, so a query or hash in the address is not carried
 * along.
 */
async function startOAuth(provider: string): Promise<void> {
  const body = { provider, createdByUserId: actingUserId(), appRedirectUrl: absoluteUrl(location.pathname) };
  const result = await socialData.call('POST /social-media/connection-intents', { body });
  if (!result.ok) {
    const wording = failedAs(
      lang('Error: ', 'Hitilafu: '),
      lang('Failed to start connection', 'Imeshindwa kuanza kuunganisha'),
      lang('Network error starting OAuth', 'Hitilafu ya mtandao wakati wa kuunganisha'),
    );
    toast(failureText(result, wording), 'error');
    return;
  }
  // The authorization part may be absent; the empty object then leaves all three undefined, and
  // the code ends in the toast below.
  const { readyForOAuth, authorizationUrl, requiredVexlaSetup } = result.data.authorization ?? {};
  // Falsy when the server is not ready or when safeWebUrl() yields no address. The address comes
  // from a reply, so it goes through that check before the browser is sent there.
  const consentPage = readyForOAuth && safeWebUrl(authorizationUrl);
  const notReady = lang(
    'OAuth is not ready. Check server configuration.',
    'OAuth haiko tayari. Kagua usanidi wa seva.',
  );
  // The first setup step named by the server is preferred, as it is more precise than the general
  // text. The || also covers an empty list and an empty string.
  if (consentPage) await goToUnasked(consentPage);
  else toast(requiredVexlaSetup?.[0] || notReady, 'error');
}

/**
 * Runs in a fixed order: load the SDK, let the user answer Meta's signup, pass the answer to the
 * server, then rebuild the inbox. Each step needs the result of the one before.
 */
async function signUpThroughMeta(): Promise<void> {
  const unreachable = lang('Network error connecting WhatsApp', 'Hitilafu ya mtandao wakati wa kuunganisha WhatsApp');
  const sdk = await loadMetaSdk(() =>
    toast(lang('Loading WhatsApp Business signup...', 'Inapakia usajili wa WhatsApp Business...'), 'info'),
  );
  const answer = sdk && (await askMeta(sdk));
  // Two cases meet here. Without the SDK the user was never asked, so the network is blamed; with
  // it, a missing answer counts as a cancelled signup.
  if (!answer) {
    toast(sdk ? lang('WhatsApp signup cancelled', 'Usajili wa WhatsApp umeghairiwa') : unreachable, 'error');
    return;
  }
  toast(lang('Connecting WhatsApp Business account...', 'Inaunganisha akaunti ya WhatsApp Business...'), 'info');
  // The code is always a string: the access token takes its place when there is no code, and an
  // empty string when there is neither.
  const body = {
    createdByUserId: actingUserId(),
    code: answer.code || answer.accessToken || '',
    accessToken: answer.accessToken,
  };
  const connected = await runRequest({
    // Such a refusal is rewritten to ok: false, so that runRequest() treats it like any failed
    // request and shows the failure text, not the success one.
    async request() {
      const reply = await socialData.call('POST /social-media/whatsapp/embedded-signup', { body });
      // A refusal may come under a status of success.
      return reply.ok && reply.data.error ? { ...reply, ok: false, data: { ...reply.data } } : reply;
    },
    success: lang('WhatsApp Business connected successfully!', 'WhatsApp Business imeunganishwa!'),
    failure: failedAs(
      failedOpening(),
      lang('Could not connect WhatsApp', 'Imeshindwa kuunganisha WhatsApp'),
      unreachable,
    ),
  });
  // A failed signup leaves the inbox as it was.
  if (connected) rebuildInbox();
}

function connectByHand() {
  return openFormDialog({
    id: 'smWaManual',
    title: lang('Connect with Cloud API credentials', 'Unganisha kwa taarifa za Cloud API'),
    description: lang(
      'Copy these from WhatsApp → API Setup in your Meta app.',
      'Nakili hizi kutoka WhatsApp → API Setup kwenye programu yako ya Meta.',
    ),
    initial: { phoneNumberId: '', wabaId: '', accessToken: '' },
    // Yields the message when either value is blank after trimming, and false when both are
    // filled. The business account ID is not checked, because it is optional and may be sent as an
    // empty string.
    validate: ({ phoneNumberId, accessToken }) =>
      !(phoneNumberId.trim() && accessToken.trim()) &&
      lang('Phone Number ID and Access Token are required', 'Phone Number ID na Access Token zinahitajika'),
    submit({ phoneNumberId, wabaId, accessToken }) {
      // Trimmed because these values are meant to be pasted, and a stray space or line end would
      // otherwise become part of the ID or token.
      const body = {
        createdByUserId: actingUserId(),
        phoneNumberId: phoneNumberId.trim(),
        wabaId: wabaId.trim(),
        accessToken: accessToken.trim(),
      };
      return confirmedBy('success', socialData.call('POST /social-media/whatsapp/connect-manual', { body }));
    },
    submitLabel: lang('Connect', 'Unganisha'),
    busyLabel: lang('Connecting...', 'Inaunganisha...'),
    // Names the number as well as it can: the display form from the reply, else the ID from the
    // reply, else the ID as typed.
    success: (saved, typed) =>
      lang('WhatsApp connected: ', 'WhatsApp imeunganishwa: ') +
      (saved.phoneDisplay || saved.phoneNumberId || typed.phoneNumberId),
    failure: failedAs(failedOpening(), lang('Could not connect', 'Imeshindwa kuunganisha')),
    body: ({ fields }) => (
      <>
        <TextField id="waPhoneId" inputMode="numeric" field={fields.phoneNumberId} required label="Phone Number ID" />
        <TextField
          id="waWabaId"
          inputMode="numeric"
          field={fields.wabaId}
          label={lang('Business Account ID (optional)', 'Business Account ID (si lazima)')}
        />
        <PasswordField wide id="waToken" field={fields.accessToken} required label="Access Token" />
      </>
    ),
  });
}

/**
 * The dialog's answer is itself a function. choose() is handed signUpThroughMeta or connectByHand
 * without calling it, so neither starts while this dialog is still waiting for a choice. The Meta
 * tile is disabled, and says why, when signup is not configured.
 */
async function connectWhatsApp(): Promise<void> {
  const way = await openDialog<() => Promise<unknown>>((choose) => (
    <Dialog title={lang('Connect WhatsApp Business', 'Unganisha WhatsApp Business')}>
      <Stack gap="small">
        <Tile
          icon={Smartphone}
          title={lang('Sign up through Meta', 'Jisajili kupitia Meta')}
          description={
            isSignupConfigured()
              ? lang(
                  'Links a number of the WhatsApp Business app, which keeps working.',
                  'Huunganisha namba ya programu ya WhatsApp Business, ambayo itaendelea kufanya kazi.',
                )
              : lang('WhatsApp signup is not configured.', 'Usajili wa WhatsApp haujasanidiwa.')
          }
          disabled={!isSignupConfigured()}
          onClick={() => choose(signUpThroughMeta)}
        />
        <Tile
          icon={KeyRound}
          title={lang('Enter credentials', 'Weka taarifa za kuingia')}
          description={lang(
            'A phone number ID and an access token of the Cloud API.',
            'Phone number ID na access token za Cloud API.',
          )}
          onClick={() => choose(connectByHand)}
        />
      </Stack>
    </Dialog>
  ));
  // Closing the dialog without a choice leaves nothing to call. The await keeps the caller's
  // promise open until the chosen way has ended.
  await way?.();
}

/** The company's WhatsApp number is its administrators' matter. */
export const mayConnect = (provider: string) => provider !== 'whatsapp' || isAdministrator(actor.value);

/** Also renews a grant that has lapsed. */
export const connectPlatform = (provider: string) =>
  provider === 'whatsapp' ? connectWhatsApp() : startOAuth(provider);

/**
 * The list leaves out WhatsApp for users who are not administrators, because mayConnect() is
 * applied before anything is shown.
 */
export async function openConnectDialog(): Promise<void> {
  const chosen = await openDialog<string>((choose) => (
    <Dialog
      flush
      id="smConnectOverlay"
      size="small"
      title={lang('Connect a profile', 'Unganisha akaunti')}
      description={lang('The network will ask you to allow access.', 'Mtandao utakuomba uruhusu ufikiaji.')}
    >
      <ItemList>
        {PROVIDERS.filter(mayConnect).map((provider) => (
          <Item
            leading={<ProviderIcon provider={provider} />}
            title={providerLabel(provider)}
            onClick={() => choose(provider)}
          />
        ))}
      </ItemList>
    </Dialog>
  ));
  // Nothing happens when no network was chosen. For WhatsApp this step opens the second dialog, so
  // the user meets the two one after the other.
  if (chosen) await connectPlatform(chosen);
}
