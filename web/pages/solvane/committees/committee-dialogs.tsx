/*
 * Opens the two forms that build up an event's committees: one adds a committee, the other adds a
 * member to a given committee. Each trims what was typed and posts it under the event's params.
 * The member form accepts either a listed guest or a free name, and keeps the phone field in step
 * with that choice.
 */
import { typedPhone } from '#contract/phone-number.ts';
import type { Committee } from '#contract/solvane/organisers.ts';
import { lang } from '#core/language.ts';
import { WORDS } from '#ui/common-words.ts';
import { createFillIn } from '#ui/form/fill-in.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { PickerField } from '#ui/form/picker-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { CheckboxField } from '#ui/form/tick-field.tsx';
import { eventData, signed, withWorkspace, type Workspace } from '../event-data.ts';
import { useGuestOptions } from '../payments/payment-fields.tsx';
import { EVENT_WORDS } from '../words.ts';
import { committeeKinds, positions } from './roles.ts';

export const showAddCommittee = withWorkspace(({ params }) =>
  openFormDialog<Omit<Committee, 'id'>, unknown>({
    title: lang('Add committee', 'Ongeza kamati'),
    size: 'small',
    initial: { name: '', kind: 'kamati' },
    // Only the name is free text and needs trimming; the kind comes from a fixed list and starts
    // as 'kamati'.
    submit: ({ name, kind }) =>
      eventData.call('POST /solvane/events/:eventId/committees', { params, body: signed({ name: name.trim(), kind }) }),
    success: EVENT_WORDS.saved(),
    body: ({ fields }) => (
      <>
        <TextField
          id="cName"
          field={fields.name}
          label={WORDS.name()}
          placeholder={lang('e.g. Food committee', 'mf. Kamati ya Chakula')}
          required={lang('Enter a committee name', 'Andika jina la kamati')}
        />
        <SelectField id="cKind" field={fields.kind} label={WORDS.type()} options={committeeKinds.options()} />
      </>
    ),
  }),
);

/**
 * The leader box starts ticked for a committee of kind 'viongozi' and unticked for others, but it
 * stays editable, and the value sent is that of the box.
 */
export function showAddCommitteeMember({ params, guests }: Workspace, committee: Committee): void {
  // Made once for each opening of the dialog and used by both picker handlers below, so clearing
  // and filling the phone go through the same fill-in.
  const fillPhone = createFillIn<string>({ overTyped: true });
  void openFormDialog({
    title: lang('Add member', 'Ongeza mjumbe'),
    description: committee.name,
    initial: {
      guestId: '',
      fullName: '',
      phone: '',
      position: '',
      roleTitle: '',
      subRole: '',
      isEventLeader: committee.kind === 'viongozi',
    },
    // The name is what must be present, since a typed name leaves no guest id. The message is
    // still filed under guestId, because that is the field the picker is bound to.
    validate: ({ fullName }) => ({ guestId: !fullName.trim() && lang('Pick or type a name', 'Chagua au andika jina') }),
    // Blank optional values are sent as undefined, not as empty strings. A picked position wins
    // over a typed title: choosing 'katibu' sends position 'katibu' and no roleTitle, while typing
    // Driver sends roleTitle 'Driver' and no position.
    submit: (values) =>
      eventData.call('POST /solvane/events/:eventId/committees/:committeeId/members', {
        params: { ...params, committeeId: committee.id },
        body: signed({
          fullName: values.fullName.trim(),
          phone: values.phone.trim(),
          subRole: values.subRole.trim() || undefined,
          guestId: values.guestId || undefined,
          ...(values.position ? { position: values.position } : { roleTitle: values.roleTitle.trim() || undefined }),
          isEventLeader: values.isEventLeader,
        }),
      }),
    success: EVENT_WORDS.saved(),
    // Choosing a guest fills in that guest's phone. When the guest id becomes empty, the phone is
    // emptied, so a freely typed name does not keep the number of the guest chosen before.
    body: ({ fields }) => (
      <>
        <PickerField
          id="cmGuest"
          field={fields.guestId}
          required
          nameField={fields.fullName}
          allowFreeText
          label={WORDS.name()}
          options={useGuestOptions(guests)}
          onChange={(guestId) => guestId || fillPhone(fields.phone, '')}
          onSelect={({ phone }) => fillPhone(fields.phone, typedPhone(phone))}
        />
        <TextField id="cmPhone" field={fields.phone} label={WORDS.phone()} type="tel" />
        <PickerField
          id="cmPos"
          field={fields.position}
          nameField={fields.roleTitle}
          allowFreeText
          label={lang('Position', 'Cheo')}
          options={positions.options()}
        />
        <TextField id="cmSubRole" field={fields.subRole} label={lang('Responsible for', 'Anashughulikia')} />
        <CheckboxField
          id="cmLeader"
          field={fields.isEventLeader}
          label={lang('A leader of the event', 'Ni kiongozi wa tukio')}
          wide
        />
      </>
    ),
  });
}
