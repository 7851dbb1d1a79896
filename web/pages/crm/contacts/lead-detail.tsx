/*
 * Shows one lead in a drawer, from which it can be edited, moved to another stage, converted,
 * printed or moved to the trash. showLead takes only an id and finds the record in the shared
 * leads resource; describeLead turns that record into the drawer's heading, actions and tab, and
 * LeadFacts fills the tab. Changes to the lead's fields reach the server in two ways: the stage
 * picker sends the status alone, while the edit form sends its whole set of values.
 */
import { calendarDay } from '#contract/calendar-day.ts';
import type { LeadStatus } from '#contract/crm/lead.ts';
import type { ListedLead } from '#contract/crm/people-requests.ts';
import { currencyCode } from '#contract/money.ts';
import { formatPhone } from '#contract/phone-number.ts';
import { memberDisplayName } from '#contract/team/team-member.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { crmData } from '#features/crm-data.ts';
import { CurrencyField } from '#features/currency/currency-field.tsx';
import { memberOption, teamMembers } from '#features/team/team-members.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { Facts } from '#ui/display/facts.tsx';
import { partOf } from '#ui/feedback/loaded.tsx';
import { DateField } from '#ui/form/date-field.tsx';
import { editedRecord } from '#ui/form/edited-record.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { FieldSet } from '#ui/form/form-layout.tsx';
import { MoneyField, NumberField } from '#ui/form/number-field.tsx';
import { PickerField } from '#ui/form/picker-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { RecordDrawer, type RecordLook } from '#ui/overlay/record-drawer.tsx';
import { leadStages } from '#widgets/lead-stages.ts';
import { CRM_WORDS } from '../crm-words.ts';
import { leads, sources } from '../records.ts';
import { printLead } from './lead-profile.ts';
import { convertLeadToOpportunity, deleteLead, openCrm360 } from './people-actions.ts';
import { nameProblem, PersonInputs } from './person-fields.tsx';

/**
 * These are functions so that the wording is chosen when a label is drawn, not once when the
 * module loads. The edit form and the facts share them, which keeps their terms the same.
 */
const LABELS = {
  value: () => lang('Expected value', 'Thamani inayotarajiwa'),
  probability: () => lang('Probability', 'Uwezekano'),
  owner: () => lang('Assigned to', 'Anayemfuatilia'),
};

/**
 * Gives each text input a string to work with. The two numbers use null for "not filled in"
 * instead, so an expected value or probability of 0 stays a real 0. The same function is handed to
 * editedRecord, so a record is compared with the form in the form's own shape.
 */
function valuesOf(lead: ListedLead) {
  return {
    fullName: lead.fullName ?? '',
    companyName: lead.companyName ?? '',
    phoneNumber: lead.phoneNumber ?? '',
    emailAddress: lead.emailAddress ?? '',
    source: lead.source || '',
    status: lead.status,
    address: lead.address ?? '',
    city: lead.city ?? '',
    expectedValue: lead.expectedValue ?? null,
    currencyCode: currencyCode(lead.currencyCode),
    probability: lead.probability ?? null,
    assignedToUserId: lead.assignedToUserId ?? '',
    nextFollowUpAt: calendarDay(lead.nextFollowUpAt),
    notes: lead.notes ?? '',
  };
}

/**
 * An amount means something only with its currency, which is why the two are named under together:
 * 5000 taken from one state of the record beside a currency taken from another would be a
 * different sum.
 */
function editLead(lead: ListedLead) {
  return openFormDialog({
    title: lang('Edit lead', 'Hariri mtarajiwa'),
    size: 'large',
    initial: valuesOf(lead),
    record: editedRecord(leads, 'leadId', lead, valuesOf, { together: ['expectedValue', 'currencyCode'] }),
    validate: nameProblem,
    // The lead is passed as params for the leadId in the path; the body holds the form values
    // alone.
    submit: (body) => crmData.call('PUT /crm/leads/:leadId', { params: lead, body }),
    success: lang('Lead updated', 'Mtarajiwa amesasishwa'),
    // The money field takes its currency from the form and not from the saved lead, so it follows
    // a new choice in the currency field before anything is saved.
    body: ({ fields }) => (
      <>
        <PersonInputs isLead fields={fields} />
        <TextField field={fields.address} label={WORDS.address()} />
        <TextField field={fields.city} label={lang('City', 'Mji')} />
        <FieldSet legend={lang('Commercial overview', 'Muhtasari wa biashara')} columns={3}>
          <MoneyField
            nullable
            field={fields.expectedValue}
            currency={fields.currencyCode.value}
            label={LABELS.value()}
          />
          <CurrencyField field={fields.currencyCode} label={WORDS.currency()} />
          <NumberField nullable min={0} max={100} field={fields.probability} label={`${LABELS.probability()} (%)`} />
          <PickerField
            field={fields.assignedToUserId}
            label={LABELS.owner()}
            options={teamMembers.data?.map(memberOption)}
            madeFrom={teamMembers}
            ofPeople
          />
          <DateField field={fields.nextFollowUpAt} label={CRM_WORDS.followUp()} />
        </FieldSet>
        <TextAreaField wide field={fields.notes} label={WORDS.notes()} />
      </>
    ),
  });
}

