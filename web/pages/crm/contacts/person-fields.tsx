/*
 * Draws the inputs for a person's details, for leads and contacts alike; isLead adds the source
 * and stage selects. The values live in the fields passed in, so the component keeps no state of
 * its own. The name check stands apart and is not run by the inputs.
 */
import type { LeadStatus } from '#contract/crm/lead.ts';
import { lang } from '#core/language.ts';
import { WORDS } from '#ui/common-words.ts';
import type { Fields } from '#ui/form/field.ts';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { leadStages } from '#widgets/lead-stages.ts';
import { CRM_WORDS } from '../crm-words.ts';
import { sources } from '../records.ts';

export type PersonValues = Record<'fullName' | 'companyName' | 'phoneNumber' | 'emailAddress' | 'source', string> & {
  status: LeadStatus;
};

/**
 * These are the values of the select; the text shown for each comes from sources.label.
 */
const OFFERED_SOURCES = ['Referral', 'Walk-in', 'Phone call', 'Website', 'Social media', 'Event', 'whatsapp'];

/**
 * Answers false when the name is fine and the message when it is not. A name made only of spaces
 * counts as missing.
 */
export const nameProblem = ({ fullName }: PersonValues) =>
  !fullName.trim() && lang('Name is required.', 'Jina linahitajika.');

export function PersonInputs({
  fields,
  isLead,
  neededMark = '',
}: {
  fields: Fields<PersonValues>;
  isLead: boolean;
  neededMark?: string;
}) {
  // An empty choice comes first. The current source is added last so that one outside the offered
  // list, say "Expo", can still be shown, while the Set keeps "Event" from appearing twice.
  const sourceOptions = [...new Set(['', ...OFFERED_SOURCES, fields.source.value])].map((value) => ({
    value,
    label: sources.label(value),
  }));
  // The name carries the mark for both kinds, company and phone only for a lead. The mark changes
  // the label and checks nothing.
  const leadMark = isLead ? neededMark : '';
  return (
    <>
      <TextField id="lead_name" field={fields.fullName} label={lang('Full name', 'Jina kamili') + neededMark} />
      <TextField id="lead_company" field={fields.companyName} label={CRM_WORDS.company() + leadMark} />
      <TextField
        id="lead_phone"
        type="tel"
        field={fields.phoneNumber}
        label={WORDS.phone() + leadMark}
        placeholder="0712 345 678"
      />
      <TextField id="lead_email" field={fields.emailAddress} label={WORDS.email()} />
      {isLead && (
        <SelectField id="lead_source" field={fields.source} label={CRM_WORDS.source()} options={sourceOptions} />
      )}
      {isLead && (
        <SelectField id="lead_stage" field={fields.status} label={CRM_WORDS.stage()} options={leadStages.options()} />
      )}
    </>
  );
}
