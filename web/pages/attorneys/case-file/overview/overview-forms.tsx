/*
 * Opens the dialogs that change a case and its engagements, staff, ethical walls and parties. Each
 * opener takes what it needs from the MatterPack, hands starting values to openFormDialog and
 * sends the result with firm.call. The case form can need two calls, because a typed status has to
 * exist before the case can refer to it. The case and engagement forms also pass a record that can
 * read the case again. Where a field can be picked or typed, the two inputs are separate values
 * and the picked one wins.
 */
import type { Engagement, MatterPack, StaffAssignment } from '#contract/attorneys/case-records.ts';
import { lang } from '#core/language.ts';
import { mapResult, succeed } from '#core/requests/request.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { WORDS } from '#ui/common-words.ts';
import { Notice } from '#ui/feedback/notice.tsx';
import { editedRecord, editedSettings } from '#ui/form/edited-record.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { MoneyField } from '#ui/form/number-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { firm, readCase } from '../../firm-data.ts';
import { firmFailure, pleaseSelect, titleNeeded } from '../../firm-failures.ts';
import { textsToSend } from '../../form-values.ts';
import { caseStatusTerms } from '../../labels/own-terms.ts';
import { ClientPicker, PartyPicker } from '../../pickers/record-pickers.tsx';
import { MatterStatusPicker, PartyRolePicker } from '../../pickers/term-pickers.tsx';
import { UserPicker } from '../../pickers/user-picker.tsx';
import { engagementStatuses, feeModels, staffRoles } from '../case-terms.ts';

/**
 * Makes "  On   hold " into "On hold". Text of nothing but spaces becomes empty, which the callers
 * treat as nothing typed.
 */
const tidied = (typed: string) => typed.trim().replaceAll(/\s+/g, ' ');

/** A status that is typed and not picked becomes one of the firm's own, for a case that is still running. */
function statusToSave(status: string, typed: string) {
  // Typed text counts only when no status is picked. With status "" and "On  hold" typed, the
  // label is "On hold" and a status is created; with a status picked, its key is passed on without
  // a request.
  const label = status ? '' : tidied(typed);
  // succeed wraps the picked key so that both branches give the caller a result with data.key. If
  // nothing was picked or typed, that key is an empty string.
  return label
    ? firm.call('POST /attorneys/matter-statuses', { body: { label, closes: false } })
    : Promise.resolve(succeed({ key: status }));
}

/**
 * Used for the initial values and also handed to editedSettings, so both derive the form's values
 * from a pack in the same way. A case without a client gives "", which the form uses for no
 * choice.
 */
const statusValues = ({ detail }: MatterPack) => ({
  title: detail.title,
  status: detail.status,
  typedStatus: caseStatusTerms.label(detail.status),
  clientId: detail.clientId ?? '',
});

