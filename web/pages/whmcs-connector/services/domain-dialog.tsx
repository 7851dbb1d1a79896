/*
 * Shows one domain of WHMCS in a dialog, with a form for its details and a menu of registrar
 * commands. The reply is turned by valuesOf into flat form values, and the same function shapes a
 * later reading, so the two can be compared field by field. On submit only the fields that differ
 * from the stored record are sent. The list of registrars is a separate resource, whose failure
 * leaves the form usable. A command from the menu rebuilds the form through formsLetGo.
 */
import type { HostingDomain } from '#contract/hosting/records.ts';
import { lang } from '#core/language.ts';
import { mapResult } from '#core/requests/request.ts';
import { createResource } from '#core/requests/resource.ts';
import { humanizeApiError, worded } from '#features/hosting-billing/api-error.ts';
import { gatewayLabel, gatewayOptions } from '#features/hosting-billing/gateways.ts';
import { statusLook } from '#features/hosting-billing/terms.ts';
import { Menu } from '#ui/actions/menu.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { DateField } from '#ui/form/date-field.tsx';
import { editedSettings } from '#ui/form/edited-record.ts';
import { FieldSet } from '#ui/form/form-layout.tsx';
import { Form } from '#ui/form/form.tsx';
import { NumberField } from '#ui/form/number-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { SwitchField } from '#ui/form/tick-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { useStored } from '#ui/form/use-stored.ts';
import { Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { tell } from '../frame/act.ts';
import { connector } from '../frame/connector.ts';
import {
  CUSTOM,
  domainAddons,
  domainLabel,
  nextDueLabel,
  recurringLabel,
  ReportedSelect,
  unlessStored,
} from '../frame/fields.tsx';
import { changedFields, isEmpty, isOn, numberOrNull, realDay } from '../frame/rules.ts';
import { domainActions, formsLetGo } from './commands.ts';

/**
 * Sent to WHMCS as spelled here; only the labels beside them are translated.
 */
const STATUSES = ['Pending', 'Active', 'Expired', 'Cancelled'];
/**
 * The names double as keys of the form's fields, which is why they are kept as literal types. They
 * must match the keys that valuesOf returns.
 */
const NAMESERVERS = ['ns1', 'ns2', 'ns3', 'ns4'] as const;

/**
 * One resource for the whole module, so every domain dialog shares the same list of registrars.
 */
const registrars = createResource(() => connector.call('GET /whmcs-connector/registrars'));

/**
 * The hint under the registrar field: why the list failed to load, or else where it came from.
 */
function registrarNote(): string {
  const state = registrars.state.value;
  if (state.status === 'failed') {
    const reason = humanizeApiError(state.failure);
    return lang(
      `Could not load registrars from WHMCS (${reason}). Pick “Custom sysname…” to type the module name.`,
      `Imeshindwa kupakia wasajili (${reason}). Chagua “Jina lingine…” uandike jina la moduli.`,
    );
  }
  // Keyed by the source named in the reply. While nothing is loaded, or for a source not listed
  // here, the general wording below is used.
  const notes: Partial<Record<string, string>> = {
    api: lang('Loaded from WHMCS GetRegistrars.', 'Kutoka GetRegistrars ya WHMCS.'),
    catalog: lang(
      'Loaded from the WHMCS vexla-registrars.php catalog (active modules).',
      'Kutoka vexla-registrars.php ya WHMCS (moduli hai).',
    ),
    domains: lang(
      'From registrars already on domains. Install vexla-registrars.php in WHMCS for the full list.',
      'Wasajili wa vikoa vilivyopo. Weka vexla-registrars.php kwenye WHMCS upate wote.',
    ),
  };
  return (
    notes[registrars.data?.source ?? ''] ?? lang('Active registrar modules from WHMCS.', 'Wasajili hai kutoka WHMCS.')
  );
}

/**
 * The first and last choices do not depend on the reply, so clearing the registrar or typing a
 * module name works even while the list is missing. A registrar without a display name shows its
 * slug.
 */
const registrarOptions = () => [
  { value: '', label: lang('— None —', '— Hakuna —') },
  ...(registrars.data?.registrars ?? []).map(({ slug, displayName }) => ({ value: slug, label: displayName || slug })),
  { value: CUSTOM, label: lang('Custom sysname…', 'Jina lingine…') },
];

/**
 * Gives each field a value even for an empty record, so valuesOf({}) is a valid blank form. Any
 * new field has to be added here, or neither the form nor the comparison on saving will know it.
 */
function valuesOf({ registrar = '', status = '', notes = '', nameservers = [], ...domain }: Partial<HostingDomain>) {
  // Fewer than four names are filled up with empty strings and further ones are ignored: two names
  // leave ns3 and ns4 empty.
  const [ns1 = '', ns2 = '', ns3 = '', ns4 = ''] = nameservers;
  return {
    registrar,
    status,
    notes,
    ns1,
    ns2,
    ns3,
    ns4,
    expiryDate: realDay(domain.expirydate),
    nextDueDate: realDay(domain.nextduedate),
    recurringAmount: numberOrNull(domain.recurringamount),
    registrationPeriod: numberOrNull(domain.regperiod),
    paymentMethod: domain.paymentmethod ?? '',
    dnsManagement: isOn(domain.dnsmanagement),
    emailForwarding: isOn(domain.emailforwarding),
    idProtection: isOn(domain.idprotection),
    doNotRenew: isOn(domain.donotrenew),
  };
}

function DomainForm({ domainId, initial }: { domainId: string; initial: ReturnType<typeof valuesOf> }) {
  // Reads the domain anew, so that a save can be compared with what WHMCS holds and not only with
  // what the dialog opened with.
  const readValues = async () =>
    mapResult(
      await connector.call('GET /whmcs-connector/domains/:domainId', { params: { domainId } }),
      ({ domain = {} }) => valuesOf(domain),
    );
  // sysname exists in the form alone. It is added to the initial and to the stored values alike,
  // so that both have the shape of the form.
  const form = useForm({
    initial: { ...initial, sysname: '' },
    record: editedSettings(readValues, initial, (stored) => ({ ...stored, sysname: '' })),
    submit({ sysname, registrar, ...values }, stored) {
      // Replaces the CUSTOM choice by the typed module name, so that the marker itself is never
      // sent: CUSTOM with " abc " becomes registrar "abc". sysname was taken out above and stays
      // out of the body.
      const typed = { ...values, registrar: registrar === CUSTOM ? sysname.trim() : registrar };
      const body = changedFields<typeof initial>(stored, typed);
      // With no difference from the stored record there is nothing to post. What differs from the
      // opening values is handed on, along with a result shaped like a reply that has the domain's
      // id.
      if (isEmpty(body)) return unlessStored({ whmcsDomainId: domainId }, changedFields(initial, typed));
      return worded(
        connector.call('POST /whmcs-connector/domains/:domainId/details', {
          params: { domainId },
          body,
          updates: true,
        }),
        lang('Failed to save domain', 'Imeshindwa kuhifadhi kikoa'),
      );
    },
    // The list of fields defaults to empty, as join would throw on undefined.
    onSaved: ({ whmcsDomainId: id, updatedFields = [] }) =>
      tell(
        `${lang(`Domain #${id} updated in WHMCS`, `Kikoa #${id} kimesasishwa WHMCS`)} (${updatedFields.join(', ')}).`,
      ),
  });
  // Needs the same extra sysname as the form's initial values.
  useStored(form, { ...initial, sysname: '' });
  // The fields are read during rendering: the module name input appears only while CUSTOM is
  // chosen, and is required only then.
  const { fields } = form;
  return (
    <Form form={form} columns={2}>
      <ReportedSelect
        field={fields.registrar}
        label={lang('Registrar', 'Msajili')}
        options={registrarOptions()}
        hint={registrarNote()}
      />
      {fields.registrar.value === CUSTOM && (
        <TextField field={fields.sysname} label={lang('Module name', 'Jina la moduli')} required />
      )}
      <ReportedSelect
        field={fields.status}
        label={WORDS.status()}
        options={STATUSES.map((value) => ({ value, label: statusLook(value).label }))}
      />
      <DateField field={fields.expiryDate} label={lang('Expiry date', 'Tarehe ya kuisha')} />
      <DateField field={fields.nextDueDate} label={nextDueLabel()} />
      <NumberField field={fields.recurringAmount} label={recurringLabel()} nullable min={0} />
      <NumberField
        field={fields.registrationPeriod}
        label={lang('Registration Period (years)', 'Muda wa Usajili (miaka)')}
        nullable
        whole
        min={1}
      />
      <ReportedSelect field={fields.paymentMethod} label={gatewayLabel()} options={gatewayOptions()} />
      <FieldSet
        legend={lang('Nameservers', 'Seva za majina')}
        description={lang(
          'Saving nameserver changes pushes them to the registrar (WHMCS updatens).',
          'Mabadiliko ya seva za majina yanatumwa kwa msajili (WHMCS updatens).',
        )}
      >
        {NAMESERVERS.map((key) => (
          <TextField key={key} field={fields[key]} label={key.toUpperCase()} />
        ))}
      </FieldSet>
      {domainAddons.values.map((key) => (
        <SwitchField key={key} field={fields[key]} label={domainAddons.label(key)} />
      ))}
      <SwitchField field={fields.doNotRenew} label={lang('Do not renew', 'Usihuishe')} />
      <TextAreaField field={fields.notes} label={WORDS.notes()} rows={2} wide />
    </Form>
  );
}

function DomainDialog({ domainId }: { domainId: string }) {
  const reply = connector.useResource('GET /whmcs-connector/domains/:domainId', { params: { domainId } });
  // Before the reply arrives this holds blank values, but no form shows them, because Loaded is
  // given a function that creates the form.
  const initial = valuesOf(reply.data?.domain ?? {});
  // The menu sits outside the form, so its commands could leave typed values behind. Using
  // formsLetGo as the form's key makes a new DomainForm with the current initial values each time
  // it changes.
  return (
    <Dialog
      size="large"
      title={`${domainLabel()} #${domainId}`}
      description={reply.data?.domain?.domainname}
      actions={<Menu size="small" actions={domainActions(domainId)} />}
    >
      <Loaded
        resource={reply}
        failed={lang(`Could not load domain #${domainId}`, `Imeshindwa kupakia kikoa #${domainId}`)}
      >
        {() => <DomainForm key={formsLetGo.value} domainId={domainId} initial={initial} />}
      </Loaded>
    </Dialog>
  );
}

/**
 * Takes the id as a string, since it goes into the request path and the title unchanged.
 */
export const openDomainModal = (domainId: string) => openDialog(() => <DomainDialog domainId={domainId} />);
