/*
 * Lets a form choose a client, a case, a party or a service type from the firm's loaded lists. A
 * small function turns a row into an option, and where a record can be created, the same function
 * turns the new record into the option to pick. Creation goes through a quick-create form that
 * posts to the firm's endpoints. The props a form passes are spread last, so they win over the
 * defaults set here.
 */
import { useMemo } from 'preact/hooks';
import { writeClientNotes } from '#contract/attorneys/client-notes.ts';
import { type FirmClient, type Party, SERVICE_CATEGORIES, type ServiceType } from '#contract/attorneys/firm.ts';
import type { Matter } from '#contract/attorneys/matter.ts';
import { lang } from '#core/language.ts';
import { WORDS } from '#ui/common-words.ts';
import type { Field } from '#ui/form/field.ts';
import { quickCreate } from '#ui/form/options/quick-create.tsx';
import { PickerField } from '#ui/form/picker-field.tsx';
import { clients, firm, matters, matterStatuses, parties, serviceTypes } from '../firm-data.ts';
import { textsToSend } from '../form-values.ts';
import { shownName } from '../labels/human-label.ts';
import { caseStatusTerms } from '../labels/own-terms.ts';
import { caseLabel, clientName, partyName } from '../labels/record-names.ts';
import { entityKinds, serviceCategories } from '../labels/terms.ts';
import { type FirmPickerProps, useRows } from './picker-source.ts';

const clientOption = (client: FirmClient) => ({ value: client.clientId, label: clientName(client), sub: client.phone });

/**
 * Built anew at each render of the picker, so its words are looked up in the language of that
 * moment.
 */
const createClient = () =>
  quickCreate({
    title: lang('New customer', 'Mteja mpya'),
    fields: [
      { name: 'displayName', label: lang('Customer name', 'Jina la mteja'), required: true },
      {
        name: 'clientKind',
        label: lang('Kind', 'Aina'),
        type: 'select',
        required: true,
        options: entityKinds.options(),
      },
      { name: 'phone', label: WORDS.phone(), type: 'tel' },
      { name: 'email', label: WORDS.email(), type: 'email' },
      { name: 'tin', label: 'TIN', placeholder: lang('TRA Tax Identification Number', 'Namba ya Mlipakodi ya TRA') },
      { name: 'address', label: WORDS.address(), placeholder: lang('Street address', 'Anwani ya mtaa') },
    ],
    // The tax number and the address have no place of their own in the request: writeClientNotes
    // packs them into the notes. Any kind but 'org' is sent as 'person'.
    endpoint: ({ displayName, clientKind, phone, email, tin, address }) =>
      firm.call('POST /attorneys/clients', {
        body: {
          displayName,
          clientKind: clientKind === 'org' ? 'org' : 'person',
          ...textsToSend({ phone, email, notes: writeClientNotes({ tin, address, others: [] }) }),
        },
        updates: false,
      }),
    pick: clientOption,
  });

export function ClientPicker(props: FirmPickerProps) {
  return (
    <PickerField
      {...useRows(clients, clientOption)}
      ofPeople
      placeholder={lang('Search or create customer…', 'Tafuta au unda mteja…')}
      create={createClient()}
      {...props}
    />
  );
}

/**
 * Carries the whole case beside the option's own fields, so MatterPicker can filter by client and
 * hand the record to onSelect without looking it up again.
 */
const matterOption = (matter: Matter) => ({
  value: matter.matterId,
  label: caseLabel(matter),
  // Before the firm's own words have come, its statuses are mere keys.
  sub: matterStatuses.data && caseStatusTerms.label(matter.status),
  matter,
});

interface MatterPickerProps extends FirmPickerProps {
  /** Leaves out the cases of any other client, and keeps those without one. */
  clientId?: string;
  /**
   * Gets the whole case, where onChange gets only the field's value.
   */
  onSelect?: (matter: Matter) => void;
}

export function MatterPicker({ clientId, onSelect, ...props }: MatterPickerProps) {
  // The statuses go in as `words` because matterOption reads them. Without them, options made
  // before the statuses came would keep an empty second line until the cases themselves loaded
  // again.
  const { options, madeFrom } = useRows(matters, matterOption, matterStatuses.data);
  // A separate memo, so a change of client filters the options already made instead of making them
  // anew. With client 'a', a case of 'a' and a case without a client stay and one of 'b' goes.
  // Before the list has loaded, the result stays undefined and not an empty list.
  const offered = useMemo(
    () => (clientId ? options?.filter(({ matter }) => !matter.clientId || matter.clientId === clientId) : options),
    [options, clientId],
  );
  return (
    <PickerField
      options={offered}
      madeFrom={madeFrom}
      ofPeople
      placeholder={lang('Search case (optional)…', 'Tafuta shauri (si lazima)…')}
      onSelect={({ matter }) => onSelect?.(matter)}
      {...props}
    />
  );
}

const partyOption = (party: Party) => ({ value: party.partyId, label: partyName(party), sub: party.phone });

const createParty = () =>
  quickCreate({
    title: lang('New party', 'Mhusika mpya'),
    fields: [
      { name: 'name', label: WORDS.name(), required: true },
      { name: 'phone', label: WORDS.phone(), type: 'tel' },
      { name: 'tin', label: 'TIN' },
    ],
    // The form asks for no kind, so a party made here is a person. The phone and the tax number go
    // through textsToSend, as the optional texts of a new client do.
    endpoint: ({ name, phone, tin }) =>
      firm.call('POST /attorneys/parties', { body: { name, kind: 'person', ...textsToSend({ phone, tin }) } }),
    pick: partyOption,
  });

/** With a `nameField`, a name typed without a pick stays there. */
export function PartyPicker(props: FirmPickerProps & { nameField?: Field<string> }) {
  // The name field switches two things at once: with it, free text is allowed and the people mode
  // is off; without it, the reverse.
  return (
    <PickerField
      {...useRows(parties, partyOption)}
      ofPeople={!props.nameField}
      placeholder={lang('Search or create party…', 'Tafuta au unda mhusika…')}
      create={createParty()}
      allowFreeText={Boolean(props.nameField)}
      {...props}
    />
  );
}

const serviceOption = ({ serviceTypeId, name, category }: ServiceType) => ({
  value: serviceTypeId,
  label: shownName(name),
  sub: serviceCategories.label(category),
});

/**
 * The category starts as 'other', so this required field is already filled when the form opens and
 * a name is enough to submit.
 */
const createServiceType = () =>
  quickCreate({
    title: lang('New service type', 'Aina mpya ya huduma'),
    fields: [
      { name: 'name', label: WORDS.name(), required: true },
      {
        name: 'category',
        label: WORDS.category(),
        type: 'select',
        required: true,
        value: 'other',
        options: SERVICE_CATEGORIES.map((value) => ({ value, label: serviceCategories.label(value) })),
      },
    ],
    // The form gives the category as a plain string. Looking it up in SERVICE_CATEGORIES narrows
    // it to a known one, and a value outside that list is sent as undefined.
    endpoint: ({ name, category }) =>
      firm.call('POST /attorneys/service-types', {
        body: { name, category: SERVICE_CATEGORIES.find((known) => known === category) },
        updates: false,
      }),
    pick: serviceOption,
  });

export function ServiceTypePicker(props: FirmPickerProps) {
  return (
    <PickerField
      {...useRows(serviceTypes, serviceOption)}
      placeholder={lang('Search or create service type…', 'Tafuta au unda aina ya huduma…')}
      create={createServiceType()}
      {...props}
    />
  );
}
