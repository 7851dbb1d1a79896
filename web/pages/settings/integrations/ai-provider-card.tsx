/*
 * Shows which AI provider is connected and offers two ways to change it: typing in an API key, or
 * signing in at the provider through a redirect. The connection is read from `aiConnection`, and
 * the card hands it to both the status line and the body. The key form takes the card's form slot
 * while `isEnteringKey` is true, and leaves it on cancel or after a save.
 */
import { useSignal } from '@preact/signals';
import { KeyRound, Sparkles } from 'lucide-preact';
import { AI_PROVIDERS, type AiConnection } from '#contract/ai/provider-connection.ts';
import { lang } from '#core/language.ts';
import { serverData } from '#core/requests/server-data.ts';
import { followRedirect, linkFailure } from '#core/session/authenticated-links.ts';
import { actor, tenantId } from '#core/session/session-store.ts';
import { ConnectionCard, connectionLook, couldNotRemove, CredentialsFooter } from '#features/connection-card.tsx';
import { Button } from '#ui/actions/button.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { Notice } from '#ui/feedback/notice.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { Form } from '#ui/form/form.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { PasswordField } from '#ui/form/text-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { useUnsavedGuard } from '#ui/overlay/unsaved-guard.ts';
import { Row } from '#ui/screen/layout.tsx';
import { showSaved } from '../frame/settings-form.tsx';

/**
 * Made once for the module, so the card finds the same resource whenever it is mounted again.
 */
const aiConnection = serverData.resource('GET /ai-provider-auth/connection');

/**
 * The Map keeps inherited names out: 'toString' is not found and comes back as given, where plain
 * indexing would return a function. An unknown key is shown as it stands, and a missing one gives
 * an empty text.
 */
const providerName = (key = '') => new Map(Object.entries(AI_PROVIDERS)).get(key) ?? key;

/**
 * Undefined stands for no connection, and a mode without a provider counts as none. Mode 'byok'
 * puts the provider's name in brackets, and a different mode is worded as OAuth.
 */
function connectedAs({ credentialMode, provider }: AiConnection): string | undefined {
  if (!credentialMode || !provider) return undefined;
  return credentialMode === 'byok' ? `BYOK (${providerName(provider)})` : `${providerName(provider)} OAuth`;
}

/**
 * Both ids go into the request body, so it stops with a message when either is missing. `peek`
 * reads the user without subscribing, since this runs on a click and not while drawing.
 */
async function connectAiOAuth(provider: string): Promise<void> {
  const userId = actor.peek()?.userId;
  if (!userId || !tenantId()) return toast(lang('Please log in first.', 'Tafadhali ingia kwanza.'), 'error');
  // The click handler does not catch anything, so a failed start would otherwise be an unhandled
  // rejection that the user never sees.
  try {
    await followRedirect('POST /ai-provider-auth/account/start', {
      authMethod: 'oauth',
      credentialMode: 'account-auth',
      provider,
      returnUrl: '/settings/',
      scopes: [],
      tenantId: tenantId(),
      userId,
    });
  } catch (error) {
    toast(
      lang('AI account connection failed: ', 'Imeshindwa kuunganisha akaunti ya AI: ') + linkFailure(error),
      'error',
    );
  }
}

function disconnect() {
  return runRequest({
    confirm: lang('Disconnect your AI provider?', 'Tenganisha mtoa huduma wako wa AI?'),
    // Wrapped in a function, so that nothing is deleted until `runRequest` calls it.
    request: () => serverData.call('DELETE /ai-provider-auth/connection'),
    success: lang('Disconnected.', 'Imetenganishwa.'),
    failure: couldNotRemove,
  });
}

/**
 * Mounted only while a key is being entered, so it opens with an empty key each time and does not
 * show a stored one.
 */
function OwnKeyForm({ onClose }: { onClose: () => void }) {
  const form = useForm({
    initial: { provider: 'openai', apiKey: '' },
    // Spaces picked up when pasting are cut off: ' abc ' is sent as 'abc'.
    submit: ({ provider, apiKey }) =>
      serverData.call('PUT /ai-provider-auth/api-key', { body: { provider, apiKey: apiKey.trim() } }),
    // `onClose` takes the form off the card, and the typed key goes with it.
    onSaved() {
      showSaved();
      onClose();
    },
  });
  // Passed as a function, so that the guard reads `dirty` at the moment it asks and not as it was
  // at this render.
  useUnsavedGuard(() => form.dirty.value);
  return (
    <Form id="ai-byok-form" form={form} footer={<CredentialsFooter form={form} onCancel={onClose} />}>
      <SelectField
        id="ai-byok-provider"
        field={form.fields.provider}
        label={lang('Provider', 'Mtoa huduma')}
        options={Object.entries(AI_PROVIDERS).map(([value, label]) => ({ value, label }))}
      />
      <PasswordField
        id="ai-byok-key"
        field={form.fields.apiKey}
        label={lang('API key', 'Ufunguo wa API')}
        required={lang('Please enter an API key.', 'Tafadhali weka ufunguo wa API.')}
      />
    </Form>
  );
}

function AccountNotice({ name }: { name: string }) {
  return (
    <Notice
      id="ai-oauth-status"
      tone="success"
      title={lang(`Connected via ${name} OAuth`, `Imeunganishwa kupitia ${name} OAuth`)}
    >
      {lang(
        `Your AI sessions use your ${name} account credentials.`,
        `Mazungumzo yako na AI yanatumia akaunti yako ya ${name}.`,
      )}
    </Notice>
  );
}

/**
 * The signal lives here because two parts share it: the button in the body sets it, and the form
 * clears it through `onClose`.
 */
export function AiProviderCard() {
  const isEnteringKey = useSignal(false);

  // The notice is for account sign-in only; an own key is named in the status line alone.
  // Disconnecting is offered for either mode, while the key and sign-in buttons stay, so that a
  // connection can be replaced without removing it first.
  function body({ credentialMode, provider }: AiConnection) {
    return (
      <>
        {credentialMode === 'account-auth' && <AccountNotice name={providerName(provider)} />}
        <Row>
          <Button id="ai-byok-toggle" icon={KeyRound} onClick={() => (isEnteringKey.value = true)}>
            {lang('Use my own API key', 'Tumia ufunguo wangu wa API')}
          </Button>
          {['google', 'openai'].map((key) => (
            <Button key={key} onClick={() => connectAiOAuth(key)}>
              {lang('Sign in with ', 'Ingia kwa ') + providerName(key)}
            </Button>
          ))}
          {credentialMode && (
            <Button variant="ghost" onClick={disconnect}>
              {lang('Disconnect', 'Tenganisha')}
            </Button>
          )}
        </Row>
      </>
    );
  }

  return (
    <ConnectionCard
      icon={Sparkles}
      title={lang('AI provider', 'Mtoa huduma wa AI')}
      description={lang(
        'Run the AI features on an account of your own.',
        'Endesha huduma za AI kwa akaunti yako mwenyewe.',
      )}
      resource={aiConnection}
      status={(connection) => connectionLook(connectedAs(connection))}
      form={isEnteringKey.value && <OwnKeyForm onClose={() => (isEnteringKey.value = false)} />}
    >
      {body}
    </ConnectionCard>
  );
}