/**
 * Puts only the status in the body, so choosing a stage does not send older copies of the other
 * fields along with it. No success text is given, and the result tells whether the request went
 * through.
 */
function updateLeadStage(lead: ListedLead, status: LeadStatus): Promise<boolean> {
  return runRequest({
    request: () => crmData.call('PUT /crm/leads/:leadId', { params: lead, body: { status } }),
    failure: lang('Failed to update stage.', 'Imeshindwa kubadilisha hatua.'),
  });
}

/**
 * The comparisons with null cover undefined as well but let zero through: a probability of 0 reads
 * '0%', while a missing one is left blank.
 */
function LeadFacts({ lead }: { lead: ListedLead }) {
  const { expectedValue, probability, assignedToUserId } = lead;
  // If the team members are not loaded, or none has this id, the owner stays blank here; the
  // printed profile shows the raw id in that case.
  const owner = assignedToUserId ? teamMembers.data?.find(({ userId }) => userId === assignedToUserId) : undefined;
  return (
    <>
      <SelectField
        label={CRM_WORDS.stage()}
        options={leadStages.options()}
        value={lead.status}
        onChange={(status: LeadStatus) => void updateLeadStage(lead, status)}
      />
      <Facts
        facts={[
          { label: WORDS.phone(), value: formatPhone(lead.phoneNumber) },
          { label: WORDS.email(), value: lead.emailAddress },
          { label: CRM_WORDS.source(), value: sources.label(lead.source) },
          { label: LABELS.value(), value: expectedValue == null ? '' : formatMoney(expectedValue, lead.currencyCode) },
          { label: LABELS.probability(), value: probability == null ? '' : `${probability}%` },
          { label: LABELS.owner(), value: owner && memberDisplayName(owner) },
          { label: CRM_WORDS.followUp(), value: formatCalendarDate(lead.nextFollowUpAt) },
          { label: WORDS.address(), value: [lead.address, lead.city].filter(Boolean).join(', ') },
          { label: lang('Lead number', 'Namba ya mtarajiwa'), value: lead.leadNumber },
          { label: WORDS.notes(), value: lead.notes, wide: true },
        ]}
      />
    </>
  );
}

/**
 * Receives close because some actions have to end the drawer themselves. Edit and print leave it
 * open, so the user returns to the same lead afterwards.
 */
function describeLead(lead: ListedLead, close: () => void): RecordLook {
  const { leadId, fullName, companyName } = lead;
  // The drawer is closed first, so that the history does not open on top of it.
  function showHistory() {
    close();
    return openCrm360('lead', leadId);
  }
  return {
    name: fullName || '—',
    description: companyName,
    actions: [
      { label: WORDS.edit(), run: () => void editLead(lead) },
      {
        label: lang('Convert to Opportunity', 'Geuza kuwa Mkataba'),
        // Waits for the result and closes only if it is truthy; otherwise the lead stays in view
        // for another try. The trash action follows the same pattern.
        run: async () => (await convertLeadToOpportunity(leadId, fullName, companyName)) && close(),
      },
      { label: lang('History', 'Historia'), run: showHistory },
      { label: WORDS.print(), run: () => printLead(lead) },
      { label: CRM_WORDS.toTrash(), danger: true, run: async () => (await deleteLead(leadId)) && close() },
    ],
    tabs: [{ id: 'overview', label: WORDS.overview(), content: <LeadFacts lead={lead} /> }],
  };
}

/**
 * The drawer is given a way to find the lead by id in the leads resource, not a copy of the
 * record. When the list holds no such id, the missing text stands in for the details.
 */
export function showLead(leadId: string): Promise<void> {
  return openDialog((close) => (
    <RecordDrawer
      id="leadDetailModal"
      size="medium"
      source={partOf(leads, (all) => all.find((lead) => lead.leadId === leadId))}
      kind={CRM_WORDS.lead()}
      missing={lang('This lead was not found.', 'Mtarajiwa huyu hakupatikana.')}
      describe={(lead) => describeLead(lead, () => close())}
    />
  ));
}
