import { useSignal } from '@preact/signals';
import { isAdministrator } from '#contract/auth/role-access.ts';
import type { Destination, DestinationTest } from '#contract/hosting/migration-requests.ts';
import { lang } from '#core/language.ts';
import { mapResult } from '#core/requests/request.ts';
import { actingUserId, actor } from '#core/session/session-store.ts';
import { worded } from '#features/hosting-billing/api-error.ts';
import { AdministratorSetsUp } from '#features/team/administrator-sets-up.tsx';
import { Button } from '#ui/actions/button.tsx';
import { Card } from '#ui/display/card.tsx';
import { Text } from '#ui/display/text.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { editedSettings } from '#ui/form/edited-record.ts';
import { Form } from '#ui/form/form.tsx';
import { NumberField } from '#ui/form/number-field.tsx';
import { PasswordField, TextField } from '#ui/form/text-field.tsx';
import { CheckboxField } from '#ui/form/tick-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { act, tell } from '../frame/act.ts';
import { connector } from '../frame/connector.ts';

const valuesOf = ({ host = '', username = '', port = null, verifyCertificate = true }: Partial<Destination> = {}) => ({
  host,
  username,
  port,
  verifyCertificate,
  apiToken: '',
});

function TestResult({ controlPanel, imap, checks = [] }: DestinationTest) {
  const isReady = controlPanel?.ok && imap?.ok !== false;
  const lines: typeof checks = imap
    ? [...checks, { ...imap, name: lang('Reach the mail server', 'Kufikia seva ya barua') }]
    : checks;
  return (
    <Notice tone={isReady ? 'success' : 'danger'} title={isReady ? lang('Ready.', 'Tayari.') : controlPanel?.detail}>
      {lines.map(({ name, ok, detail, privilege }) => (
        <Text key={name} block>
          {name} {ok ? '✓' : '✕'} {detail}
          {!ok && privilege && ` — ${lang('grant', 'ruhusu')} ${privilege}`}
        </Text>
      ))}
    </Notice>
  );
}

const readDestination = async () =>
  mapResult(await connector.call('GET /whmcs-connector/migrations/destination'), ({ destination }) => destination);

function DestinationForm({ saved }: { saved: Destination | undefined }) {
  const tested = useSignal<DestinationTest | undefined>(undefined);
  const form = useForm({
    initial: valuesOf(saved),
    record: editedSettings(readDestination, saved, valuesOf),
    submit: (values) =>
      worded(
        connector.call('PUT /whmcs-connector/migrations/destination', {
          body: { ...values, updatedByUserId: actingUserId() },
        }),
        lang('Could not save it', 'Imeshindwa kuhifadhi'),
      ),
    onSaved({ destination }, { apiToken: _token, ...sent }) {
      if (!form.dirty.value) form.reset(valuesOf(destination ?? sent));
      tell(lang('Saved. The migration tabs will use this server.', 'Imehifadhiwa. Uhamishaji utatumia seva hii.'));
    },
  });

  async function test() {
    tested.value = await act({
      request: () => connector.call('POST /whmcs-connector/migrations/destination/test'),
      failed: lang('Could not reach it', 'Haikufikika'),
    });
  }

  const { fields } = form;
  return (
    <>
      <Card title={lang('Our server', 'Seva yetu')}>
        <Form form={form} columns={2} actions={<Button onClick={test}>{lang('Test', 'Jaribu')}</Button>}>
          <TextField
            field={fields.host}
            label={lang('WHM hostname', 'Jina la seva ya WHM')}
            required={lang("Our server's WHM hostname is required.", 'Jina la seva yetu ya WHM linahitajika.')}
          />
          <TextField field={fields.username} label={lang('WHM user', 'Mtumiaji wa WHM')} />
          <PasswordField
            field={fields.apiToken}
            label={lang('WHM API token', 'Tokeni ya API ya WHM')}
            autoComplete="off"
            hint={saved && lang('Leave blank to keep the saved one.', 'Acha wazi ibaki iliyohifadhiwa.')}
          />
          <NumberField
            field={fields.port}
            label={lang('Port', 'Mlango')}
            nullable
            whole
            ungrouped
            min={1}
            max={65_535}
          />
          <CheckboxField
            field={fields.verifyCertificate}
            label={lang('Verify its certificate', 'Thibitisha cheti chake')}
          />
        </Form>
      </Card>
      {tested.value && <TestResult {...tested.value} />}
    </>
  );
}

export function MigrationSettings() {
  const reply = connector.useResource('GET /whmcs-connector/migrations/destination');
  if (!isAdministrator(actor.value)) return <AdministratorSetsUp />;
  return <Loaded resource={reply}>{({ destination }) => <DestinationForm saved={destination} />}</Loaded>;
}
