/*
 * Offers case statuses, proceeding types, party roles and activity kinds as pickers whose options
 * are read from the term helpers at each render. The first three also let a user add a term,
 * provided may() grants the matching write right. A new term is posted to the firm's endpoint and
 * comes back through termOption, with its key as the value. Form props are spread last and can
 * replace a default.
 */
import type { FirmTerm } from '#contract/attorneys/firm.ts';
import { lang } from '#core/language.ts';
import type { Field } from '#ui/form/field.ts';
import { quickCreate } from '#ui/form/options/quick-create.tsx';
import { PickerField } from '#ui/form/picker-field.tsx';
import { may } from '../access.ts';
import { firm } from '../firm-data.ts';
import { shownName } from '../labels/human-label.ts';
import { caseStatusTerms, partyRoleTerms, proceedingKindTerms } from '../labels/own-terms.ts';
import { activityKinds } from '../labels/terms.ts';
import type { FirmPickerProps } from './picker-source.ts';

/** With a `nameField`, a term typed without a pick stays there. */
type TermPickerProps = FirmPickerProps & { nameField?: Field<string> };

/**
 * Passed as the limit by the status and role pickers; the other two leave the limit to
 * PickerField.
 */
const MOST_TERMS = 60;

/**
 * The field holds the key, and the label is only what the user reads.
 */
const termOption = ({ key, label }: FirmTerm) => ({ value: key, label: shownName(label) });

/**
 * An address belongs here only if it takes a bare label, because createTerm sends the form's
 * values as the whole body.
 */
type TermAddress = 'POST /attorneys/proceeding-types' | 'POST /attorneys/party-roles';

const createTerm = (address: TermAddress, title: string, label: string) =>
  quickCreate({
    title,
    fields: [{ name: 'label', label, required: true }],
    endpoint: (body) => firm.call(address, { body }),
    pick: termOption,
  });

/**
 * Statuses need a form of their own, since they also say whether the case is over.
 */
const createStatus = () =>
  quickCreate({
    title: lang('New case status', 'Hali mpya ya shauri'),
    fields: [
      { name: 'label', label: lang('Status name', 'Jina la hali'), required: true },
      {
        name: 'closes',
        label: lang('Does this status end the case?', 'Je, hali hii inamaliza shauri?'),
        type: 'select',
        options: [
          { value: 'running', label: lang('No — the case is still running', 'Hapana — shauri bado linaendelea') },
          { value: 'ended', label: lang('Yes — the case has ended', 'Ndiyo — shauri limeisha') },
        ],
      },
    ],
    // Only 'ended' gives true. The question is not required, so a form sent with it blank makes a
    // status that does not close the case.
    endpoint: ({ label, closes }) =>
      firm.call('POST /attorneys/matter-statuses', { body: { label, closes: closes === 'ended' } }),
    pick: termOption,
  });

export function MatterStatusPicker(props: TermPickerProps) {
  // Without the right to write matters, create is undefined: the user can still pick a status but
  // not add one.
  return (
    <PickerField
      options={caseStatusTerms.options()}
      limit={MOST_TERMS}
      placeholder={lang('Search or add a status…', 'Tafuta au ongeza hali…')}
      create={may('matters.write') ? createStatus() : undefined}
      allowFreeText={Boolean(props.nameField)}
      {...props}
    />
  );
}

export function ProceedingKindPicker(props: FirmPickerProps) {
  const create = createTerm(
    'POST /attorneys/proceeding-types',
    lang('New proceeding type', 'Aina mpya ya kikao'),
    lang('Type name', 'Jina la aina'),
  );
  // The current key's label is looked up here and not left to the options. An empty value is
  // passed on as it is, without a lookup.
  return (
    <PickerField
      options={proceedingKindTerms.options()}
      valueLabel={props.field.value && proceedingKindTerms.label(props.field.value)}
      placeholder={lang('Search or add a proceeding type…', 'Tafuta au ongeza aina ya kikao…')}
      create={may('hearings.write') ? create : undefined}
      {...props}
    />
  );
}

export function PartyRolePicker(props: TermPickerProps) {
  const create = createTerm(
    'POST /attorneys/party-roles',
    lang('New party role', 'Nafasi mpya ya mhusika'),
    lang('Role name', 'Jina la nafasi'),
  );
  return (
    <PickerField
      options={partyRoleTerms.options()}
      limit={MOST_TERMS}
      placeholder={lang('Search or add a role…', 'Tafuta au ongeza nafasi…')}
      create={may('parties.write') ? create : undefined}
      allowFreeText={Boolean(props.nameField)}
      {...props}
    />
  );
}

/** @public */
export function ActivityKindPicker(props: FirmPickerProps) {
  // The value serves as its own label, so a kind that is not among the options still reads as it
  // is held.
  return (
    <PickerField
      options={activityKinds.options()}
      valueLabel={props.field.value}
      placeholder={lang('Search activity type…', 'Tafuta aina ya shughuli…')}
      {...props}
    />
  );
}
