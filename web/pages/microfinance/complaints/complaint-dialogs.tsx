/*
 * Covers a complaint from logging to resolution: a form to create one, a form to edit it, and a
 * drawer that shows it. viewComplaint opens the drawer on a source provided by its caller,
 * describe lays the complaint out, and its edit button leads to editComplaint. The create form
 * sends a trimmed and reduced body, while the edit form sends its full set of values along with a
 * reason. Client and loan are chosen at creation only; the edit form has no fields for them.
 */
import { calendarDay } from '#contract/calendar-day.ts';
import type { Complaint } from '#contract/microfinance/office/complaint.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { headersAt } from '#core/session/fetch/request-headers.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { textsOf } from '#features/microfinance/form-values.ts';
import { complaintCategories, complaintStatuses } from '#features/microfinance/office-terms.ts';
import { WORDS } from '#ui/common-words.ts';
import { Facts } from '#ui/display/facts.tsx';
import { Text } from '#ui/display/text.tsx';
import type { Loadable } from '#ui/feedback/loaded.tsx';
import { DateField } from '#ui/form/date-field.tsx';
import { editedRecord } from '#ui/form/edited-record.ts';
import type { Field } from '#ui/form/field.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { openDialog, forDialog } from '#ui/overlay/open-dialog.tsx';
import { RecordDrawer, type RecordLook } from '#ui/overlay/record-drawer.tsx';
import { mfCan } from '../access.ts';
import { saveChanges, withEditReason } from '../ask-reason.tsx';
import { historyAction } from '../audit/history-action.ts';
import { newClientOption } from '../clients/client-form.tsx';
import { errorAndReason, lendingData } from '../lending-data.ts';
import { clientName, staffName, staffOptions } from '../names.ts';
import { ClientField, LoanField, StaffField } from '../pickers/record-pickers.tsx';
import { COMPLAINT_WORDS, isPastDue } from './complaint-words.ts';

/**
 * This message and the next are shared by both forms. They are functions so that the text follows
 * the language in use when the form is drawn.
 */
const subjectRequired = () => lang('Enter a subject.', 'Andika kichwa.');
const statementRequired = () => lang('Enter what the client says.', 'Andika malalamiko.');

/**
 * Logs a new complaint. The category starts as other, so the form can be sent without choosing
 * one, whereas client, subject and statement are marked as required.
 */
export function createComplaint() {
  return openFormDialog({
    title: lang('Log complaint', 'Andika lalamiko'),
    initial: { clientId: '', loanId: '', category: 'other', subject: '', description: '', assignedToUserId: '' },
    // Loan and assignee are optional, and an empty choice is turned into undefined so that no
    // empty id is sent. Subject and statement lose their outer spaces: a subject typed as "  Late
    // receipt " is sent as "Late receipt".
    submit({ clientId, category, subject, description, loanId, assignedToUserId }) {
      const chosen = { loanId: loanId || undefined, assignedToUserId: assignedToUserId || undefined };
      return lendingData.call('POST /mf/complaints', {
        body: { clientId, category, subject: subject.trim(), description: description.trim(), ...chosen },
      });
    },
    success: ({ complaintNumber }) =>
      lang(`Complaint saved: ${complaintNumber}`, `Lalamiko limehifadhiwa: ${complaintNumber}`),
    failure: errorAndReason(),
    // The two pickers keep client and loan consistent. Picking a client clears the loan, since it
    // may belong to someone else, and picking a loan sets the client to its owner. Removing either
    // handler would let a complaint be sent with a loan of another client.
    body: ({ fields }) => (
      <>
        <ClientField
          required={lang('Pick the client.', 'Chagua mteja.')}
          create={newClientOption}
          field={fields.clientId}
          onSelect={() => (fields.loanId.value = '')}
        />
        <LoanField field={fields.loanId} onSelect={({ loan }) => (fields.clientId.value = loan.clientId)} />
        <SelectField<string>
          label={COMPLAINT_WORDS.category()}
          options={complaintCategories.options()}
          field={fields.category}
        />
        <StaffField label={COMPLAINT_WORDS.assignedTo()} field={fields.assignedToUserId} />
        <TextField label={COMPLAINT_WORDS.subject()} required={subjectRequired()} wide field={fields.subject} />
        <TextAreaField
          label={COMPLAINT_WORDS.statement()}
          required={statementRequired()}
          rows={3}
          wide
          field={fields.description}
        />
      </>
    ),
  });
}

/**
 * Staff choice with a blank first option, so that an assignment can be taken away again in the
 * edit form. The current id is passed to staffOptions, with an empty one changed to undefined so
 * that it does not count as a person.
 */
function HandlerField({ label, field }: { label: string; field: Field<string> }) {
  return (
    <SelectField<string>
      label={label}
      options={[{ value: '', label: '—' }, ...staffOptions(field.value || undefined)]}
      field={field}
    />
  );
}

/**
 * Form values of a stored complaint. Category and status fall back to other and open when missing
 * or empty, so both selects have a value, and the target date is reduced to a calendar day for the
 * date field. editComplaint uses this for the starting values and also gives it to editedRecord,
 * so a field added to the form needs to be added here.
 */
const valuesOf = (complaint: Complaint) => ({
  ...textsOf(['subject', 'description', 'resolution', 'assignedToUserId', 'escalatedToUserId'], complaint),
  category: complaint.category || 'other',
  status: complaint.status || 'open',
  targetResolutionDate: calendarDay(complaint.targetResolutionDate),
});

