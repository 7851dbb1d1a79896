/*
 * Draws the domain part of the order form and changes its fields with the chosen domain type. A
 * renewal picks from the client's own domains, which needs a client first; the other types take a
 * typed name, with an availability check on request. The fields belong to the order draft passed
 * in, so the only state kept here is the name last checked. Nothing here clears a field that drops
 * out of view.
 */
import { useSignal } from '@preact/signals';
import { hasStatus } from '#contract/hosting/billing.ts';
import type { HostingDomain } from '#contract/hosting/records.ts';
import { lang } from '#core/language.ts';
import { humanizeApiError } from '#features/hosting-billing/api-error.ts';
import { Button } from '#ui/actions/button.tsx';
import { Text } from '#ui/display/text.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import type { Field, Fields } from '#ui/form/field.ts';
import { FieldSet } from '#ui/form/form-layout.tsx';
import { NumberField } from '#ui/form/number-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { CheckboxField } from '#ui/form/tick-field.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { connector } from '../frame/connector.ts';
import { domainAddons, domainLabel } from '../frame/fields.tsx';
import { domainName, realDay } from '../frame/rules.ts';
import { type OrderDraft, takesAddons } from './order-draft.ts';

/**
 * The keys are the values stored in the draft's domainType, and DomainFields compares against them
 * by name. A renamed key must change there too.
 */
const domainTypes = vocabulary({
  register: ['Register a new domain', 'Sajili kikoa kipya'],
  transfer: ['Transfer it to us', 'Kihamishie kwetu'],
  renew: ['Renew one of the client’s', 'Huisha kikoa cha mteja'],
  adopt: ['Adopt an existing registration', 'Pokea usajili uliopo'],
  owndomain: ['The client’s own, kept elsewhere', 'Cha mteja, kinabaki kwingine'],
});

/**
 * Asks as soon as it is drawn, so the parent must draw it only after a click.
 */
function Availability({ domain }: { domain: string }) {
  const state = connector.useResource('GET /whmcs-connector/domain-availability', { query: { domain } }).state.value;
  if (state.status === 'loading') return <>{lang(`Checking ${domain}…`, `Inakagua ${domain}…`)}</>;
  if (state.status === 'failed')
    return (
      <Text tone="warning">
        {lang('Check failed', 'Imeshindwa kukagua')}: {humanizeApiError(state.failure)}
      </Text>
    );
  // Loading and failure have returned above, so the data is there. A taken name also shows the
  // status that came with the answer.
  return state.data.available ? (
    <Text tone="success">✓ {lang(`${domain} is available`, `${domain} kinapatikana`)}</Text>
  ) : (
    <Text tone="danger">
      ✗ {lang(`${domain} is taken`, `${domain} kimechukuliwa`)} ({state.data.status})
    </Text>
  );
}

function DomainName({ field }: { field: Field<string> }) {
  // An object rather than a plain string: each click makes a new one, and as the key below it
  // remounts Availability even when the name is the same.
  const checked = useSignal<{ name: string } | undefined>(undefined);
  const name = field.value.trim().toLowerCase();
  // Building this element sends nothing by itself. It is drawn only while the checked name equals
  // the field's, so editing the name hides an answer that was about the old one. Capitals and
  // outer spaces make no difference: " Duka.co.tz" still matches "duka.co.tz".
  const verdict = name.includes('.') ? (
    <Availability key={checked.value} domain={name} />
  ) : (
    <Text tone="warning">
      {lang('Enter a full domain like duka.co.tz first.', 'Andika kikoa kamili kama duka.co.tz kwanza.')}
    </Text>
  );
  return (
    <TextField
      field={field}
      label={lang('Domain name', 'Jina la kikoa')}
      hint={checked.value?.name === name && verdict}
      labelAction={
        <Button variant="link" size="small" onClick={() => (checked.value = { name })}>
          {lang('Check availability', 'Kagua upatikanaji')}
        </Button>
      }
    />
  );
}

/**
 * The id becomes text because the form field holds a string. Expiry and status are added only
 * where the record has them, so a label may be the bare name.
 */
function renewalOption(domain: HostingDomain) {
  const expiry = realDay(domain.expirydate);
  return {
    value: String(domain.id),
    label:
      domainName(domain) +
      (expiry && ` — ${lang('expires', 'kinaisha')} ${expiry}`) +
      (domain.status ? ` (${domain.status})` : ''),
  };
}

function RenewedDomain({ clientId, field }: { clientId: string; field: Field<string> }) {
  const client = connector.useResource('GET /whmcs-connector/clients/:clientId', { params: { clientId } });
  // Worked out before Loaded decides what to show, so it must cope with data that has not arrived.
  // Cancelled domains are left out, and a client with only those gets the "no domains"
  // placeholder.
  const options = (client.data?.domains ?? []).filter((domain) => !hasStatus(domain, 'cancelled')).map(renewalOption);
  return (
    <Loaded resource={client} failed={lang('Could not load domains', 'Imeshindwa kupakia vikoa')}>
      {() => (
        <SelectField
          field={field}
          required
          label={lang('Domain to renew', 'Kikoa cha kuhuisha')}
          options={options}
          placeholder={
            options.length > 0
              ? lang('— Pick a domain —', '— Chagua kikoa —')
              : lang('This client has no domains in WHMCS', 'Mteja huyu hana vikoa WHMCS')
          }
        />
      )}
    </Loaded>
  );
}

export function DomainFields({ fields }: { fields: Fields<OrderDraft> }) {
  const [type, clientId] = [fields.domainType.value, fields.clientId.value];
  // The domain list is requested per client, so without a client id there is nothing to ask for
  // and a hint stands in its place.
  const renewal = clientId ? (
    <RenewedDomain clientId={clientId} field={fields.renewedDomainId} />
  ) : (
    <Text>{lang('Pick a client first', 'Chagua mteja kwanza')}</Text>
  );
  // The years field is hidden for a domain kept elsewhere. For the rest, takesAddons decides both
  // whether the add-on boxes appear and whether the years are called a registration or a renewal
  // period.
  return (
    <FieldSet legend={domainLabel()}>
      <SelectField
        field={fields.domainType}
        label={lang('Domain type', 'Aina ya kikoa')}
        options={domainTypes.options()}
      />
      {type === 'renew' ? renewal : <DomainName field={fields.domainName} />}
      {type !== 'owndomain' && (
        <NumberField
          field={fields.years}
          whole
          min={1}
          max={10}
          label={
            takesAddons(type)
              ? lang('Registration Period (years)', 'Muda wa Usajili (miaka)')
              : lang('Renewal Period (years)', 'Muda wa Kuhuisha (miaka)')
          }
        />
      )}
      {type === 'transfer' && <TextField field={fields.eppCode} label={lang('EPP code', 'Namba ya EPP')} />}
      {takesAddons(type) &&
        domainAddons.values.map((key) => (
          <CheckboxField key={key} field={fields[key]} label={domainAddons.label(key)} />
        ))}
      {type === 'adopt' && (
        <CheckboxField
          field={fields.bundledWithHosting}
          label={lang('Free with hosting', 'Bure pamoja na hosting')}
          hint={lang(
            'The domain is recorded, then renewed at the registrar.',
            'Kikoa kinarekodiwa, kisha kinahuishwa kwa msajili.',
          )}
        />
      )}
    </FieldSet>
  );
}
