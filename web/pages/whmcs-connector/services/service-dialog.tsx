/*
 * Shows one hosting service in a dialog, loaded by its id: disk use, panel links, a form for its
 * billing details and a row of server commands. The form and the commands work apart. The form
 * saves only fields that differ from the stored record, while each command goes straight to
 * serviceAction. The new panel password belongs to the commands, so saving the form never sends
 * it. A change of formsLetGo replaces the form with a fresh one.
 */
import { useSignal } from '@preact/signals';
import type { HostingService } from '#contract/hosting/records.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatNumber } from '#core/money.ts';
import { worded } from '#features/hosting-billing/api-error.ts';
import { gatewayLabel, gatewayOptions } from '#features/hosting-billing/gateways.ts';
import { cycles, statusLook } from '#features/hosting-billing/terms.ts';
import { Button, LinkButton } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Progress } from '#ui/feedback/progress.tsx';
import { DateField } from '#ui/form/date-field.tsx';
import { editedSettings } from '#ui/form/edited-record.ts';
import { Form } from '#ui/form/form.tsx';
import { NumberField } from '#ui/form/number-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { useStored } from '#ui/form/use-stored.ts';
import { Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { Row, Stack } from '#ui/screen/layout.tsx';
import { tell, warn } from '../frame/act.ts';
import { connector } from '../frame/connector.ts';
import {
  cycleLabel,
  domainLabel,
  NewPasswordField,
  nextDueLabel,
  recurringLabel,
  ReportedSelect,
  unlessStored,
} from '../frame/fields.tsx';
import { changedFields, isEmpty, numberOrNull, realDay } from '../frame/rules.ts';
import { formsLetGo, serviceAction, type ServiceCommand, serviceCommands } from './commands.ts';
import { readService } from './read-service.ts';

/**
 * These exact words are the values sent on saving; only the labels pass through statusLook.
 */
const STATUSES = ['Pending', 'Active', 'Suspended', 'Terminated', 'Cancelled'];

interface Props {
  serviceId: string;
  service: HostingService;
}

/**
 * Turns a service record into form values, both for the first fill and for the stored record that
 * submit compares against, so equal data compares as equal. Absent texts become empty strings.
 * Status prefers the status field and falls back to domainstatus. The termination date starts
 * blank whatever the record holds, so only a date typed here counts as a change.
 */
const valuesOf = ({ domain = '', username = '', notes = '', ...service }: HostingService) => ({
  domain,
  username,
  notes,
  status: service.status ?? service.domainstatus ?? '',
  billingCycle: service.billingcycle ?? '',
  recurringAmount: numberOrNull(service.recurringamount),
  firstPaymentAmount: numberOrNull(service.firstpaymentamount),
  nextDueDate: realDay(service.nextduedate),
  paymentMethod: service.paymentmethod ?? '',
  terminationDate: '',
});

/**
 * Edits the details through useForm, with editedSettings supplying the stored values that submit
 * compares against.
 */
function ServiceForm({ serviceId, service }: Props) {
  const initial = valuesOf(service);
  const form = useForm({
    initial,
    record: editedSettings(() => readService(serviceId), service, valuesOf),
    submit(values, stored) {
      const body = changedFields(stored, values);
      // No difference from the stored record means no request. unlessStored is then given the
      // edits measured from the values this form was filled with.
      if (isEmpty(body)) return unlessStored({ whmcsServiceId: serviceId }, changedFields(initial, values));
      return worded(
        connector.call('POST /whmcs-connector/services/:serviceId/details', {
          params: { serviceId },
          body,
          updates: true,
        }),
        lang('Failed to save service', 'Imeshindwa kuhifadhi huduma'),
      );
    },
    // The list of fields comes from the reply, so the message names what the server says it
    // updated rather than what was typed.
    onSaved: ({ whmcsServiceId: id, updatedFields = [] }) =>
      tell(
        `${lang(`Service #${id} updated in WHMCS`, `Huduma #${id} imesasishwa WHMCS`)} (${updatedFields.join(', ')}).`,
      ),
  });
  // initial is worked out again from the service prop at each render, so useStored receives the
  // values of the latest load and not just those the form began with.
  useStored(form, initial);
  const { fields } = form;
  return (
    <Form form={form} columns={2}>
      <TextField field={fields.domain} label={domainLabel()} />
      <TextField field={fields.username} label={lang('Username', 'Jina la mtumiaji')} />
      <ReportedSelect
        field={fields.status}
        label={WORDS.status()}
        options={STATUSES.map((value) => ({ value, label: statusLook(value).label }))}
      />
      <ReportedSelect field={fields.billingCycle} label={cycleLabel()} options={cycles.options()} />
      <NumberField field={fields.recurringAmount} label={recurringLabel()} nullable min={0} />
      <NumberField
        field={fields.firstPaymentAmount}
        label={lang('First payment', 'Malipo ya kwanza')}
        nullable
        min={0}
      />
      <DateField field={fields.nextDueDate} label={nextDueLabel()} />
      <DateField field={fields.terminationDate} label={lang('Termination date', 'Tarehe ya kusitisha')} />
      <ReportedSelect field={fields.paymentMethod} label={gatewayLabel()} options={gatewayOptions()} />
      <TextAreaField field={fields.notes} label={WORDS.notes()} rows={2} wide />
    </Form>
  );
}

/**
 * Keeps the new password in its own signal, outside the details form, because only the
 * changepassword command uses it.
 */
function ModuleCommands({ serviceId, service }: Props) {
  const password = useSignal('');

  // Commands other than changepassword need no input and go directly to serviceAction. The
  // password command stops with a warning when the field is blank.
  async function run(command: ServiceCommand) {
    if (command !== 'changepassword') return serviceAction(serviceId, command);
    // Trimming makes a password of spaces only count as missing, and strips stray spaces from a
    // pasted one.
    const newPassword = password.value.trim();
    if (!newPassword)
      return warn(
        lang(
          'Enter a password below first, then click Change Password to push it to the control panel.',
          'Andika nenosiri hapa chini kwanza, kisha bonyeza Badilisha Nenosiri.',
        ),
      );
    // An empty current password becomes undefined, so it is not passed on as if it were a real
    // value.
    const currentPassword = service.password || undefined;
    const changed = await serviceAction(serviceId, command, { newPassword, currentPassword });
    // Cleared only after success, so a failed attempt can be repeated without typing the password
    // again.
    if (changed) password.value = '';
    return changed;
  }

  return (
    <Card title={lang('Module commands', 'Amri za seva')}>
      <Stack>
        <Row>
          {serviceCommands.values.map((command) => (
            <Button
              key={command}
              size="small"
              variant={command === 'terminate' ? 'danger' : 'secondary'}
              onClick={() => run(command)}
            >
              {serviceCommands.label(command)}
            </Button>
          ))}
        </Row>
        <NewPasswordField field={password} label={lang('New control panel password', 'Nenosiri jipya la paneli')} />
      </Stack>
    </Card>
  );
}

function Service({ serviceId, service }: Props) {
  // A missing figure becomes 0. The bar is drawn only for a limit above 0, so a limit of 0 hides
  // it, and so does text such as "unlimited", which Number turns into NaN.
  const [used, limit] = [Number(service.diskusage ?? 0), Number(service.disklimit ?? 0)];
  // The key on ServiceForm makes Preact discard the form and mount a new one when formsLetGo
  // changes, dropping unsaved edits and refilling from the service. ModuleCommands has no such
  // key, so a typed password stays.
  return (
    <Stack>
      {limit > 0 && (
        <Progress
          label={lang('Disk use', 'Matumizi ya diski')}
          value={used}
          max={limit}
          detail={`${formatNumber(used)} / ${formatNumber(limit)} MB`}
        />
      )}
      {service.domain && (
        <Row>
          <LinkButton size="small" newTab href={`https://${service.domain}/cpanel`}>
            cPanel
          </LinkButton>
          <LinkButton size="small" newTab href={`https://${service.domain}/webmail`}>
            Webmail
          </LinkButton>
        </Row>
      )}
      <ServiceForm key={formsLetGo.value} serviceId={serviceId} service={service} />
      <ModuleCommands serviceId={serviceId} service={service} />
    </Stack>
  );
}

/**
 * The title needs only the id and shows at once; name and domain join the description when the
 * reply arrives. A reply without a service is treated as an empty record.
 */
function ServiceDialog({ serviceId }: { serviceId: string }) {
  const reply = connector.useResource('GET /whmcs-connector/services/:serviceId', { params: { serviceId } });
  const { name, domain } = reply.data?.service ?? {};
  return (
    <Dialog size="large" title={`${lang('Service', 'Huduma')} #${serviceId}`} description={dotted(name, domain)}>
      <Loaded
        resource={reply}
        failed={lang(`Could not load service #${serviceId}`, `Imeshindwa kupakia huduma #${serviceId}`)}
      >
        {({ service = {} }) => <Service serviceId={serviceId} service={service} />}
      </Loaded>
    </Dialog>
  );
}

export const openServiceModal = (serviceId: string) => openDialog(() => <ServiceDialog serviceId={serviceId} />);
