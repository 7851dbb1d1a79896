/*
 * Opens the dialogs that create a group, edit one and add a member to one. For the first two,
 * groupValues turns a group into form values, GroupFields draws them and groupInput turns them
 * into the request body. Adding a member needs only a client, so it has a small form of its own.
 * All three send through lendingData and word their failures with errorAndReason.
 */
import { calendarDay, today } from '#contract/calendar-day.ts';
import type { GroupInput } from '#contract/microfinance/clients/client-requests.ts';
import type { Group } from '#contract/microfinance/clients/client.ts';
import { lang } from '#core/language.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { clearableTexts, textsOf } from '#features/microfinance/form-values.ts';
import { frequencies } from '#features/microfinance/terms.ts';
import { WORDS } from '#ui/common-words.ts';
import { DateField } from '#ui/form/date-field.tsx';
import { editedRecord } from '#ui/form/edited-record.ts';
import type { Fields } from '#ui/form/field.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { withEditReason } from '../ask-reason.tsx';
import { newClientOption } from '../clients/client-form.tsx';
import { errorAndReason, lendingData } from '../lending-data.ts';
import { ClientField, StaffField } from '../pickers/record-pickers.tsx';
import { groupRoles, meetingDays, OFFICES } from './group-terms.ts';

/**
 * Accepts a partial group because a new one starts with little more than a name. A missing
 * frequency or day becomes `weekly` or `monday`, but `??` replaces only null and undefined, so an
 * empty string would stay empty. editGroup uses it both for the first values and for the record
 * that is read again, which keeps the two in one shape.
 */
function groupValues(group: Partial<Group>) {
  return {
    ...textsOf([...OFFICES, 'groupName', 'meetingLocation', 'loanOfficerUserId'], group),
    formationDate: calendarDay(group.formationDate),
    meetingFrequency: group.meetingFrequency ?? 'weekly',
    meetingDay: group.meetingDay ?? 'monday',
  };
}

/**
 * Derived from groupValues, so a field added there is at once known to GroupFields and groupInput.
 */
type GroupValues = ReturnType<typeof groupValues>;

/**
 * The offices are spread last so that the result of clearableTexts replaces the plain texts in
 * values. In the other order the plain texts would win, and an emptied office would be sent as it
 * stands in the form.
 */
const groupInput = (values: GroupValues): GroupInput => ({ ...values, ...clearableTexts(OFFICES, values) });

/**
 * Serves both the new and the edit form, so a rule changed here changes both. The chairperson and
 * the secretary must be chosen, while the treasurer may stay empty, and the day of formation can't
 * be later than today.
 */
function GroupFields({ fields }: { fields: Fields<GroupValues> }) {
  return (
    <>
      <TextField label={lang('Group name', 'Jina la kikundi')} required field={fields.groupName} />
      <DateField label={lang('Formed on', 'Kiliundwa')} max={today()} field={fields.formationDate} />
      <SelectField label={lang('Meets', 'Hukutana')} options={frequencies.options()} field={fields.meetingFrequency} />
      <SelectField<string>
        label={lang('Meeting day', 'Siku ya kukutana')}
        options={meetingDays.options()}
        field={fields.meetingDay}
      />
      <TextField label={lang('Meets at', 'Mahali')} wide field={fields.meetingLocation} />
      <ClientField
        label={groupRoles.label('chairperson')}
        required
        create={newClientOption}
        field={fields.chairpersonClientId}
      />
      <ClientField
        label={groupRoles.label('secretary')}
        required
        create={newClientOption}
        field={fields.secretaryClientId}
      />
      <ClientField label={groupRoles.label('treasurer')} create={newClientOption} field={fields.treasurerClientId} />
      <StaffField field={fields.loanOfficerUserId} />
    </>
  );
}

/**
 * An opener may hand in a name to start with. The date starts as today and the loan officer as the
 * acting user, and both can be changed in the form. The result may be undefined, so a caller must
 * be ready to go on without a group.
 */
export function newGroup(groupName = ''): Promise<Group | undefined> {
  return openFormDialog({
    title: lang('New group', 'Kikundi kipya'),
    submitLabel: lang('Save Group', 'Hifadhi Kikundi'),
    initial: groupValues({ groupName, formationDate: today(), loanOfficerUserId: actingUserId() }),
    submit: (values) => lendingData.call('POST /mf/groups', { body: groupInput(values) }),
    success: lang('Group saved!', 'Kikundi kimehifadhiwa!'),
    failure: errorAndReason(),
    body: ({ fields }) => <GroupFields fields={fields} />,
  });
}

export function editGroup(group: Group) {
  // The id addresses the requests; the number serves only to name the group when the reason for
  // the edit is asked.
  const { groupId, groupNumber } = group;
  return openFormDialog({
    title: lang('Edit Group', 'Hariri Kikundi'),
    submitLabel: lang('Update Group', 'Sasisha Kikundi'),
    initial: groupValues(group),
    record: editedRecord(
      () => lendingData.call('GET /mf/groups/:groupId', { params: { groupId }, bare: true }),
      'groupId',
      group,
      groupValues,
    ),
    submit: withEditReason(lang(`group ${groupNumber}`, `kikundi ${groupNumber}`), (values, editReason) =>
      lendingData.call('PUT /mf/groups/:groupId', {
        bare: true,
        params: { groupId },
        body: { ...groupInput(values), editReason },
      }),
    ),
    success: lang('Group updated!', 'Kikundi kimesasishwa!'),
    failure: errorAndReason(),
    body: ({ fields }) => <GroupFields fields={fields} />,
  });
}

export function addMember({ groupId, groupName }: Group) {
  return openFormDialog({
    title: lang('Add member', 'Ongeza mwanachama'),
    description: groupName,
    size: 'small',
    submitLabel: WORDS.add(),
    initial: { clientId: '' },
    // The form's values are the body as they stand, so a field added to `initial` would be sent
    // too.
    submit: (body) => lendingData.call('POST /mf/groups/:groupId/members', { bare: true, params: { groupId }, body }),
    success: lang('Member added!', 'Mwanachama ameongezwa!'),
    failure: errorAndReason(),
    // Here `required` is given a sentence in place of plain true, to word the demand for this
    // field.
    body: ({ fields }) => (
      <ClientField
        required={lang('Please select a client', 'Tafadhali chagua mteja')}
        create={newClientOption}
        field={fields.clientId}
      />
    ),
  });
}