/**
 * Changes a stored complaint. To read it again, the form fetches the rows of the complaints list,
 * and complaintId tells which row is meant. The complaint is also passed as params, so the same id
 * fills the path of the update.
 */
export function editComplaint(complaint: Complaint) {
  const { complaintNumber } = complaint;
  return openFormDialog({
    title: lang(`Edit complaint ${complaintNumber}`, `Hariri lalamiko ${complaintNumber}`),
    submitLabel: saveChanges(),
    initial: valuesOf(complaint),
    record: editedRecord(
      () => lendingData.rows('GET /mf/complaints', 'complaints?', { headers: headersAt(complaint) }),
      'complaintId',
      complaint,
      valuesOf,
    ),
    // Only the resolved status demands a resolution, and spaces alone do not count. With status
    // resolved, a resolution of three spaces is refused; with status open, the same text passes
    // this check.
    validate: ({ status, resolution }) => ({
      resolution:
        status === 'resolved' &&
        !resolution.trim() &&
        lang('Write the resolution before marking it resolved.', 'Andika utatuzi kabla ya kufunga lalamiko.'),
    }),
    submit: withEditReason(lang(`complaint ${complaintNumber}`, `lalamiko ${complaintNumber}`), (values, editReason) =>
      lendingData.call('PUT /mf/complaints/:complaintId', {
        bare: true,
        params: complaint,
        body: { ...values, editReason },
      }),
    ),
    success: lang('Complaint updated.', 'Lalamiko limesasishwa.'),
    failure: errorAndReason(),
    // Assignee and escalation use HandlerField, not the StaffField of the create form, because
    // here an existing choice must be removable. An emptied handler is sent as an empty string,
    // since the edit body passes values on unchanged.
    body: ({ fields }) => (
      <>
        <TextField label={COMPLAINT_WORDS.subject()} required={subjectRequired()} field={fields.subject} />
        <SelectField<string>
          label={COMPLAINT_WORDS.category()}
          options={complaintCategories.options()}
          field={fields.category}
        />
        <SelectField label={WORDS.status()} options={complaintStatuses.options()} field={fields.status} />
        <DateField label={COMPLAINT_WORDS.resolveBy()} field={fields.targetResolutionDate} />
        <HandlerField label={COMPLAINT_WORDS.assignedTo()} field={fields.assignedToUserId} />
        <HandlerField label={COMPLAINT_WORDS.escalatedTo()} field={fields.escalatedToUserId} />
        <TextAreaField
          label={COMPLAINT_WORDS.statement()}
          required={statementRequired()}
          rows={3}
          wide
          field={fields.description}
        />
        <TextAreaField label={COMPLAINT_WORDS.resolution()} rows={3} wide field={fields.resolution} />
      </>
    ),
  });
}

/**
 * Turns a complaint into the drawer's content. The target date is coloured as danger when
 * isPastDue says so, and the resolution's label also carries the date on which the complaint was
 * resolved. The long texts take the full width.
 */
function describe(complaint: Complaint): RecordLook {
  const { loanId, complaintId, complaintNumber } = complaint;
  const facts = (
    <Facts
      facts={[
        { label: lang('Client', 'Mteja'), value: clientName(complaint) },
        { label: COMPLAINT_WORDS.category(), value: complaintCategories.label(complaint.category) },
        { label: lang('Logged', 'Liliandikwa'), value: formatCalendarDate(complaint.createdAt) },
        { label: COMPLAINT_WORDS.assignedTo(), value: staffName(complaint.assignedToUserId) },
        { label: COMPLAINT_WORDS.escalatedTo(), value: staffName(complaint.escalatedToUserId) },
        {
          label: COMPLAINT_WORDS.resolveBy(),
          value: formatCalendarDate(complaint.targetResolutionDate),
          tone: isPastDue(complaint) ? 'danger' : undefined,
        },
        { label: COMPLAINT_WORDS.statement(), value: <Text block>{complaint.description}</Text>, wide: true },
        {
          label: dotted(COMPLAINT_WORDS.resolution(), formatCalendarDate(complaint.resolvedAt)),
          value: complaint.resolution,
          wide: true,
        },
      ]}
    />
  );
  // Editing needs the keep:complaints permission, and the loan button appears only when the
  // complaint is tied to a loan. The history entry is looked up by the complaint's id and titled
  // with its number.
  return {
    name: complaint.subject,
    description: complaintNumber,
    badge: complaintStatuses.look(complaint.status),
    actions: [
      mfCan('keep:complaints') && { label: WORDS.edit(), run: () => void editComplaint(complaint) },
      loanId
        ? {
            label: lang('View loan', 'Angalia mkopo'),
            // Loads the loan screen on demand and opens nothing if forDialog yields no module.
            run: async () => (await forDialog(import('../loans/loan-detail.tsx')))?.viewLoan(loanId),
          }
        : undefined,
      historyAction({ title: complaintNumber, entityIds: [complaintId] }),
    ],
    tabs: [{ id: 'details', label: WORDS.overview(), content: facts }],
  };
}

/**
 * Takes a loadable source and not an id, so the caller decides where the complaint comes from. The
 * source's type allows for undefined, that is, for a complaint that is not there.
 */
export function viewComplaint(source: Loadable<Complaint | undefined>): void {
  void openDialog(() => <RecordDrawer kind={lang('Complaint', 'Lalamiko')} source={source} describe={describe} />);
}