export function openStatusForm(pack: MatterPack) {
  const { detail, financeLinks = [] } = pack;
  const hasRetainer = financeLinks.some(({ kind }) => kind === 'recurring_retainer');
  // Collects the references of invoices that are past draft and still have money outstanding;
  // returning [] makes flatMap drop the rest. An issued invoice with 5000 outstanding is named in
  // the warning below, while a draft or one with 0 outstanding is not.
  const sent = financeLinks.flatMap(({ kind, invoice }) =>
    kind === 'invoice' && invoice && invoice.status !== 'draft' && invoice.outstandingAmount > 0
      ? invoice.referenceNumber
      : [],
  );
  // status and typedStatus are listed under together because they are two halves of one choice: a
  // key and the text that stands in when there is no key.
  return openFormDialog({
    title: lang('Edit case', 'Hariri shauri'),
    size: 'small',
    initial: statusValues(pack),
    record: editedSettings(() => readCase(detail.matterId), pack, statusValues, {
      together: ['status', 'typedStatus'],
    }),
    async submit({ title, status, typedStatus, clientId }) {
      // This must come before the patch, which needs the key of a newly created status. If
      // creating it fails, that result goes back to the form and the case is left as it was.
      const chosen = await statusToSave(status, typedStatus);
      if (!chosen.ok) return chosen;
      // An empty key becomes undefined, so no blank status is sent. The title is included only if
      // its trimmed text differs from the stored one: "Land sale " against "Land sale" sends no
      // title.
      return firm.call('PATCH /attorneys/matters/:matterId', {
        params: { matterId: detail.matterId },
        body: {
          clientId,
          status: chosen.data.key || undefined,
          ...(title.trim() !== detail.title && { title: title.trim() }),
        },
      });
    },
    success: lang('Case updated', 'Shauri limesasishwa'),
    failure: firmFailure(),
    // Both warnings compare the chosen client with the one stored when the form opened. They also
    // appear when the client is cleared, vanish when the old client is chosen again, and stay away
    // from a case that had no client.
    body: ({ fields, values }) => (
      <>
        <TextField wide required={titleNeeded()} field={fields.title} label={lang('Case title', 'Kichwa cha shauri')} />
        <MatterStatusPicker field={fields.status} nameField={fields.typedStatus} label={WORDS.status()} />
        <ClientPicker field={fields.clientId} label={lang('Client', 'Mteja')} />
        {hasRetainer && detail.clientId && values.clientId !== detail.clientId && (
          <Notice tone="warning">
            {lang(
              'The recurring retainer ends with its client. Agree a new one with the new client under Finance.',
              'Ada ya kujirudia inaisha pamoja na mteja wake. Kubaliana ada mpya na mteja mpya kwenye Fedha.',
            )}
          </Notice>
        )}
        {sent.length > 0 && detail.clientId && values.clientId !== detail.clientId && (
          <Notice tone="warning">
            {lang(
              `${sent.join(', ')} stays with the former client. If it was sent to the wrong person, change its customer in Accounting.`,
              `${sent.join(', ')} inabaki kwa mteja wa zamani. Kama ilitumwa kwa mtu asiyehusika, badilisha mteja wake kwenye Uhasibu.`,
            )}
          </Notice>
        )}
      </>
    ),
  });
}

/**
 * Partial lets one function serve both uses: a stored engagement keeps its values, and {} gives
 * the defaults for a new one, a draft retainer with amount 0.
 */
const engagementValues = (terms: Partial<Engagement>) => ({
  feeModel: terms.feeModel ?? ('retainer' as const),
  status: terms.status ?? ('draft' as const),
  amount: terms.retainerAmountTzs ?? 0,
  documentRef: terms.documentRef ?? '',
  notes: terms.notes ?? '',
});

/** Edits a stored engagement, or adds one. */
export function openEngagementForm({ detail: { matterId } }: MatterPack, stored?: Engagement & { id: string }) {
  // Reads the case afresh and narrows it to its engagements, the list in which editedRecord can
  // find the stored one by id.
  const engagementsOf = async () => mapResult(await readCase(matterId), ({ engagements = [] }) => engagements);
  return openFormDialog({
    title: lang('Engagement / retainer', 'Mkataba wa ada'),
    initial: engagementValues(stored ?? {}),
    record: editedRecord(engagementsOf, 'id', stored, engagementValues),
    submit({ feeModel, status, amount, ...texts }) {
      // An amount of 0 is sent as undefined, the reverse of engagementValues, which shows a
      // missing amount as 0. The texts left over here are documentRef and notes.
      const body = { feeModel, status, ...textsToSend(texts), retainerAmountTzs: amount || undefined };
      // Whether an engagement was passed in decides between replacing it by its id and adding a
      // new one; the body is the same.
      return stored
        ? firm.call('PUT /attorneys/matters/:matterId/engagements/:engagementId', {
            params: { matterId, engagementId: stored.id },
            body,
          })
        : firm.call('POST /attorneys/matters/:matterId/engagements', { params: { matterId }, body });
    },
    success: lang('Engagement saved', 'Mkataba wa ada umehifadhiwa'),
    failure: firmFailure(),
    body: ({ fields }) => (
      <>
        <SelectField field={fields.feeModel} label={lang('Fee model', 'Aina ya ada')} options={feeModels.options()} />
        <SelectField field={fields.status} label={WORDS.status()} options={engagementStatuses.options()} />
        <MoneyField field={fields.amount} label={lang('Retainer amount', 'Kiasi cha ada')} />
        <TextField field={fields.documentRef} label={lang('Document reference', 'Kumbukumbu ya waraka')} />
        <TextAreaField wide field={fields.notes} label={WORDS.notes()} />
      </>
    ),
  });
}

