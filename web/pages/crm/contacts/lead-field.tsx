/*
 * Offers the CRM leads in a picker whose form value is the lead's id. Each option carries its
 * whole lead along, so onPick can hand the caller the full record without a second lookup.
 */
import type { ListedLead } from '#contract/crm/people-requests.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import type { Field } from '#ui/form/field.ts';
import { PickerField } from '#ui/form/picker-field.tsx';
import { CRM_WORDS } from '../crm-words.ts';
import { leads } from '../records.ts';

/**
 * A lead without a name but with the company 'Duka' is labelled '— (Duka)'; without a company the
 * name stands alone.
 */
function leadOption(lead: ListedLead) {
  const name = lead.fullName || '—';
  return {
    value: lead.leadId,
    label: lead.companyName ? `${name} (${lead.companyName})` : name,
    sub: dotted(lead.phoneNumber, lead.emailAddress),
    lead,
  };
}

export function LeadField({
  field,
  required,
  onPick,
}: {
  field: Field<string>;
  required?: boolean;
  onPick?: (lead: ListedLead) => void;
}) {
  return (
    <PickerField
      wide
      field={field}
      required={required}
      label={CRM_WORDS.lead()}
      limit={20}
      options={leads.data?.map(leadOption)}
      madeFrom={leads}
      ofPeople
      noMatch={lang('No results', 'Hakuna matokeo')}
      onSelect={({ lead }) => onPick?.(lead)}
    />
  );
}