export function openAssignmentForm({ detail, ethicalWalls = [] }: MatterPack) {
  // People behind an ethical wall are kept out of the picker, so nobody who is denied the case is
  // offered as staff for it.
  const except = ethicalWalls.map(({ userId }) => userId);
  // The explicit type keeps role from being widened to a plain string, so the form's values can be
  // posted as they are.
  const initial: Pick<StaffAssignment, 'userId' | 'role'> = { userId: '', role: 'advocate' };
  const member = lang('Staff member', 'Mfanyakazi');
  return openFormDialog({
    title: lang('Assign staff', 'Panga mfanyakazi'),
    size: 'small',
    initial,
    submit: (body) =>
      firm.call('POST /attorneys/matters/:matterId/assignments', { params: { matterId: detail.matterId }, body }),
    failure: firmFailure(),
    body: ({ fields }) => (
      <>
        <UserPicker field={fields.userId} label={member} required={pleaseSelect(member)} except={except} />
        <SelectField field={fields.role} label={lang('Role', 'Nafasi')} options={staffRoles.options()} />
      </>
    ),
  });
}

export function openWallForm({ detail, ethicalWalls = [] }: MatterPack) {
  // Leaves out the acting user, who could otherwise shut themselves out of the case, and those who
  // already have a wall.
  const except = [actingUserId(), ...ethicalWalls.map(({ userId }) => userId)];
  const member = lang('User to deny', 'Mtumiaji wa kuzuia');
  return openFormDialog({
    title: lang('Ethical wall', 'Kizuizi cha taarifa'),
    description: lang(
      'They will find this case in no list, search or calendar.',
      'Hataliona shauri hili kwenye orodha, utafutaji wala kalenda.',
    ),
    size: 'small',
    initial: { userId: '', reason: '' },
    // The reason field is not marked as required, so a blank reason is sent as an empty string.
    submit: ({ userId, reason }) =>
      firm.call('POST /attorneys/matters/:matterId/ethical-walls', {
        params: { matterId: detail.matterId },
        body: { userId, reason: reason.trim() },
      }),
    success: lang('Ethical wall entry added', 'Amezuiwa kuona shauri hili'),
    failure: firmFailure(),
    body: ({ fields }) => (
      <>
        <UserPicker field={fields.userId} label={member} required={pleaseSelect(member)} except={except} />
        <TextAreaField field={fields.reason} label={WORDS.reason()} />
      </>
    ),
  });
}

export function openPartyLinkForm({ detail }: MatterPack) {
  const party = lang('Party', 'Mhusika');
  return openFormDialog({
    title: lang('Link party', 'Unganisha mhusika'),
    size: 'small',
    initial: { partyId: '', typedName: '', role: '', typedRole: '' },
    // Either a picked party or a typed name is enough. The name is tidied before the test, so
    // spaces alone still bring up the message, which is shown at partyId.
    validate: ({ partyId, typedName }) => ({ partyId: !partyId && !tidied(typedName) && pleaseSelect(party) }),
    submit({ partyId, typedName, role, typedRole }) {
      const roleLabel = role ? '' : tidied(typedRole);
      // One key of each pair is sent, never both. With no role picked, "Court  clerk" goes out as
      // roleLabel "Court clerk"; with neither picked nor typed, role is "other". A picked partyId
      // likewise leaves the typed name unsent.
      const body = {
        ...(roleLabel ? { roleLabel } : { role: role || 'other' }),
        ...(partyId ? { partyId } : { partyName: tidied(typedName) }),
      };
      return firm.call('POST /attorneys/matters/:matterId/parties', { params: { matterId: detail.matterId }, body });
    },
    success: lang('Party linked to the case', 'Mhusika ameunganishwa na shauri'),
    failure: firmFailure(),
    body: ({ fields }) => (
      <>
        <PartyPicker field={fields.partyId} required nameField={fields.typedName} label={party} />
        <PartyRolePicker field={fields.role} nameField={fields.typedRole} label={lang('Role', 'Nafasi')} />
      </>
    ),
  });
}
